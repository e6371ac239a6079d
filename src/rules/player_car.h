// Whether it is the player's car that has driven into a zone. Every rule begins with this question.
#pragma once

#include "engine/physics/collider.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/driving/vehicle_control.h"

// Zones notice the player's car by one collider, around the whole car. Other road users have tags of their own.
inline bool IsPlayerCar(const Collider& other) { return other.isTrigger && other.Owner().HasTag("Car"); }

// The car that has driven into a zone, by the collider that the zone notices.
inline Ref<VehicleControl> CarOf(const Collider& other) { return other.Owner().GetInParents<VehicleControl>(); }

// None while no level is driven.
inline Object* PlayerCar()
{
    const auto level = LevelController::Instance();
    return level && level->myCar ? &level->myCar->Owner() : nullptr;
}

inline bool BacksUp(const VehicleControl& car)
{
    constexpr float Rolls = -0.5f; // metres per second
    return glm::dot(car.myRigidbody->Velocity(), car.Owner().Forward()) < Rolls;
}

// So that the driver sees what stands there: not in reverse, nor from behind. The zone looks along the road.
inline bool ComesForward(const Object& zone)
{
    const Object* car = PlayerCar();
    return car && glm::dot(car->Forward(), zone.Forward()) > 0 && !BacksUp(*LevelController::Instance()->myCar);
}

// The player's car has bumped into something solid.
inline bool IsPlayerCar(const Collision& collision) { return &collision.OtherObject() == PlayerCar(); }

// Zones that judge one way of driving have it along their right axis.
inline bool DrivesAlong(const Object& zone)
{
    const Object* car = PlayerCar();
    return car && glm::dot(car->Forward(), zone.Right()) > 0.8f;
}

// Metres per second; 0 without a car.
inline float PlayerVelocity()
{
    const auto level = LevelController::Instance();
    return level && level->myCar ? glm::length(level->myCar->myRigidbody->Velocity()) : 0;
}
