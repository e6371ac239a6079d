// Small things that show how a level went, or point the way in it.
#pragma once

#include "engine/core/component.h"
#include "engine/ui/sprite.h"
#include "framework/localisation/localisable.h"

// The text of its object: how many rules the driver kept.
class ShowRulesInfo : public Component
{
    COMPONENT(ShowRulesInfo)

public:
    LocalisableText TextFormat;
    bool forPlayer = true; // else for the opponent

private:
    void OnEnable() override;
};

// The text of its object: the driver's time in a race, in whole seconds, or tenths where both needed as many.
class ShowTimeInfo : public Component
{
    COMPONENT(ShowTimeInfo)

public:
    LocalisableText TextFormat;
    LocalisableText onTheWay; // of whoever hasn't arrived
    bool forPlayer = true;

private:
    void OnEnable() override;
};

class BonusInfoObject : public Component
{
    COMPONENT(BonusInfoObject)

public:
    Ref<Object> bonusObject, notBonusObject; // shown in bonus levels, and in all others
    Ref<Object> extremeObject;               // shown where a single crash ends the drive
    Ref<Sprite> BonusImage;                  // for its own image, in bonus levels

private:
    void OnStart() override;
};

// The text of its object: what the selected level pays.
class ShowLevelRewardValue : public Component
{
    COMPONENT(ShowLevelRewardValue)

private:
    void OnStart() override;
};

// Arrows on the car that point to where it shall go, for a while.
class DisplayPointer : public Component
{
    COMPONENT(DisplayPointer)

public:
    Ref<Object> pointingArrows;

    void EnablePointer(Object* target);

private:
    void OnStart() override;
    Routine directToward(Ref<Object> target);

    RoutineHandle pointing;
};

// Turns about the vertical to the player's car.
class LookAtCar : public Component
{
    COMPONENT(LookAtCar)

private:
    void OnFrame() override;
};

// Counts how far the player has driven in all levels.
class DistanceCalculator : public Component
{
    COMPONENT(DistanceCalculator)

private:
    void OnStart() override;
    void OnFixedStep() override;
    void OnDisable() override;

    float distanceDriven = 0; // of the speedometer's unit in an hour
};
