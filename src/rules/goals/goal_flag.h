// The flag of a MainParker that is a checkpoint: a car drives past it, or stops at it where the way ends there.
#pragma once

#include "engine/core/routine.h"

class MainParker;

class GoalFlag
{
public:
    explicit GoalFlag(MainParker& goal) : goal(goal) {}

    void SetUp();
    void TurnToPlayer();
    Routine Judge(); // from the moment in which the car comes in

private:
    MainParker& goal;
    float height = 0; // metres above the goal, as authored
};
