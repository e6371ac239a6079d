// The opponent's car has the colour in which the player has seen it when he was matched.
#pragma once

#include "engine/core/component.h"
#include "engine/core/object.h"

class MultiplayerAiColorSwitch : public engine::Component
{
    COMPONENT(MultiplayerAiColorSwitch)

public:
    static void SetRandomColor();                // for the next race
    static void DressShown(engine::Object& car); // one of the garage's that stands for his

private:
    void OnStart() override;
};
