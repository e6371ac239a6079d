// Another colour for each copy of a car, each time it is enabled.
#pragma once

#include "traffic/cars/slot_paint.h"

class AiColorSwitch : public SlotPaint
{
    COMPONENT(AiColorSwitch)

private:
    void OnEnable() override;
};
