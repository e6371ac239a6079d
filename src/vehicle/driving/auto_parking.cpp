#include "vehicle/driving/auto_parking.h"

#include "core/state/settings.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "vehicle/drive/level_controller.h"

SCENE_FIELDS(AutoParking, distanceFromParkingSpot, VehicleMovinDamping, AutoParkingSpeed, OnAutoParkingStart)

namespace
{
constexpr int ChecksToStart = 2; // zones of the place that the car is in

VehicleControl* PlayersCar()
{
    const auto level = LevelController::Instance();
    return level ? level->myCar.Get() : nullptr;
}
}

void AutoParking::OnEnable()
{
    mp = Get<ParkingGoal>();
    if (mp) mp->VehicleParked.Add(this, &AutoParking::EndParking);
}

void AutoParking::OnDisable()
{
    Release();
    if (mp) mp->VehicleParked.Remove(this, &AutoParking::EndParking);
}

void AutoParking::Release()
{
    if (!std::exchange(isAllChecked, false)) return;
    if (VehicleControl* car = PlayersCar()) car->StartVehicle();
}

void AutoParking::EndParking()
{
    isParked = true;
    Release();
}

void AutoParking::OnFixedStep()
{
    VehicleControl* car = PlayersCar();
    if (!KRVGameConstants::AutoParkingOn || !mp || !car || mp->ComesLater()) return Release();
    if (mp->checks == 0) isParked = false;
    const float heading = glm::dot(Owner().Right(), car->Owner().Forward());
    const Vector3 velocity = car->myRigidbody->Velocity();
    const bool isSlow = glm::length(velocity) < AutoParkingSpeed;
    const bool isInside = mp->checks >= ChecksToStart && heading > 0 && mp->IsStraight(car->Owner());
    // It only rolls the car on. One that would end up beside the place is left to its driver.
    const bool leadsIn = mp->IsInLine(car->Owner().Position()) && mp->IsInLine(TargetparkingPos());
    if (!isAllChecked && !isParked && isInside && isSlow && leadsIn)
    {
        car->StopVehicle();
        isAllChecked = true;
        OnAutoParkingStart();
    }
    if (!isAllChecked) return;
    RollOn(*car, velocity);
    if (heading < 0 || mp->checks == 0) Release();
}

// As an even foot on the brake would bring it there. One that is too slow for that is pulled gently.
void AutoParking::RollOn(VehicleControl& car, Vector3 velocity) const
{
    constexpr float Gentle = 2; // metres per second squared
    const Vector3 place = car.Owner().Position(), target = TargetparkingPos();
    const float way = glm::distance(place, target);
    if (way == 0) return;
    const float speed = std::max(glm::dot(velocity, target - place) / way, 0.0f);
    const float braked = speed - speed * speed / (2 * way) * time::Delta();
    const float pulled = std::min(way * VehicleMovinDamping, speed + Gentle * time::Delta());
    const float pull = way > distanceFromParkingSpot ? pulled : 0;
    car.MoveVehicleToPosition(MoveToward(place, target, std::max(braked, pull) * time::Delta()));
}

Vector3 AutoParking::TargetparkingPos() const
{
    const Object& car = PlayersCar()->Owner();
    const Vector3 spot = Owner().Position(), place = car.Position(), wayIn = Owner().Right();
    const float heading = glm::dot(wayIn, car.Forward());
    if (heading == 0) return {spot.x, place.y, spot.z};
    return place + car.Forward() * (glm::dot(spot - place, wayIn) / heading);
}
