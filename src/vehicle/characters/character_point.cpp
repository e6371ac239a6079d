/*
 * Puts a city parking spot on the ground and finds where its passenger waits, moving the trigger
 * there.
 */
#include "vehicle/characters/character_point.h"

SCENE_FIELDS(CharacterPoint, EntryExitSide, CarDistanceFromSpot, UpDistance, Mask, CharCollider)
SCENE_NEEDS(CharacterPoint, CharCollider)
SCENE_OPERATIONS(CharacterPoint, ToggleCharacterCollider)

void CharacterPoint::OnStart()
{
    ParkType = ParkingType::ENTER;
    ground::Settle(Owner(), Mask);
    ToggleCharacterCollider(true);
}

Vector3 CharacterPoint::EntryPoint()
{
    // Free drive's streets climb and fall more than a lesson's.
    const ground::WaitPoint waits{EntryExitSide, CarDistanceFromSpot, UpDistance, 100};
    // The answer is in the spot's space, hence a local position; the world position is read
    // afterwards.
    CharCollider->Owner().SetLocalPosition(waits.In(Owner(), Mask));
    return CharCollider->Owner().Position();
}
