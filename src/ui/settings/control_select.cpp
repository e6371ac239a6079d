#include "ui/settings/control_select.h"

#include "core/state/settings.h"

using namespace KRVGameConstants;

SCENE_FIELDS(ControlSelect, controls, hand, sensitivity)
SCENE_NEEDS(ControlSelect, controls, hand, sensitivity)
SCENE_OPERATIONS(ControlSelect, SelectControl, SelectHand, SelectSensitivity)

void ControlSelect::OnEnable()
{
    controls->SelectSilently(static_cast<int>(CurrentControlType.Get()));
    hand->SelectSilently(static_cast<int>(CurrentDrivingType.Get()));
    sensitivity->SetSilently(static_cast<float>(tiltSensitivity()));
}

void ControlSelect::SelectControl(int type)
{
    CurrentControlType = static_cast<ControlType>(type);
    // Whoever chooses for himself needs no explanation of the wheel.
    if (CurrentControlType != ControlType::STEERING) preferences::SetInt("intTutorial", 1);
}

void ControlSelect::SelectHand(int type) { CurrentDrivingType = static_cast<DrivingType>(type); }
void ControlSelect::SelectSensitivity(float value) { tiltSensitivity() = static_cast<int>(value); }
