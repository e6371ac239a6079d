// Crossroads at which the player has to signal before turning.
//
// The middle is a zone with a BlinkerReward; its children are zones across each road, which reach out of it. A car that touches
// one of them before the middle comes from there.
#pragma once

#include "engine/storage/stored.h"
#include "framework/localisation/localisable.h"
#include "vehicle/driving/vehicle_control.h"

class TurnSubColliders;

class BlinkerReward : public Component
{
    COMPONENT(BlinkerReward)

public:
    static inline Stored<bool> blinkerTutorialComplete{"blinkerTutorialComplete", false}; // has been told once

    Ref<VehicleControl> myCar; // inside
    bool isActive = false;     // it is
    // Blinkers that have been on since it came in: signalling up to the corner is enough.
    bool left = false, right = false;

private:
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void Judge(const Object& car) const;
    TurnSubColliders* SideOf(const Object& car, Vector3 way) const;
};

class TurnSubColliders : public Component
{
    COMPONENT(TurnSubColliders)

public:
    Ref<BlinkerReward> rewardCol;
    Ref<TurnSubColliders> leftSide, rightSide, straightSide; // as seen from here; may be none
    bool enterFromThisSide = false;                          // the last time
    LocalisableText reason = LocalisableText::CreateLocalised("Rules.Blinkers.Missing"),
                    reason2 = LocalisableText::CreateLocalised("Rules.Blinkers.Used");

    void Leave(const Object& car) const;

private:
    void OnStart() override;
    void OnTriggerEnter(Collider& other) override;
    bool IsTurning(const Object& car) const; // as it signals, away from this road
    void RepeatLesson() const;
};
