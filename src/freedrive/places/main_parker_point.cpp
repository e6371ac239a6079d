#include "freedrive/places/main_parker_point.h"

#include "core/state/cars.h"
#include "core/state/settings.h"
#include "engine/core/time.h"
#include "engine/physics/physics.h"
#include "rules/player_car.h"
#include "rules/zones/judge.h"
#include "traffic/driving/city_drivers.h"

SCENE_FIELDS(ParkerPoint, AutoParkingSpeed, TriggerAutoPark)
SCENE_FIELDS(MainParkerPoint, ParkerPoints, AutoParking, AutoParkingSpeed, AutoParkingDamping)
SCENE_NEEDS(MainParkerPoint, ParkerPoints)
SCENE_OPERATIONS(MainParkerPoint, OnAutoParkTrigger, ReSet)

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

void MainParkerPoint::OnStart()
{
    for (const auto& point : ParkerPoints)
    {
        point->AutoParkingSpeed = AutoParkingSpeed;
        point->TriggerAutoPark.Add(this, &MainParkerPoint::OnAutoParkTrigger);
    }
}

// Metres until the car is level with the spot, or stands before what is in its way.
static float WayOnto(const Object& spot, const VehicleControl& car, Vector3 ahead)
{
    constexpr float Height = 1.4f, Radius = 0.6f; // metres: it looks past kerbs and slopes
    constexpr float Gap = 0.5f;                   // the same, to what stands there
    const Vector3 place = car.Owner().Position();
    const float nose = CityDrivers::FormOfPlayers(car.Owner()).length / 2 + Gap;
    const float way = std::max(glm::dot(spot.Position() - place, ahead), 0.0f);
    for (const physics::Hit& hit : physics::SphereCastAll({place + Up * Height, ahead}, Radius, way + nose))
        if (hit.collider->Body() != car.myRigidbody.Get()) return Clamp(hit.distance - nose, 0.0f, way);
    return way;
}

// Softly, and not short of it. A driver who steers or has a foot on a pedal is left alone.
void MainParkerPoint::RollOnto(const VehicleControl& car) const
{
    constexpr float Touched = 0.1f;      // of the steering: a device that is tilted for it is never quite level
    constexpr float Still = 0.1f;        // metres per second
    constexpr float Soft = 5, Firm = 17; // metres per second squared; the latter as a foot on the brake
    constexpr float RollingCosts = 1.3f; // the same
    constexpr float Gravity = 9.8f;
    RigidBody& body = *car.myRigidbody;
    const Vector3 velocity = body.Velocity();
    const float speed = glm::length(velocity);
    const bool isDriven = car.accelFwd > 0 || car.accelBack < 0 || std::abs(car.steerAmount) > Touched;
    if (isDriven || speed < Still) return;
    const float way = WayOnto(Owner(), car, Normalized({velocity.x, 0, velocity.z}));
    const float braking = Clamp(speed * speed / (2 * way), Soft, Firm);
    const float pull = RollingCosts + Gravity * std::max(velocity.y / speed, 0.0f); // uphill too
    const float change = Clamp((way * AutoParkingDamping - speed) / time::FixedStep(), -braking, pull);
    body.AddForceAt(velocity * (change / speed * body.mass), car.Owner().Position()); // where tyres brake
}

// Whoever halts on the road beside it, and not for others, would wait in vain.
void MainParkerPoint::Help(const Object& car)
{
    constexpr float Near = 9, Patience = 2; // metres, seconds
    const auto* drivers = CityDrivers::Get().Drivers();
    const traffic::Guest* player = drivers ? drivers->Player() : nullptr;
    hasDriven |= player && player->speed > 1;
    const bool isBeside = player && hasDriven && glm::distance(car.Position(), Owner().Position()) < Near;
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
    if (std::ranges::none_of(ParkerPoints, [](const auto& point) { return point->ColliderBody; }))
        IsAutoParkTrigger = false;
    const bool isHelped = IsAutoParkTrigger && AutoParking && KRVGameConstants::AutoParkingOn;
    if (car && isHelped && !IsParked) RollOnto(*level->myCar);
    if (IsParked || !std::ranges::all_of(ParkerPoints, &ParkerPoint::IsTrigger, &Ref<ParkerPoint>::operator*)) return;
    const bool isClose = car && glm::distance(car->Position(), Owner().Position()) < ParkingDistanceThreshold;
    if (!isClose && KRVGameConstants::CurrentCar != TooLongForABay) return;
    if (level && !level->IsUndecided()) return; // a wreck stops here too: first the player says whether he drives on
    IsParked = true;
    if (auto* spot = Owner().Get<ICarParked>()) spot->CarParked();
}
