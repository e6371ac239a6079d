// The opponent's car has the colour in which the search for an opponent has shown it.
#pragma once

#include "engine/core/component.h"
#include "engine/core/object.h"

class MultiplayerAiColorSwitch : public engine::Component
{
    COMPONENT(MultiplayerAiColorSwitch)

public:
    static void SetRandomColor();                // for the next race
    static void DressShown(engine::Object& car); // one of the garage's that stands for it

private:
    void OnStart() override;
};
