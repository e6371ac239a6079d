// Where people wait beside a parking spot, on the ground that lies there.
#pragma once

#include "engine/physics/collider.h"
#include "vehicle/characters/vehicle_side.h"

namespace ground
{

// Puts a spot that was placed near the ground on it.
void Settle(Object& spot, LayerMask mask);

// Takes a walker up or down a kerb, by at most so many metres.
void Climb(Object& walker, float most);

// The point at the RIGHT end of the spot, ahead of it, or at the LEFT one, behind it.
struct WaitPoint
{
    VehicleSide side = VehicleSide::RIGHT;
    float distance = 1.5f; // metres from the middle of the spot
    float height = 0.1f;   // above it; where no ground is found they stand there
    float depth = 10;      // how far down the ground is looked for

    Vector3 In(const Object& spot, LayerMask mask) const; // in the spot's space
};

// In the spot's space too. The point itself where there is no ground below it.
Vector3 Below(const Object& spot, Vector3 point, float depth, LayerMask mask);

}
