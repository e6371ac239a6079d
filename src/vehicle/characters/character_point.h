// A parking spot of the city where a passenger waits for a ride.
#pragma once

#include "vehicle/characters/ps_character_animation_settings.h"

class CharacterPoint : public Component
{
    COMPONENT(CharacterPoint)

public:
    VehicleSide EntryExitSide = VehicleSide::LEFT; // RIGHT: ahead of the spot; LEFT: behind it
    float CarDistanceFromSpot = 1.5f;              // metres
    float UpDistance = 3;                          // metres that the ground is looked for above the spot
    LayerMask Mask;                                // of the ground
    Ref<Collider> CharCollider;                    // a trigger that goes where people wait
    ParkingType ParkType = ParkingType::ENTER;

    Vector3 EntryPoint(); // in the world
    void ToggleCharacterCollider(bool value) { CharCollider->SetEnabled(value); }

private:
    void OnStart() override;
};
