// A goal of a level: a bay in which the car comes to rest, or a checkpoint that it drives into.
//
// Its zones are triggers on direct children, each with a ParkCheck: one for a checkpoint; for a bay one or more, all of which a car
// touches that stands well. The level knows the order of its goals, and shows one after the other.
#pragma once

#include "framework/localisation/localisable.h"
#include "rules/goals/goal_bay.h"
#include "rules/goals/goal_flag.h"
#include "vehicle/drive/parking_goal.h"

class MainParker : public ParkingGoal
{
    COMPONENT(MainParker)

public:
    int myParkingNumber = 0; // in the level, from 0

    bool reverseDirection = false;
    LocalisableText NotificationMessage; // what the instructor says when it is reached
    LocalisableText LastMessage;         // ... where it is the level's last one, unless it has its own words
    LocalisableText CrookedMessage;      // and to a car that stands askew in it

    float reach = 0; // metres from a flag to the middle of a car that stops well; 0: it is enough to touch its zone

    int zones = 0; // that it has

    Ref<Object> myCheckPoint;         // the child "CheckPoint", which turns to the player
    Ref<Object> refrence_for_compass; // points the way into the goal; none: itself
    bool showReversePointer = false;

    void SingleColliderPark(); // judges a bay while the car touches it
    Routine fullParked();      // judges a checkpoint from the moment in which the car comes in
    void CarLeft();            // one of its zones

    bool ComesLater() const override;

    static void AskAgain(); // for the goal that was reached last

    // Whether a bay at the side of the street had to grow for a car of so many metres.
    bool FitTo(float car) { return bay.FitTo(car); }

    // ---- For its flag and its bay

    static constexpr float RestingSpeed = 0.4f; // metres per second
    static constexpr float Turning = 0.4f;      // seconds: a car also stands between driving forwards and back

    float rests = 0;       // seconds that the player's car has stood
    bool hasAsked = false; // since the car came in
    // Says what the driver has to do, as long as that is so; without a condition, as long as the car is in one of its zones.
    void Ask(const Notice& notice, std::function<bool(const Object& car)> isSo = {});
    // That he has to go back: the first time, it names what he has to press.
    Notice BackUp(const LocalisableText& text);
    void Report(); // it is reached

private:
    void OnCreate() override;
    void OnFrame() override;
    void ShowIfNext() const;

    bool hasToldWayBack = false;
    GoalFlag flag{*this};
    GoalBay bay{*this};
};

class ParkCheck : public Component
{
    COMPONENT(ParkCheck)

public:
    Ref<MainParker> mp; // the goal that it belongs to
    int touched = 0;    // by so many of the car's colliders

private:
    void OnCreate() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void OnDisable() override;

    bool EndsARace() const;
};
