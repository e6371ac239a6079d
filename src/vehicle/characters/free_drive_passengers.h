// The passengers of free drive, as the car's doors and the animations know them. None in lessons and races.
// freedrive/ derives the FreeDriveCharacterManager from it.
#pragma once

#include "framework/game/newest.h"
#include "vehicle/characters/vehicle_side.h"

class FreeDrivePassengers : public Newest<FreeDrivePassengers>
{
public:
    VehicleSide StartVehicleSide = VehicleSide::LEFT; // of the car, where the current passenger gets in or out

    virtual void GetInAnimationComplete() = 0;  // the passenger sits
    virtual void GetOutAnimationComplete() = 0; // the passenger begins to get out
};
