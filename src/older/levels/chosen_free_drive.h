// On the free drive of the older screens: the hour and the weather that the player has chosen there.
#pragma once

#include "engine/render/light.h"

class ChosenFreeDrive : public Component
{
    COMPONENT(ChosenFreeDrive)

public:
    Ref<Daylight> daylight;
    Ref<Object> snow; // switched off

private:
    void OnCreate() override;
};
