// The lamps of a car.

#include "core/open_screens.h"
#include "engine/render/light.h"
#include "framework/items/level_manager.h"
#include "services/firebase_helper.h"
#include "vehicle/vehicle_control.h"

namespace
{
void Switch(const std::vector<Ref<Object>>& lamps, bool on)
{
    for (const Ref<Object>& lamp : lamps)
        if (lamp) lamp->SetActive(on);
}

// In a level; else it is on show, in a garage or on a screen.
bool IsDriven() { return LevelManager::Instance() || OpenScreens::Has(GameScreen::Level); }
}

void VehicleControl::OnEnable()
{
    Switch(rightBlinker, false);
    Switch(leftBlinker, false);
}

void VehicleControl::HeadlightsOn(bool on) { Switch(headLights, on); }
void VehicleControl::SetTailLights(bool on) { Switch(brakeLightsObj, on); }
void VehicleControl::SetReverseLights(bool on) { Switch(reverseLights, on); }

void VehicleControl::ToggleUpperDipper()
{
    constexpr const char* Names[] = {"headlight_off", "headlight_low", "headlight_high"};
    isUpperHeadlight = static_cast<Beam>((static_cast<int>(isUpperHeadlight) + 1) % std::size(Names));
    HeadlightsOn(isUpperHeadlight == Beam::High);
    if (dipperLights) dipperLights->SetActive(isUpperHeadlight == Beam::Low);
    SetTailLights(isUpperHeadlight != Beam::Off);
    AnalyticsEvent("tap_screen_button")
        .With("button_name", Names[static_cast<int>(isUpperHeadlight)])
        .With("source", "ingame")
        .Send();
}

void VehicleControl::StartRightBlinker(bool start)
{
    Switch(rightBlinker, start);
    if (start) Switch(leftBlinker, false);
    isRightBlinkerOn = start;
}

void VehicleControl::StartLeftBlinker(bool start)
{
    Switch(leftBlinker, start);
    if (start) Switch(rightBlinker, false);
    isLeftBlinkerOn = start;
}

// At the start, and when night falls or ends under way. What the driver has switched on stays on.
void VehicleControl::LightForTheHour()
{
    if (isUpperHeadlight != Beam::Off) return;
    const bool isLit = isNight && IsDriven(); // on show they are dark
    HeadlightsOn(isLit);
    if (dipperLights) dipperLights->SetActive(false);
    SetTailLights(isLit);
}

void VehicleControl::SwitchLamps()
{
    if (std::exchange(isNight, Daylight::IsNight()) != isNight) LightForTheHour();
    const LevelManager* level = LevelManager::Instance();
    if (IsDriven() && !isNight)
        SetTailLights(accelBack != 0);
    else if (!IsDriven() || (level && level->IsLevelFinished))
    {
        SetTailLights(true);
        Switch(rightBlinker, true);
        Switch(leftBlinker, true);
    }
}
