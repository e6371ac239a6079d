// What only concerns heavy vehicles: the scale at the roadside, and bends that are too fast for a high load.
#pragma once

#include "engine/core/event.h"
#include "engine/core/math.h"
#include "engine/core/routine.h"
#include "engine/physics/collider.h"
#include "engine/ui/text.h"
#include "framework/localisation/localisable.h"

class WeightStation : public Component
{
    COMPONENT(WeightStation)

public:
    float WeightLimit = 2000; // kilograms, from which on a vehicle is weighed
    bool isWeightCheckOk = false;
    Ref<engine::Text> display; // of the tons on it; may be none
    Event<> OnWeightChekOK;
    Event<> isFree; // what comes is too light to be weighed

    void Expect();    // the player's car comes
    void ShowPopUp(); // stops the player's car, if it is so heavy

private:
    Routine Weigh(float kilograms);
    void Weighed();
};

// Lies on the player's car, around its middle, and goes where it goes. In bends it leans outwards.
class CarLoad : public Component
{
    COMPONENT(CarLoad)

public:
    bool isOnRoof = false; // stands there, in place of what the driver has put on it

private:
    void OnFrame() override;

    float lean = 0; // degrees
};

// A stretch on which a load leans more and more while the driver is too fast. Once it lies on its side, the level is lost.
class TruckRollOver_Trigger : public Component
{
    COMPONENT(TruckRollOver_Trigger)

public:
    int allowedSpeedLimit = 30;             // the number on the sign
    bool isRollingRight = true;             // out of a bend to the left
    LocalisableText reason, followedReason; // as the load begins to lean, and at the end where it never did
    bool isSpeedMaintained = false;

    void Lose();

private:
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    Vector3 Side() const; // of the car, to which it leans
    bool IsLying() const;
    void PutUpright() const;

    std::optional<Vector3> upright; // the car's own centre of mass
    bool hasLeaned = false;
};
