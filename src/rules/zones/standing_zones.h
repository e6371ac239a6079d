// Where stopping is forbidden.
#pragma once

#include "framework/localisation/localisable.h"

class NoParkingLane : public Component
{
    COMPONENT(NoParkingLane)

public:
    LocalisableText reason = LocalisableText::CreateLocalised("Rules.NoParking");

private:
    void OnTriggerStay(Collider& other) override;

    float stood = 0; // seconds
};

// The exit of a fire station.
class FireHouse_Trigger : public NoParkingLane
{
    COMPONENT(FireHouse_Trigger)

public:
    FireHouse_Trigger() { reason = LocalisableText::CreateLocalised("Rules.FireHouse"); }
};
