#include "vehicle/characters/ps_character_animation_settings.h"

#include "core/state/cars.h"

SCENE_FIELDS(PSCharacterAnimationSettings, Entry_Exit_side, parkType, CAR_distanceFromSpot, BUS_distanceFromSpot,
             UpDistance, mask, CarParking, BusParking, CharCollider)

static bool IsBus() { return KRVGameConstants::CurrentCarCategory.Get() == "BUS"; }

void PSCharacterAnimationSettings::OnStart()
{
    ground::Settle(Owner(), mask);
    if (CarParking) CarParking->SetActive(!IsBus());
    if (BusParking) BusParking->SetActive(IsBus());
    if (CharCollider) CharCollider->SetEnabled(parkType == ParkingType::ENTER);
    if (auto* judge = Get<ParkingJudge>())
    {
        judge->CheckDirection = IsBus();
        judge->checkDirection2 = !IsBus();
    }
}

Vector3 PSCharacterAnimationSettings::EntryExitPos()
{
    const float distance = IsBus() ? BUS_distanceFromSpot : CAR_distanceFromSpot;
    const Vector3 point = ground::WaitPoint{Entry_Exit_side, distance, UpDistance}.In(Owner(), mask);
    if (CharCollider) CharCollider->Owner().SetLocalPosition(point);
    return Owner().ToWorld(point);
}
