// The lamps of a car.

#include "core/open_screens.h"
#include "engine/core/time.h"
#include "engine/render/light.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/driving/vehicle_control.h"

namespace
{
void Switch(const std::vector<Ref<Object>>& lamps, bool on)
{
    for (const Ref<Object>& lamp : lamps)
        if (lamp) lamp->SetActive(on);
}

// With the lamp that it shines from.
void Switch(const std::vector<Ref<Light>>& lights, bool on)
{
    for (const Ref<Light>& light : lights)
        if (light) light->Owner().SetActive(on);
}
}

bool VehicleControl::IsOnShow() { return !OpenScreens::Has(GameScreen::Level); }

void VehicleControl::OnEnable()
{
    Switch(rightBlinker, false);
    Switch(leftBlinker, false);
}

void VehicleControl::HeadlightsOn(bool on)
{
    Switch(headLights, on);
    if (!on) return;
    for (const Ref<Object>& lamp : headLights)
        if (lamp) lamp->SetParent(&Owner()); // they shine on while the camera inside hides the body
}

void VehicleControl::Headlights(bool on) { StartRoutine(HeadLightStatus(on)); }

Routine VehicleControl::HeadLightStatus(bool on)
{
    co_await Seconds(0.5f);
    Switch(headLights, on);
}

void VehicleControl::UpdateNightBrakeLights() { brakeLightMat->SetMaterial(0, brakeLightMaterial); }

void VehicleControl::SetTailLights(bool on) { Switch(brakeLightsObj, on); }
void VehicleControl::SetReverseLights(bool on) { Switch(reverseLights, on); }

void VehicleControl::ToggleUpperDipper()
{
    constexpr int Beams = 3;
    const bool dims = isNight && isUpperHeadlight == Beam::High; // nobody drives without lights then
    const int next = (static_cast<int>(isUpperHeadlight) + 1) % Beams;
    isUpperHeadlight = dims ? Beam::Low : static_cast<Beam>(next);
    if (dims) dimmedAt = time::Now();
    HeadlightsOn(isUpperHeadlight == Beam::High);
    if (dipperLights) dipperLights->SetActive(isUpperHeadlight == Beam::Low);
    SetTailLights(isUpperHeadlight != Beam::Off);
    beamChosen(isUpperHeadlight);
}

VehicleControl::Beam VehicleControl::ShiningBeam() const
{
    return isNight && isUpperHeadlight == Beam::Off ? Beam::High : isUpperHeadlight;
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
    const bool isLit = isNight && !IsOnShow();
    HeadlightsOn(isLit);
    if (dipperLights) dipperLights->SetActive(false);
    SetTailLights(isLit);
}

void VehicleControl::SwitchLamps()
{
    const bool wasNight = std::exchange(isNight, Daylight::IsNight());
    if (wasNight != isNight) LightForTheHour();
    if (!IsOnShow() && !isNight)
        SetTailLights(accelBack != 0);
    else if (IsOnShow() || LevelController::gameOver)
    {
        SetTailLights(true);
        Switch(rightBlinker, true);
        Switch(leftBlinker, true);
    }
    Switch(carLights.brakeLights, brake || accelBack != 0);
    Switch(carLights.reverseLights, currentGear == 0 && !NeutralGear);
}
