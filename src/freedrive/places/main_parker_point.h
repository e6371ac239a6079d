// Tells when the car has stopped at a parking spot of the free drive: when it rests in all sensors of the spot.
#pragma once

#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"

class VehicleControl;

// For components beside a MainParkerPoint that want to know.
class ICarParked
{
public:
    virtual void CarParked() = 0;

protected:
    ~ICarParked() = default;
};

// A sensor: a trigger in which the car has to rest.
class ParkerPoint : public Component
{
    COMPONENT(ParkerPoint)

public:
    Ref<RigidBody> ColliderBody; // of the player's car, while it is inside
    bool IsTrigger() const;      // and rests

    float AutoParkingSpeed = 0; // metres per second; a car that comes in more slowly, but doesn't rest yet, is told of
    Event<> TriggerAutoPark;

private:
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void OnDisable() override; // a car that stands inside counts as one that has left
};

// A car that comes slowly enough is rolled on to the middle of the spot, whenever its driver lets go of everything: the settings
// switch that off.
class MainParkerPoint : public Component
{
    COMPONENT(MainParkerPoint)

public:
    std::vector<Ref<ParkerPoint>> ParkerPoints;
    bool AutoParking = true;      // off: here the driver parks alone
    float AutoParkingSpeed = 10;  // metres per second; a faster car has to brake first
    float AutoParkingDamping = 2; // part of the remaining way in a second

    bool IsParked = false;
    bool IsAutoParkTrigger = false; // the assistant has the car, until it leaves
    void OnAutoParkTrigger() { IsAutoParkTrigger = true; }
    // A car that stands here already counts as one that has just come.
    void ReSet() { IsParked = IsAutoParkTrigger = false; }

private:
    void OnStart() override;
    void OnFixedStep() override;
    void Help(const Object& car);
    void RollOnto(const VehicleControl& car) const;

    bool hasDriven = false; // the player, since the spot is there: he may begin beside it
    float beside = 0;       // seconds for which the car has stood next to the spot
};
