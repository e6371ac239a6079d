// In the pause of a free drive: how long the player has to wait for the next one if he leaves; and where his passenger
// wants to go, and what he pays by now.
#pragma once

#include "engine/core/component.h"
#include "engine/ui/text.h"

class WaitNotice : public Component
{
    COMPONENT(WaitNotice)

public:
    Ref<Text> notice, fare;

private:
    void OnEnable() override { Write(); }
    void OnFrame() override { Write(); }
    void Write();
};
