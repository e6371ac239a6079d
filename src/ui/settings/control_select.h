// The page of the settings that is about driving: how and with which hand to steer, how far the wheels turn for it, and the
// gears. It shows what is stored; its controls call it, and what they change holds at once.
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/segmented_control.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "framework/localisation/localisable.h"

class ControlSelect : public Component
{
    COMPONENT(ControlSelect)

public:
    // Each may be missing.
    Ref<SegmentedControl> ControlsTypePanel; // by ControlType
    std::vector<Ref<Toggle>> ControlToggles; // the same choice as single toggles
    Ref<Toggle> ManualToggle;
    Ref<Text> ManualToggleStatus;
    LocalisableText ONText, OFFText;
    Ref<Toggle> FlipToggle; // on: the wheel is on the left
    Ref<Slider> SteerSensitivity;
    std::vector<Ref<Image>> LeftHandControlImages, RightHandControlImages;

    std::string SourceForEvent = "home_screen"; // the screen that the page is on, for statistics
    Event<> OnDriveControlChanged;              // type, hand or gears

    void SetControlTypeForToggle(int type);
    void SelectControlType(int controlType);
    void SelectDrivingType(bool isDefault); // the wheel on the left
    void SelectManualTransmission(bool isOn);
    void SelectSteeringSensitivity(float sensitivity);

private:
    void OnEnable() override;
    void ChangeHandControlImages() const;
    void ShowStatus() const;
    void TellTap(const std::string& button) const;
};
