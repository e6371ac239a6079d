#include "vehicle/controls/dashboard.h"

#include "engine/ui/text.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/driving/my_car_control.h"

SCENE_FIELDS(Dashboard, car, speedText, gearText, speedRing, beam, lowBeam, highBeam, gears, forwardOn, reverseOn,
             pedalReverses)
SCENE_NEEDS(Dashboard, speedText, gearText, speedRing, beam, gears, forwardOn, reverseOn, pedalReverses)
SCENE_OPERATIONS(Dashboard, SwitchGear)

void Dashboard::SwitchGear() { car->ReverGearOn(!car->reverseGearActive); }

void Dashboard::OnLateFrame()
{
    if (const auto drive = LevelController::Instance(); !car && drive)
        car = dynamic_cast<MyCarControl*>(drive->myCar.Get());
    if (!car) return;
    speedText->SetText(static_cast<int>(car->speed));
    speedRing->fillAmount = 0.75f * Clamp01(car->speed / car->carSetting.LimitForwardSpeed);
    gearText->SetText(std::string_view("RND").substr(car->direction() + 1, 1));
    const Color beams[] = {Color(), lowBeam, highBeam};
    beam->color = beams[static_cast<int>(car->ShiningBeam())];
    car->UpdateManualDrive(); // the player may have changed it during a pause
    gears->SetActive(car->manualGearDrive);
    pedalReverses->SetActive(!car->manualGearDrive);
    forwardOn->SetActive(!car->reverseGearActive);
    reverseOn->SetActive(car->reverseGearActive);
}
