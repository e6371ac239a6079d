#include "vehicle/speedometer.h"

#include "engine/ui/text.h"
#include "vehicle/vehicle_control.h"

SCENE_FIELDS(Speedometer, car, speedText, ring)
SCENE_NEEDS(Speedometer, car, speedText)

void Speedometer::OnLateFrame()
{
    if (!car || !speedText) return;
    speedText->SetText(static_cast<int>(car->speed));
    if (ring) ring->fillAmount = 0.75f * Clamp01(car->speed / car->carSetting.LimitForwardSpeed);
}
