// Where driving in is forbidden: the wrong end of a one-way street, lanes and tracks that are closed, forbidden turns, and the
// stop lines of signs and traffic lights.
#pragma once

#include "framework/localisation/localisable.h"
#include "rules/zones/judge.h"

class TurnRestriction;
class VehicleControl;

// On the zone, which judges once when the player drives into it. It may have entries: triggers on children, which reach beyond
// it. Through these, driving in is right.
class OneWay : public Component
{
    COMPONENT(OneWay)

public:
    bool isTrigger = false;       // on an entry
    bool isTriggered = false;     // the car is in an entry of this zone
    bool rewarded = false;        // has judged
    bool instantGameOver = false; // the level is lost

    bool isTurnRestriction = false; // judges only while the detector tells it to, and then every time
    Ref<TurnRestriction> myTurnDetector;

    // What the instructor says; the first that is set counts.
    bool isCentralLane = false, isDoNotPass = false, isNoUTurn = false, isTurnOnlyLane = false,
         isCenterOnlyLane = false, keepRight = false;
    bool isStopSign = false; // else the zone is a bicycle lane
    bool isNoLeftTurnAcrossTracks = false, isDontDriveonTracks = false, isTrafficSignal = false; // of a stop line
    LocalisableText overtakeMessage = LocalisableText::CreateLocalised("Rules.Overtaking"),
                    bikeLaneMessage = LocalisableText::CreateLocalised("Rules.BikeLane"),
                    roadsignMessage = LocalisableText::CreateLocalised("Rules.RoadSign.Broken");

    // What is broken there: for stop lines, and where none of the lines above is set.
    judge::Rule rule = judge::Rule::Lane;

    Event<> OnBreakingSignal; // the rule was broken, and not in the free drive

    void JudgeAnew() { rewarded = isTriggered = false; } // a car that was put back, and is in no entry

private:
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

    OneWay* Zone(); // none for an entry without one
    Routine SeeWhetherItStops(Ref<VehicleControl> car);
    void Damage();
    void Blame();
};

// Beside the zone around a car that stands in its lane: on an avenue others may pass it in the lane beside, if they signal
// before they change into it.
class LaneBeside : public Component
{
    COMPONENT(LaneBeside)

public:
    Event<> passed;

private:
    void OnFixedStep() override;
    void OnTriggerEnter(Collider& other) override;

    bool wasBehind = false, hasSignalledLeft = false, hasSignalledRight = false;
};

// Honking at whoever is in the way there breaks its rule, once, as long as its object is there.
class NoHonking : public Component
{
    COMPONENT(NoHonking)

public:
    Ref<Object> at;   // a car that stands before the player's
    float reach = 25; // metres from it
    judge::Rule rule = judge::Rule::NoPassing;
    LocalisableText message;

private:
    void OnStart() override;
    void Hear();

    bool hasJudged = false;
};

// Before a forbidden turn: switches its zone on. An exit area around the junction, on a child, switches it off again.
class TurnRestriction : public Component
{
    COMPONENT(TurnRestriction)

public:
    bool isActive = false; // the car is on its way through the junction
    bool isExitArea = false;
    Ref<Object> oneWay; // shown from then on; may be none

private:
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
};
