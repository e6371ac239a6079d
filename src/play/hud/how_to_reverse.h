// Beside the speedometer, while a foot holds the car or the place to park lies behind it: what to do to back up. Until the player
// has found out.
#pragma once

#include "engine/core/component.h"

class HowToReverse : public Component
{
    COMPONENT(HowToReverse)

private:
    void OnFrame() override;
    void Write(const char* how);

    float held = 0; // seconds
    bool hasSetOff = false, wasReversing = false;
};
