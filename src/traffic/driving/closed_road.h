// While it is on, the city's drivers keep out of a piece of road: people run there, trams come, rocks fall. Cars that are in it
// already drive on. The player's rules are zones of their own.
#pragma once

#include "engine/core/component.h"
#include "engine/core/object.h"
#include "traffic/driving/drivers.h"

class ClosedRoad : public engine::Component
{
    COMPONENT(ClosedRoad)

public:
    float length = 8, width = 8; // metres around the object, ahead and across
    float onFoot = 0;            // metres across that people don't walk into either, such as a bridge that rises

    static const std::vector<engine::Ref<ClosedRoad>>& All() { return all; }
    traffic::Guest Place() const;
    static bool IsClosedOnFoot(engine::Vector3 place);

private:
    void OnEnable() override { all.emplace_back(this); }
    void OnDisable() override
    {
        std::erase_if(all, [this](const auto& one) { return !one || one == this; });
    }

    static inline std::vector<engine::Ref<ClosedRoad>> all;
};
