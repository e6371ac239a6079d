#include "rules/zones/signal_panel.h"

#include "rules/player_car.h"

SCENE_FIELDS(SignalPanel, trafficLightObject, red, green)
SCENE_NEEDS(SignalPanel, trafficLightObject, red, green)
SCENE_OPERATIONS(SignalPanel, EnableLights, DisableLights, DisableObject)
SCENE_FIELDS(OnEnabletrafficLightUI, yellow)
SCENE_NEEDS(OnEnabletrafficLightUI, yellow)
SCENE_FIELDS(OnEnabletrafficLightUITrain)
SCENE_FIELDS(LightAhead)
SCENE_FIELDS(TrafficLightsHUD, line)
SCENE_NEEDS(TrafficLightsHUD, line)
SCENE_FIELDS(TrafficLightsHUDTrain, trafficLight)
SCENE_NEEDS(TrafficLightsHUDTrain, trafficLight)
SCENE_FIELDS(TrafficLightsHUDExit)
SCENE_FIELDS(TrafficLightsHUDExitTrain)

void SignalPanel::Follow(Object& light)
{
    for (const auto& panel : alive)
    {
        if (!panel) continue;
        if (!panel->Takes(light))
        {
            panel->DisableObject();
            continue;
        }
        panel->light = light;
        panel->trafficLightObject->SetActive(true);
        panel->EnableLights();
    }
}

void SignalPanel::HideAll()
{
    for (const auto& panel : alive)
        if (panel) panel->DisableObject();
}

bool SignalPanel::IsNext(const Object& light)
{
    const auto apart = [](const Object& one) { return glm::distance(one.Position(), PlayerCar()->Position()); };
    return std::ranges::none_of(
        alive, [&](const auto& panel) { return panel && panel->light && apart(*panel->light) <= apart(light); });
}

void SignalPanel::DisableLights()
{
    red->SetActive(false);
    green->SetActive(false);
}

void SignalPanel::DisableObject()
{
    light = nullptr;
    DisableLights();
    trafficLightObject->SetActive(false);
}

// A car that turns off before it has reached the light, into a parking lot too, leaves it behind as well.
void SignalPanel::OnFrame()
{
    constexpr float Sight = 40; // metres
    const Object* car = PlayerCar();
    const Vector3 way = car && light ? light->Position() - car->Position() : Vector3(0);
    if (!car || !light || glm::length(way) > Sight || glm::dot(way, car->Forward()) < 0)
        DisableObject();
    else
        EnableLights();
}

// ---- At a junction

bool OnEnabletrafficLightUI::Takes(const Object& light)
{
    tSTrafficLight = light.Get<city::TSTrafficLight>();
    return tSTrafficLight;
}

void OnEnabletrafficLightUI::EnableLights()
{
    using city::LightType;
    if (!tSTrafficLight) return;
    const city::LightPhase now = tSTrafficLight->Now();
    red->SetActive(now.type == LightType::Red);
    yellow->SetActive(now.type == LightType::Yellow || now.withYellow);
    green->SetActive(now.type == LightType::Green);
}

void OnEnabletrafficLightUI::DisableLights()
{
    SignalPanel::DisableLights();
    yellow->SetActive(false);
}

// ---- At a railway crossing

bool OnEnabletrafficLightUITrain::Takes(const Object& light)
{
    trafficLightTrain = light.Get<TrafficLightTrain>();
    return trafficLightTrain;
}

void OnEnabletrafficLightUITrain::EnableLights()
{
    if (!trafficLightTrain) return;
    red->SetActive(trafficLightTrain->IsRed());
    green->SetActive(trafficLightTrain->IsGreen());
}

// ---- On the road

// A car that turns into the street looks along it only after a while in the zone, and one that waits at a light may stand in
// that of the next already.
void LightAhead::OnTriggerStay(Collider& other)
{
    if (IsPlayerCar(other) && DrivesAlong(Owner()) && SignalPanel::IsNext(*Light())) SignalPanel::Follow(*Light());
}

void TrafficLightsHUDExit::OnTriggerExit(Collider& other)
{
    if (IsPlayerCar(other)) SignalPanel::HideAll();
}
