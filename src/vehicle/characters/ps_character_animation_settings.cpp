#include "vehicle/characters/ps_character_animation_settings.h"

#include "core/state/cars.h"
#include "vehicle/characters/character_manager.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/drive/parking_goal.h"
#include "vehicle/driving/vehicle_control.h"

SCENE_FIELDS(PSCharacterAnimationSettings, Entry_Exit_side, parkType, CAR_distanceFromSpot, BUS_distanceFromSpot,
             UpDistance, mask, CarParking, BusParking, CharCollider)

SCENE_OPERATIONS(PSCharacterAnimationSettings, CarParked)

static bool IsBus() { return KRVGameConstants::CurrentCarCategory.Get() == "BUS"; }

void PSCharacterAnimationSettings::OnStart()
{
    ground::Settle(Owner(), mask);
    if (CarParking) CarParking->SetActive(!IsBus());
    if (BusParking) BusParking->SetActive(IsBus());
    if (CharCollider) CharCollider->SetEnabled(parkType == ParkingType::ENTER);
    if (auto* goal = Get<ParkingGoal>()) goal->VehicleParked.Add(this, &PSCharacterAnimationSettings::CarParked);
}

Vector3 PSCharacterAnimationSettings::EntryExitPos()
{
    const float distance = IsBus() ? BUS_distanceFromSpot : CAR_distanceFromSpot;
    const Vector3 point = ground::WaitPoint{Entry_Exit_side, distance, UpDistance}.In(Owner(), mask);
    if (CharCollider) CharCollider->Owner().SetLocalPosition(point);
    return Owner().ToWorld(point);
}

void PSCharacterAnimationSettings::CarParked()
{
    const auto lesson = CharacterManager::Instance();
    const auto car = lesson ? lesson->vehicleCharacterSettings : nullptr;
    if (parkType == ParkingType::NONE || !car || !car->_characterManager) return;
    const auto level = LevelController::Instance();
    if (level && level->currentParkingspot && level->currentParkingspot.Get() != &Owner()) return;
    if (auto* control = car->Get<VehicleControl>()) control->StopVehicle();
    lesson->currentSettingsFromParking = this;
    if (parkType == ParkingType::ENTER) car->StartCharacterParkingEntryAnim();
    if (parkType == ParkingType::EXIT) StartRoutine(LetOut());
}

Routine PSCharacterAnimationSettings::LetOut()
{
    constexpr float Goodbye = 4; // seconds to get out and to wave
    const auto car = CharacterManager::Instance()->vehicleCharacterSettings;
    isLettingOut = true;
    car->StartCharacterExitAnim();
    co_await Seconds(Goodbye);
    isLettingOut = false;
    if (car) car->CheckAfterAnim();
}
