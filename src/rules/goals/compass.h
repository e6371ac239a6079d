// The arrow above the player's car that points to the current goal of the level. While people cross before the car, its child "Stop"
// takes the arrow's place.
#pragma once

#include "engine/core/math.h"
#include "framework/game/newest.h"

class Compass : public Newest<Compass>
{
    COMPONENT(Compass)

public:
    float arrowY = 0.47f; // metres above its parent

private:
    void OnStart() override;
    void OnLateFrame() override;
};

// Carries an arrow, as a child of the car: above its far edge, as the camera sees it, and leaning towards the camera, so that the
// arrow neither lies on the roof in the picture nor is seen from its edge.
class CompassMount : public Component
{
    COMPONENT(CompassMount)

private:
    void OnStart() override;
    void OnLateFrame() override;

    Bounds car;
};
