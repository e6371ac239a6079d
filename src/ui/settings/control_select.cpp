#include "ui/settings/control_select.h"

#include "core/state/progress.h"
#include "core/state/settings.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/input/input.h"
#include "play/hud/ui_manager.h"
#include "rules/instructor/tutorials.h"
#include "services/firebase_helper.h"

using namespace KRVGameConstants;

SCENE_FIELDS(ControlSelect, ControlsTypePanel, ControlToggles, ManualToggle, ManualToggleStatus, ONText, OFFText,
             FlipToggle, SteerSensitivity, LeftHandControlImages, RightHandControlImages, SourceForEvent,
             OnDriveControlChanged)
SCENE_OPERATIONS(ControlSelect, SetControlTypeForToggle, SelectControlType, SelectDrivingType, SelectManualTransmission,
                 SelectSteeringSensitivity)

namespace
{

Stored<int> freeDriveTutorial{"intTutorialOpenWorld", 0};

// It feels gravity; keys only tilt sideways.
bool HasTiltSensor()
{
    const Vector3 felt = input::Acceleration();
    return felt.y != 0 || felt.z != 0;
}

// Once the controls have been chosen, the wheel needs no explanation.
void EndTutorial(Stored<int>& tutorial)
{
    if (tutorial.IsSet()) return;
    tutorial = 1;
    log::Info("Controls changed FTUE");
    if (const auto hud = DrivingHud::Instance()) hud->EndFirstDriveTutorial();
    if (const auto tutorial = Tutorialmanager::Instance()) tutorial->HideHands();
}

}

void ControlSelect::OnEnable()
{
    if (ControlsTypePanel)
    {
        ControlsTypePanel->SelectSilently(static_cast<int>(CurrentControlType.Get()));
        const Ref<Toggle>& tilt = ControlsTypePanel->Segments().at(static_cast<int>(ControlType::TILTACCELEROMETER));
        tilt->Owner().SetActive(HasTiltSensor() || tilt->IsOn());
    }
    if (ManualToggle) ManualToggle->SetSilently(IsManualTransmission);
    if (FlipToggle) FlipToggle->SetSilently(CurrentDrivingType == DrivingType::LEFTHAND);
    if (SteerSensitivity)
    {
        SteerSensitivity->max = sensitivity.size() - 1;
        SteerSensitivity->SetSilently(static_cast<float>(tiltSensitivity()));
    }
    for (size_t i = 0; i < ControlToggles.size(); ++i)
        ControlToggles[i]->SetSilently(i == static_cast<size_t>(CurrentControlType.Get()));
    ChangeHandControlImages();
    ShowStatus();
}

void ControlSelect::ChangeHandControlImages() const
{
    const bool isLeft = CurrentDrivingType == DrivingType::LEFTHAND;
    for (const auto& image : LeftHandControlImages) image->SetEnabled(isLeft);
    for (const auto& image : RightHandControlImages) image->SetEnabled(!isLeft);
}

void ControlSelect::ShowStatus() const
{
    if (ManualToggleStatus) ManualToggleStatus->SetText((IsManualTransmission ? ONText : OFFText).GetValue());
}

void ControlSelect::TellTap(const std::string& button) const
{
    AnalyticsEvent("tap_screen_button").With("source", "controls_" + SourceForEvent).With("button_name", button).Send();
}

void ControlSelect::SetControlTypeForToggle(int type)
{
    for (int i = 0; i < std::ssize(ControlToggles); ++i) ControlToggles[i]->SetSilently(i == type);
    SelectControlType(type);
}

void ControlSelect::SelectControlType(int controlType)
{
    CurrentControlType = static_cast<ControlType>(controlType);
    if (CurrentControlType != ControlType::STEERING)
    {
        EndTutorial(KnowsControls);
        if (drive::IsFree()) EndTutorial(freeDriveTutorial);
    }
    TellTap(text::ToLower(EnumName(CurrentControlType.Get())));
    OnDriveControlChanged();
}

void ControlSelect::SelectDrivingType(bool isDefault)
{
    CurrentDrivingType = isDefault ? DrivingType::LEFTHAND : DrivingType::RIGHTHAND;
    if (!isDefault) KnowsControls = freeDriveTutorial = 1; // both explain the wheel on the left
    ChangeHandControlImages();
    TellTap(isDefault ? "flip_on" : "flip_off");
    OnDriveControlChanged();
}

void ControlSelect::SelectManualTransmission(bool isOn)
{
    IsManualTransmission = isOn;
    ShowStatus();
    TellTap(isOn ? "manual_on" : "manual_off");
    OnDriveControlChanged();
    if (isOn && isNewUser) EndTutorial(KnowsControls);
    if (const auto hud = UIManager::Instance()) hud->UpdateBrakeButton();
}

void ControlSelect::SelectSteeringSensitivity(float value)
{
    TellTap("steering_sensitivity");
    tiltSensitivity() = static_cast<int>(value);
}
