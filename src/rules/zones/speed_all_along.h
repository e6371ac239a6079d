// In a race the limit of a street holds on all of its length, not only behind its signs: speeding between them would win.
#pragma once

#include "engine/core/component.h"

class SpeedAllAlong : public engine::Component
{
    COMPONENT(SpeedAllAlong)

private:
    void OnFixedStep() override;

    float tooFast = 0; // seconds
};
