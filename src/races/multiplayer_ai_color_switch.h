// The opponent's car has the colour in which the player has seen it when he was matched.
#pragma once

#include "traffic/cars/slot_paint.h"

class MultiplayerAiColorSwitch : public SlotPaint
{
    COMPONENT(MultiplayerAiColorSwitch)

public:
    void SetRandomColor(); // for the next race

private:
    void OnEnable() override;
};
