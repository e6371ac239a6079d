// What a place to park knows of the player's car, for the parking assistant beside it. rules/ derives the MainParker from it,
// which judges the car.
#pragma once

#include "engine/core/component.h"
#include "engine/core/event.h"
#include "engine/core/object.h"

class ParkingGoal : public Component
{
public:
    int checks = 0;           // how many of its zones the car is in
    bool _checkpoint = false; // driving into it is enough, forwards ...
    bool isEndSpot = false;   // ... unless the way ends there: then the car stops in it
    float mostAskew = 180;    // degrees between its right axis and where a car points that stands well ...
    bool eitherWay = false;   // ... or its back
    Event<> VehicleParked;    // the car counts as parked

    virtual bool ComesLater() const { return false; } // another goal is to be reached first
    bool IsDrivenThrough() const { return _checkpoint && !isEndSpot; }
    // Just missed: nobody has to drive round the block for it. A flag counts in one direction.
    bool IsRightBehind(const Object& car) const
    {
        constexpr float Far = 30, Aside = 5; // metres
        const Vector3 place = car.ToLocal(Owner().Position());
        return place.z < 0 && place.z > -Far && std::abs(place.x) < Aside &&
               (!_checkpoint || glm::dot(car.Forward(), Owner().Forward()) > 0);
    }
    // Whoever has driven past a place to stop in comes back to it in reverse.
    bool MayBackUp(const Object& car) const
    {
        if (IsDrivenThrough()) return IsRightBehind(car);
        constexpr float Near = 40, NearFlag = 60, Passed = 2; // metres
        const Vector3 place = car.ToLocal(Owner().Position());
        return _checkpoint ? place.z < Passed && glm::length(place) < NearFlag : glm::length(place) < Near;
    }
    bool IsTight() const { return mostAskew < 180 && !eitherWay; }
    // Metres across, from its middle to that of a car that stands well. Where cars stand beside it, they leave no more room.
    float MostAside() const { return IsTight() ? 1.0f : 0.7f; }
    bool IsInLine(Vector3 place) const { return std::abs(Owner().ToLocal(place).z) < MostAside(); }
    bool IsStraight(const Object& car) const
    {
        const float along = glm::dot(Owner().Right(), car.Forward());
        return (eitherWay ? std::abs(along) : along) >= std::cos(glm::radians(mostAskew));
    }
};
