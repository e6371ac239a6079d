// Who may drive into a KeepOut all the same: each stands beside it, on the same object. See stop_line.h, too.
#pragma once

#include "rules/zones/keep_out.h"

class TurnRestriction;

// Whoever backs up: out of the corner of it, say.
class BackingUp : public Excuse
{
    COMPONENT(BackingUp)

public:
    bool Holds(VehicleControl& car) override;
};

// On a hill: all but those whose car rolls back against their will.
class HillStart : public BackingUp
{
    COMPONENT(HillStart)

public:
    bool Holds(VehicleControl& car) override;
};

// Behind a junction: whoever didn't come by the lane from where turning there is forbidden.
class OtherWay : public Excuse
{
    COMPONENT(OtherWay)

public:
    Ref<TurnRestriction> detector;

    bool Holds(VehicleControl& car) override;
};

// Around a car that stands in its lane: on an avenue others may pass it in the lane beside, if they signal before they change
// into it.
class LaneBeside : public Excuse
{
    COMPONENT(LaneBeside)

public:
    Event<> passed;

    bool Holds(VehicleControl& car) override;

private:
    void OnFixedStep() override;

    bool isFree = false;
    bool wasBehind = false, hasSignalledLeft = false, hasSignalledRight = false;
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
