// The zone of older scenes, whose flags say what is forbidden there. New ones take a KeepOut, which has the words themselves.
#pragma once

#include "rules/zones/excuses.h"

class OneWay : public KeepOut
{
    COMPONENT(OneWay)

public:
    bool isTrigger = false;       // on an entry, below the zone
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

    Event<> OnBreakingSignal; // the rule was broken, and not in the free drive

    void Break() override;
    bool IsAtLight() const override { return isTrafficSignal; }

private:
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

    OneWay* Zone() const; // none for an entry without one
};
