// Signs before which the driver stops, or slows down to give way.
//
// The approach zone lies on the lane before the sign and pays when the car has stopped there. Where it is enough to slow down, it
// pays as the car is through. The stop line behind it is a KeepOut that judges every car that crosses it; it is gone
// while the car has stopped, so it must lie inside the approach zone: Rules/StopSign shows how. They stand below one object,
// which goes with them once the sign is done.
#pragma once

#include "rules/zones/keep_out.h"
#include "vehicle/driving/vehicle_control.h"

// On the approach zone.
class StopSign : public Component
{
    COMPONENT(StopSign)

public:
    bool isStopper = false; // on the stop line: judges nothing
    bool isYieldStopSign = false;
    // As the speedometer shows it: slow enough.
    float StopSpeed = 5, YieldSpeed = 20;
    LocalisableText stopSignMessage = LocalisableText::CreateLocalised("Rules.StopSign.Followed"),
                    yieldMessage = LocalisableText::CreateLocalised("Rules.YieldSign.Followed");
    Ref<Object> myChild; // the stop line

    // Of this visit:
    Ref<VehicleControl> playerCar;
    bool carStopped = false;
    bool collidedWithWrongSide = false; // came from behind the sign, which is nothing to be paid for
    bool beginsHere = false;            // stands there as the level begins; nor is that

    bool rewarded = false; // the sign is done; in free drive for a minute
    void Reward();
    void ComeBack();

private:
    void OnStart() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

    void Finish();
    LocalisableText Praise() const;
};

// On a trigger behind the stop line: from there a driver does not see the sign.
class CorrectEntryForStop : public Component
{
    COMPONENT(CorrectEntryForStop)

public:
    Ref<StopSign> myStop;

private:
    void OnTriggerEnter(Collider& other) override;
};

// On a trigger before the approach zone: says so when a car has stopped there, too early, and then drives over the line.
class StoppedEarly : public Component
{
    COMPONENT(StoppedEarly)

public:
    Ref<KeepOut> line;
    LocalisableText reason;

private:
    void OnStart() override;
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

    bool hasDriven = false; // the car, in here: a lesson may begin before the sign
};

// A stop sign that pays nothing and says nothing, but may end the level: on the approach zone, and on the stop line, which is
// that zone's first child.
class StopSign1 : public Component
{
    COMPONENT(StopSign1)

public:
    bool isStopper = false; // on the stop line
    bool isYieldStopSign = false;
    bool instantGameOver = false;  // for not stopping
    bool disableAfterStop = false; // the line judges once
    Ref<Object> myChild;           // the stop line
    Ref<VehicleControl> playerCar; // in the approach zone
    bool carStopped = false;       // on the line: it has judged

private:
    void OnStart() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

    void CrossLine();
};

// On the root of a sign's assembly: where its stop line is, for what switches it, such as a traffic light.
class SignManager : public Component
{
    COMPONENT(SignManager)

public:
    Ref<Object> stopCollider;
};
