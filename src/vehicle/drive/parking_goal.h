// What a place to park knows of the player's car, for the parking assistant beside it. rules/ derives the MainParker from it,
// which judges the car.
#pragma once

#include "engine/core/component.h"
#include "engine/core/event.h"

class ParkingGoal : public Component
{
public:
    int checks = 0;        // how many of its zones the car is in; 4: it stands fully inside
    Event<> VehicleParked; // the car counts as parked
};
