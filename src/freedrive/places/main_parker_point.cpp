#include "freedrive/places/main_parker_point.h"

#include "core/state/cars.h"
#include "rules/player_car.h"

SCENE_FIELDS(ParkerPoint)
SCENE_FIELDS(MainParkerPoint, ParkerPoints)
SCENE_NEEDS(MainParkerPoint, ParkerPoints)

bool ParkerPoint::IsTrigger() const
{
    constexpr float Resting = 0.5f; // metres per second
    return ColliderBody && glm::length(ColliderBody->Velocity()) < Resting;
}

void ParkerPoint::OnTriggerEnter(Collider& other)
{
    if (IsPlayerCar(other)) ColliderBody = other.Body();
}

void ParkerPoint::OnTriggerExit(Collider& other)
{
    if (IsPlayerCar(other)) ColliderBody = nullptr;
}

void ParkerPoint::OnDisable() { ColliderBody = nullptr; }

void MainParkerPoint::OnFixedStep()
{
    constexpr float ParkingDistanceThreshold = 3; // metres from the spot
    constexpr const char* TooLongForABay = "hm_bus_006";
    if (std::ranges::any_of(ParkerPoints, [](const auto& point) { return !point->ColliderBody; })) IsParked = false;
    if (IsParked || !std::ranges::all_of(ParkerPoints, &ParkerPoint::IsTrigger, &Ref<ParkerPoint>::operator*)) return;
    const Object* car = PlayerCar();
    const bool isClose = car && glm::distance(car->Position(), Owner().Position()) < ParkingDistanceThreshold;
    if (!isClose && KRVGameConstants::CurrentCar != TooLongForABay) return;
    const auto level = LevelController::Instance();
    if (level && !level->IsUndecided()) return; // a wreck stops here too: first the player says whether he drives on
    IsParked = true;
    if (auto* spot = Owner().Get<ICarParked>()) spot->CarParked();
}
