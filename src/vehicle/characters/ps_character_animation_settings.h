// A parking spot where the people of a lesson get in or out: where they wait, or go. Beside a ParkingGoal it notices by itself
// that the car has parked.
#pragma once

#include "vehicle/characters/ground_probe.h"

enum class ParkingType { ENTER, EXIT, NONE };

class PSCharacterAnimationSettings : public Component
{
    COMPONENT(PSCharacterAnimationSettings)

public:
    VehicleSide Entry_Exit_side = VehicleSide::LEFT; // RIGHT: people wait ahead of the spot; LEFT: behind it
    ParkingType parkType = ParkingType::NONE;
    float CAR_distanceFromSpot = 1.5f, BUS_distanceFromSpot = 3; // metres
    float UpDistance = 0.1f;                                     // metres that the ground is looked for above the spot
    LayerMask mask;                                              // of the ground
    Ref<Object> CarParking, BusParking;                          // the marks on the road
    Ref<Collider> CharCollider;                                  // a trigger that goes where people wait

    Vector3 EntryExitPos(); // in the world
    // The car stops. The people who wait get in, or those inside get out. Nothing happens before the trip leads here.
    void CarParked();
    bool isLettingOut = false; // until they have waved

private:
    void OnStart() override;
    Routine LetOut();
};
