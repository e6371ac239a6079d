// The small traffic light on the driver's display. It shows the light ahead, of a junction or of a railway crossing, as long as
// the player drives towards it.
#pragma once

#include "framework/game/newest.h"
#include "rules/zones/traffic_signal.h"
#include "rules/zones/train_crossing.h"

// A panel for one kind of light. Only one of them is there at a time.
class SignalPanel : public Newest<SignalPanel>
{
    COMPONENT(SignalPanel)

public:
    Ref<Object> trafficLightObject; // the panel
    Ref<Object> red, green;         // its lamps

    static void Follow(Object& light); // in the panel that knows it; the others go
    static void HideAll();
    static bool IsNext(const Object& light); // none that is shown lies before it

    virtual void EnableLights() = 0; // as the light has them now
    virtual void DisableLights();
    void DisableObject(); // it shows no light any more

private:
    virtual bool Takes(const Object& light) = 0;
    void OnFrame() override;

    Ref<Object> light;
};

class OnEnabletrafficLightUI : public SignalPanel
{
    COMPONENT(OnEnabletrafficLightUI)

public:
    Ref<Object> yellow;

    void EnableLights() override;
    void DisableLights() override;

private:
    bool Takes(const Object& light) override;

    Ref<city::TSTrafficLight> tSTrafficLight;
};

class OnEnabletrafficLightUITrain : public SignalPanel
{
    COMPONENT(OnEnabletrafficLightUITrain)

public:
    void EnableLights() override;

private:
    bool Takes(const Object& light) override;

    Ref<TrafficLightTrain> trafficLightTrain;
};

// Before a light: while the player's car is in here, and looks along its right axis, the display shows the light.
class LightAhead : public Component
{
    COMPONENT(LightAhead)

private:
    virtual Object* Light() const = 0;
    void OnTriggerStay(Collider& other) override;
};

class TrafficLightsHUD : public LightAhead
{
    COMPONENT(TrafficLightsHUD)

public:
    Ref<SignalLine> line;

private:
    Object* Light() const override { return &line->light->Owner(); }
};

class TrafficLightsHUDTrain : public LightAhead
{
    COMPONENT(TrafficLightsHUDTrain)

public:
    Ref<TrafficLightTrain> trafficLight;

private:
    Object* Light() const override { return &trafficLight->Owner(); }
};

// On the stop line: once the car has left it, the light is behind.
class TrafficLightsHUDExit : public Component
{
    COMPONENT(TrafficLightsHUDExit)

private:
    void OnTriggerExit(Collider& other) override;
};

// The same, on the rails.
class TrafficLightsHUDExitTrain : public TrafficLightsHUDExit
{
    COMPONENT(TrafficLightsHUDExitTrain)
};
