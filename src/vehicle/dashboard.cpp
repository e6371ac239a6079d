#include "vehicle/dashboard.h"

#include "engine/ui/text.h"
#include "vehicle/vehicle_control.h"

SCENE_FIELDS(Dashboard, car, speedText, speedRing, beam, lowBeam, highBeam, gears, forwardOn, reverseOn)
SCENE_NEEDS(Dashboard, car, speedText, speedRing, beam, gears, forwardOn, reverseOn)
SCENE_OPERATIONS(Dashboard, SwitchGear)

void Dashboard::SwitchGear() { car->ReverGearOn(!car->reverseGearActive); }

void Dashboard::OnLateFrame()
{
    if (!car) return;
    speedText->SetText(static_cast<int>(car->speed));
    speedRing->fillAmount = 0.75f * Clamp01(car->speed / car->carSetting.LimitForwardSpeed);
    const Color beams[] = {Color(), lowBeam, highBeam};
    beam->color = beams[static_cast<int>(car->isUpperHeadlight)];
    gears->SetActive(car->manualGearDrive);
    forwardOn->SetActive(!car->reverseGearActive);
    reverseOn->SetActive(car->reverseGearActive);
}
