// On a goal: a car that drives past the street where it lies is told so.
#pragma once

#include "engine/core/component.h"

class MissedGoal : public Component
{
    COMPONENT(MissedGoal)

private:
    void OnCreate() override;
    void Tell();
    Routine TellLater();
    static bool SeesArrows();

    bool isWaiting = false; // to tell it
};
