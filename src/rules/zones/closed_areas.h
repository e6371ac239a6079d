// Lanes and areas that are closed to the player, or to most cars.
#pragma once

#include "engine/core/object.h"
#include "framework/localisation/localisable.h"

// A lane for cars that carry passengers. Heavy ones count as such.
class HOVL : public Component
{
    COMPONENT(HOVL)

public:
    bool isPassengerMoreThanOne = false; // of the car that came last
    LocalisableText reason = LocalisableText::CreateLocalised("Rules.Carpool");

private:
    void OnTriggerEnter(Collider& other) override;
};

// Warns once, as a car drives in. On a solid barrier it also speaks at every bump.
class RestrictedArea : public Component
{
    COMPONENT(RestrictedArea)

public:
    LocalisableText msg;
    std::vector<Ref<Object>> relatedObj; // go with the warning
    bool msgDisplayed = false;
    bool signalDodge = false; // the way around a traffic light: warns of nothing, but ends the drive of a wreck

private:
    void OnCollisionEnter(const Collision& collision) override;
    void OnTriggerEnter(Collider& other) override;
};

// Around what one keeps away from.
class ColliderGeneric : public Component
{
    COMPONENT(ColliderGeneric)

public:
    LocalisableText DistanceMessage;

    void DisableObj() { Owner().SetActive(false); }

private:
    void OnTriggerEnter(Collider& other) override;
};
