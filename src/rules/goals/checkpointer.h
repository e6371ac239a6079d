// A route of numbered checkpoints, and the scene's object "CheckpointArrow" that turns to the next one.
#pragma once

#include "engine/core/component.h"
#include "engine/core/math.h"

// On the root of the route.
class Checkpointer : public Component
{
    COMPONENT(Checkpointer)

public:
    std::vector<Ref<Object>> cp; // the root and all that is active below it, depth first
    int lookAtIndex = 0;         // the one that the arrow aims at

    void SetLast(int last); // this one has been passed
    void PointAt();         // a turn of the arrow

private:
    void OnStart() override;

    Vector3 cpPosition{0};
    Ref<Object> arrow;
};

// On a checkpoint, whose name is its number.
class CheckpointCollision : public Component
{
    COMPONENT(CheckpointCollision)

private:
    void OnTriggerEnter(Collider& other) override;
};

// The end of the runway for a car whose brakes have failed: too late.
class LevelEndZone : public Component
{
    COMPONENT(LevelEndZone)

private:
    void OnTriggerEnter(Collider& other) override;
};
