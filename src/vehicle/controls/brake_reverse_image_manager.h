// The picture on the brake pedal: for those who shift by hand it does nothing but brake, for all others it reverses too.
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
