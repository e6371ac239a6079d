// On a car park beside the road: the arrows turn into it for whatever lies there, and end in its aisle beside that.
#pragma once

#include "city/curve.h"
#include "engine/core/component.h"
#include "engine/core/ref.h"

class WayIn : public Component
{
    COMPONENT(WayIn)

public:
    std::vector<Vector3> aisle; // from the kerb on, in the object's own space
    float width = 18;           // metres, with the places on both sides

    bool Holds(Vector3 place) const;
    Vector3 Gate() const;
    void Lead(city::Curve& line, Vector3 goal) const; // that ends on the road, before the gate

    static const WayIn* To(Vector3 place); // none where it lies elsewhere

private:
    void OnEnable() override { all.emplace_back(this); }
    void OnDisable() override
    {
        std::erase_if(all, [this](const auto& one) { return !one || one == this; });
    }
    city::Curve Aisle() const;

    static inline std::vector<Ref<WayIn>> all;
};
