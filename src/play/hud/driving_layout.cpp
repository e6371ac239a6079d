#include "play/hud/driving_layout.h"

#include "engine/ui/group.h"

SCENE_FIELDS(DrivingLayout, brakeButton, accButton, engineButton, seatBeltButton, beltOn, beltAsked, manualGearButton,
             gearOn, gearReverse, brakeReverses, ControlPanel, TiltPanel, steering, touchButtons, headlightButtonImage,
             speedText, speedRing, inReverse, tutorialPanel, steeringHints, blinkersNotificationPanel)
SCENE_NEEDS(DrivingLayout, brakeButton, accButton, engineButton, seatBeltButton, beltOn, manualGearButton, gearOn,
            gearReverse, brakeReverses, ControlPanel, TiltPanel, steering, touchButtons, headlightButtonImage,
            speedText, speedRing, inReverse)

void DrivingLayout::ShowEngine(bool isOn) const
{
    constexpr float Calm = 0.45f;
    engineButton->SetSilently(isOn);
    engineButton->SetInteractable(!isOn);
    if (auto* group = engineButton->Get<engine::Group>()) group->opacity = isOn ? Calm : 1;
}

void DrivingLayout::ShowBelt(bool isOn, bool asks) const
{
    seatBeltButton->SetInteractable(!isOn);
    beltOn->SetActive(isOn);
    if (beltAsked) beltAsked->SetActive(asks && !isOn);
}
