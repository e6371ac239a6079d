#include "rules/zones/signal_panel.h"

#include "rules/player_car.h"

SCENE_FIELDS(OnEnabletrafficLightUI, trafficLightObject, red, yellow, green)
SCENE_NEEDS(OnEnabletrafficLightUI, trafficLightObject, red, yellow, green)
SCENE_OPERATIONS(OnEnabletrafficLightUI, EnableLights, DisableLights, DisableObject)
SCENE_FIELDS(TrafficLightsHUD, line)
SCENE_NEEDS(TrafficLightsHUD, line)
SCENE_FIELDS(TrafficLightsHUDExit)

void OnEnabletrafficLightUI::Follow(city::TSTrafficLight& light)
{
    tSTrafficLight = light;
    trafficLightObject->SetActive(true);
    EnableLights();
}

void OnEnabletrafficLightUI::EnableLights()
{
    if (!tSTrafficLight) return;
    const city::LightPhase& now = tSTrafficLight->Now();
    red->SetActive(now.type == city::LightType::Red);
    yellow->SetActive(now.type == city::LightType::Yellow || now.withYellow);
    green->SetActive(now.type == city::LightType::Green);
}

void OnEnabletrafficLightUI::DisableLights()
{
    for (const auto& lamp : {red, yellow, green}) lamp->SetActive(false);
}

void OnEnabletrafficLightUI::DisableObject()
{
    tSTrafficLight = nullptr;
    DisableLights();
    trafficLightObject->SetActive(false);
}

// Whoever turns off before he has reached the light leaves it behind as well.
void OnEnabletrafficLightUI::OnFrame()
{
    constexpr float Sight = 40; // metres
    const Object* car = PlayerCar();
    if (!car || !tSTrafficLight || glm::distance(tSTrafficLight->Owner().Position(), car->Position()) > Sight)
        DisableObject();
    else
        EnableLights();
}

void TrafficLightsHUD::OnTriggerEnter(Collider& other)
{
    const auto panel = OnEnabletrafficLightUI::Instance();
    if (panel && IsPlayerCar(other) && DrivesAlong(Owner())) panel->Follow(*line->light);
}

// Who turns into the street looks along it only when he has been in the zone for a while.
void TrafficLightsHUD::OnTriggerStay(Collider& other)
{
    const auto panel = OnEnabletrafficLightUI::Instance();
    if (panel && !panel->tSTrafficLight) OnTriggerEnter(other);
}

void TrafficLightsHUDExit::OnTriggerExit(Collider& other)
{
    const auto panel = OnEnabletrafficLightUI::Instance();
    if (panel && IsPlayerCar(other)) panel->DisableObject();
}
