// The pedals as a newcomer sees them: the accelerator blinks, and there is no brake yet. Stands on the button.
#pragma once

#include "engine/core/component.h"

class DrivingButtons : public Component
{
    COMPONENT(DrivingButtons)

public:
    bool isAcce = false, isBrake = false; // which one it is
    bool isPressed = false;
    bool blinked = false; // the player has found it

    void isDown();
    void isUp() { isPressed = false; }

private:
    void OnStart() override;
    void EndBlinking();
};
