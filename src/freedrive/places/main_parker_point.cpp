#include "freedrive/places/main_parker_point.h"

#include "core/state/cars.h"
#include "engine/core/time.h"
#include "rules/player_car.h"
#include "rules/zones/judge.h"
#include "traffic/driving/city_drivers.h"

SCENE_FIELDS(ParkerPoint, AutoParkingSpeed, TriggerAutoPark)
SCENE_FIELDS(MainParkerPoint, ParkerPoints)
SCENE_NEEDS(MainParkerPoint, ParkerPoints)

bool ParkerPoint::IsTrigger() const
{
    constexpr float Resting = 0.5f; // metres per second
    return ColliderBody && glm::length(ColliderBody->Velocity()) < Resting;
}

void ParkerPoint::OnTriggerEnter(Collider& other)
{
    if (!IsPlayerCar(other)) return;
    ColliderBody = other.Body();
    const bool isRolling = ColliderBody && !IsTrigger();
    if (isRolling && glm::length(ColliderBody->Velocity()) < AutoParkingSpeed) TriggerAutoPark();
}

void ParkerPoint::OnTriggerExit(Collider& other)
{
    if (IsPlayerCar(other)) ColliderBody = nullptr;
}

void ParkerPoint::OnDisable() { ColliderBody = nullptr; }

// Whoever halts on the road beside it, and not for others, would wait in vain.
void MainParkerPoint::Help(const Object& car)
{
    constexpr float Near = 9, Patience = 2; // metres, seconds
    const auto* drivers = CityDrivers::Get().Drivers();
    const traffic::Guest* player = drivers ? drivers->Player() : nullptr;
    const bool isBeside = player && glm::distance(car.Position(), Owner().Position()) < Near;
    const float before = std::exchange(beside, isBeside && player->idle > 0 ? beside + time::FixedStep() : 0);
    if (before < Patience && beside >= Patience) judge::Instruct(Mood::Happy, Notice::Of("Ride.IntoField"));
}

void MainParkerPoint::OnFixedStep()
{
    constexpr float ParkingDistanceThreshold = 3; // metres from the spot
    constexpr const char* TooLongForABay = "hm_bus_006";
    if (std::ranges::any_of(ParkerPoints, [](const auto& point) { return !point->ColliderBody; })) IsParked = false;
    const Object* car = PlayerCar();
    const auto level = LevelController::Instance();
    const bool hasBegun = !level || level->currentGameState != AllGameStates::WAITING; // else a card lies over the road
    if (car && !IsParked && hasBegun && ParkerPoints.front()->IsRunning()) Help(*car);
    if (IsParked || !std::ranges::all_of(ParkerPoints, &ParkerPoint::IsTrigger, &Ref<ParkerPoint>::operator*)) return;
    const bool isClose = car && glm::distance(car->Position(), Owner().Position()) < ParkingDistanceThreshold;
    if (!isClose && KRVGameConstants::CurrentCar != TooLongForABay) return;
    if (level && !level->IsUndecided()) return; // a wreck stops here too: first the player says whether he drives on
    IsParked = true;
    if (auto* spot = Owner().Get<ICarParked>()) spot->CarParked();
}
