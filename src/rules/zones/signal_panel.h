// The small traffic light on the driver's display. It shows the light ahead, of a junction or of a railway crossing, as long as
// the player drives towards it.
#pragma once

#include "framework/game/newest.h"
#include "rules/hazards/train_crossing.h"
#include "rules/zones/traffic_signal.h"

class OnEnabletrafficLightUI : public Newest<OnEnabletrafficLightUI>
{
    COMPONENT(OnEnabletrafficLightUI)

public:
    Ref<Object> trafficLightObject;           // the panel
    Ref<Object> red, yellow, green;           // its lamps
    Ref<city::TSTrafficLight> tSTrafficLight; // the light that it shows ...
    Ref<TrafficLightTrain> trafficLightTrain; // ... or the crossing; one of them is none

    void Follow(city::TSTrafficLight* light, TrafficLightTrain* crossing = nullptr);
    void EnableLights(); // as the light has them now
    void DisableLights();
    void DisableObject(); // it shows no light any more

private:
    void OnFrame() override;
    const Component* Light() const;
};

// Before a light: while the player's car is in here, and looks along its right axis, the display shows the light.
class TrafficLightsHUD : public Component
{
    COMPONENT(TrafficLightsHUD)

public:
    Ref<SignalLine> line;            // of the light ...
    Ref<TrafficLightTrain> crossing; // ... or the crossing

private:
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override;
};

// On the stop line: once the car has left it, the light is behind.
class TrafficLightsHUDExit : public Component
{
    COMPONENT(TrafficLightsHUDExit)

private:
    void OnTriggerExit(Collider& other) override;
};
