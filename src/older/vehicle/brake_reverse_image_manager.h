// The picture on the brake pedal: with a manual gearbox it does nothing but brake, otherwise it reverses too.
#pragma once

#include "framework/game/newest.h"

class BrakeReverseImageManager : public Newest<BrakeReverseImageManager>
{
    COMPONENT(BrakeReverseImageManager)

public:
    Ref<Object> brake, brakeReverse;

    void ToggleImage(); // after a change of the setting

private:
    void OnCreate() override;
};
