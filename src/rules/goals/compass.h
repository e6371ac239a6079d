// The arrow above the player's car that points to the current goal of the level.
#pragma once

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
