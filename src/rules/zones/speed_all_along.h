// Judges the limit of each street of the city on all of its length, not only behind its signs.
#pragma once

#include "rules/zones/speed_limits.h"

class SpeedAllAlong : public Component
{
    COMPONENT(SpeedAllAlong)

private:
    void OnFixedStep() override;

    TimeToBrake toBrake;
};
