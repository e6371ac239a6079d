// Warnings about the side of the road and the way back.
#pragma once

#include "framework/localisation/localisable.h"

// Speaks every time that the car comes in: first kindly, and with little health left sternly.
class UTurn : public Component
{
    COMPONENT(UTurn)

public:
    bool isCorrectSide = false, isWrongSide = false; // either switches it off
    bool instantDeath = false;                       // the level is lost
    LocalisableText msg1, msg2;

private:
    void OnTriggerEnter(Collider& other) override;
};

// Warns once when the player drives through the zone towards its right (x).
class WrongSide : public Component
{
    COMPONENT(WrongSide)

public:
    LocalisableText msg;
    bool isMsgShowed = false;

    void causeDamage(); // one point of health

private:
    void OnTriggerEnter(Collider& other) override;
};

// A line that is not to be crossed: costs nothing, and once crossed it is gone.
class DoubleLine : public Component
{
    COMPONENT(DoubleLine)

public:
    bool damageDone = false;

    void ResetDamage() { damageDone = false; }

private:
    void OnTriggerEnter(Collider& other) override;
};
