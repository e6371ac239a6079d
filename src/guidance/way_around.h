// Something on the road, or beside it, that the arrows lead around. Looks along the road.
#pragma once

#include "engine/core/component.h"
#include "engine/core/math.h"
#include "engine/core/ref.h"

#include <vector>

class WayAround : public Component
{
    COMPONENT(WayAround)

public:
    float aside = -1.2f; // metres to the right, there
    float length = 18;   // metres before and behind it, on which they lead out and back

    // Moves a point of the way, if it is near.
    void Bend(Vector3& point) const;

    static const std::vector<Ref<WayAround>>& All() { return all; }

private:
    void OnEnable() override { all.emplace_back(this); }
    void OnDisable() override
    {
        std::erase_if(all, [this](const auto& one) { return !one || one == this; });
    }

    static inline std::vector<Ref<WayAround>> all;
};
