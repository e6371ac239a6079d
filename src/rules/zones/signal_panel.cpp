#include "rules/zones/signal_panel.h"

#include "rules/player_car.h"

SCENE_FIELDS(OnEnabletrafficLightUI, trafficLightObject, red, yellow, green)
SCENE_NEEDS(OnEnabletrafficLightUI, trafficLightObject, red, yellow, green)
SCENE_OPERATIONS(OnEnabletrafficLightUI, EnableLights, DisableLights, DisableObject)
SCENE_FIELDS(TrafficLightsHUD, line, crossing)
SCENE_FIELDS(TrafficLightsHUDExit)

void OnEnabletrafficLightUI::Follow(city::TSTrafficLight* light, TrafficLightTrain* crossing)
{
    tSTrafficLight = light;
    trafficLightTrain = crossing;
    trafficLightObject->SetActive(true);
    EnableLights();
}

const Component* OnEnabletrafficLightUI::Light() const
{
    if (tSTrafficLight) return tSTrafficLight.Get();
    return trafficLightTrain.Get();
}

void OnEnabletrafficLightUI::EnableLights()
{
    using city::LightType;
    if (!Light()) return;
    city::LightPhase now{trafficLightTrain && trafficLightTrain->IsRed()     ? LightType::Red
                         : trafficLightTrain && trafficLightTrain->IsGreen() ? LightType::Green
                                                                             : LightType::NoLights};
    if (tSTrafficLight) now = tSTrafficLight->Now();
    red->SetActive(now.type == LightType::Red);
    yellow->SetActive(now.type == LightType::Yellow || now.withYellow);
    green->SetActive(now.type == LightType::Green);
}

void OnEnabletrafficLightUI::DisableLights()
{
    for (const auto& lamp : {red, yellow, green}) lamp->SetActive(false);
}

void OnEnabletrafficLightUI::DisableObject()
{
    tSTrafficLight = nullptr;
    trafficLightTrain = nullptr;
    DisableLights();
    trafficLightObject->SetActive(false);
}

// A car that turns off before it has reached the light leaves it behind as well.
void OnEnabletrafficLightUI::OnFrame()
{
    constexpr float Sight = 40; // metres
    const Object* car = PlayerCar();
    if (!car || !Light() || glm::distance(Light()->Owner().Position(), car->Position()) > Sight)
        DisableObject();
    else
        EnableLights();
}

void TrafficLightsHUD::OnTriggerEnter(Collider& other)
{
    const auto panel = OnEnabletrafficLightUI::Instance();
    if (panel && IsPlayerCar(other) && DrivesAlong(Owner()))
        panel->Follow(line ? line->light.Get() : nullptr, crossing);
}

// A car that turns into the street looks along it only after a while in the zone.
void TrafficLightsHUD::OnTriggerStay(Collider& other)
{
    const auto panel = OnEnabletrafficLightUI::Instance();
    if (panel && !panel->trafficLightObject->IsActive()) OnTriggerEnter(other);
}

void TrafficLightsHUDExit::OnTriggerExit(Collider& other)
{
    const auto panel = OnEnabletrafficLightUI::Instance();
    if (panel && IsPlayerCar(other)) panel->DisableObject();
}
