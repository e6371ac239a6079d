// Tells when the car has stopped at a parking spot of the free drive: when it rests in all sensors of the spot.
#pragma once

#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"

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

class MainParkerPoint : public Component
{
    COMPONENT(MainParkerPoint)

public:
    std::vector<Ref<ParkerPoint>> ParkerPoints;

    bool IsParked = false;
    void ReSet() { IsParked = false; } // a car that stands here already counts as one that has just come

private:
    void OnFixedStep() override;
    void Help(const Object& car);

    float beside = 0; // seconds for which the car has stood next to the spot
};
