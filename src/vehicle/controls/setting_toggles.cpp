#include "vehicle/controls/setting_toggles.h"

#include "engine/ui/toggle.h"
#include "services/firebase_helper.h"

SCENE_FIELDS(ABSToggle)
SCENE_FIELDS(AutoParkingToggle)
SCENE_FIELDS(SettingToggle, Screenname)

void SettingToggle::OnEnable()
{
    auto* toggle = Get<Toggle>();
    if (!toggle) return;
    toggle->SetSilently(Setting());
    toggle->changed.Add(this, &SettingToggle::Change);
}

void SettingToggle::OnDisable()
{
    if (auto* toggle = Get<Toggle>()) toggle->changed.RemoveAllOf(this);
}

void SettingToggle::Change(bool on)
{
    Setting() = on;
    AnalyticsEvent("tap_screen_button")
        .With("source", "controls_" + Screenname)
        .With("button_name", Name() + std::string(on ? "_on" : "_off"))
        .Send();
}
