// What the weather leaves of the tyres' grip, for all cars. Stands on the snow.
#pragma once

#include "engine/core/component.h"

class RoadGrip : public engine::Component
{
    COMPONENT(RoadGrip)

public:
    float share = 0.5f; // of that on a dry road

    static float Current(); // of the most slippery; 1 without any

private:
    void OnEnable() override;
    void OnDisable() override;
};
