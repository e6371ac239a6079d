// Traffic lights as the player is judged by them: red breaks a rule, green pays.
//
// Rules/Signal puts these together for one street. It stands on the stop line, and its z axis leads into the junction.
#pragma once

#include "city/traffic_light.h"
#include "engine/animation/animator.h"
#include "engine/core/event.h"
#include "framework/localisation/localisable.h"

class VehicleControl;

enum class SignalLight { RED, YELLOW, GREEN };

// Judges the player's car where it crosses the line of a light that shows this colour, and then rests for a while. Cars drive
// along its right axis; it overlooks those that come the other way.
class TrafficSignalTrigger : public Component
{
    COMPONENT(TrafficSignalTrigger)

public:
    SignalLight signalType = SignalLight::RED;
    LocalisableText SignalMessage;
    Event<> SignalDone;          // it has judged
    double TriggerStartTime = 0; // when it did so last
    bool waitsForPhoto = false;  // red: its camera blames the driver, who sees the photo first

    void SetSignalDoneTime(); // lets it rest
    void Blame() const;

private:
    void OnCreate() override;
    void OnTriggerEnter(Collider& other) override;
};

// On a stop line: has the judge of the colour that shows ready when the player's car comes. A light that changes while the car
// stands on the line changes nothing for it. Nor does a red one for a car that stops a little late, until it drives on.
class SignalLine : public Component
{
    COMPONENT(SignalLine)

public:
    Ref<city::TSTrafficLight> light;
    Ref<TrafficSignalTrigger> red, yellow, green; // switched off until then

private:
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void Judge() const;
    Routine SeeWhetherItStops(Ref<VehicleControl> car);
    Routine SeeWhetherItDrivesOn(Ref<VehicleControl> car);
};

// A light that waits to be started: goes from red over yellow to green, and back to red. Its animator has a trigger
// for each colour.
class TrafficSignal : public Component
{
    COMPONENT(TrafficSignal)

public:
    Ref<Animator> signalAnim;                                        // none: that of its object
    float RedLightTime = 0, YellowLightTime = 0, GreenLightTime = 0; // seconds

    void StartSignal();

private:
    void OnCreate() override;
    Routine PlayOnce();
};

// Two zones that catch a car that passes a red light: one before it marks the car, the other behind it counts the broken rule.
// They forget the car when they are switched off, as below the light's red lamp.
class TrafficDetector : public Component
{
    COMPONENT(TrafficDetector)

public:
    bool detect = false;  // the one before the light ...
    Ref<Object> detector; // ... and the other one, or what lies in it
    LocalisableText reason = LocalisableText::CreateLocalised("Rules.Signal.DontBreak");
    bool isRed = false; // the car was marked

    void ScreenshotEffect() {}

private:
    void OnEnable() override { isRed = false; }
    void OnTriggerEnter(Collider& other) override;
};
