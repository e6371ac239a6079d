#include "rules/zones/car_limits.h"

#include "engine/core/field_types.h"
#include "engine/core/math.h"
#include "rules/player_car.h"
#include "vehicle/driving/vehicle_control.h"

SCENE_FIELDS(PlayerCarSpeedLimiter, LimitSpeed)
SCENE_FIELDS(SkidSign, skidSpeedLimit)
SCENE_FIELDS(SteepHill)

void PlayerCarSpeedLimiter::OnTriggerEnter(Collider& other)
{
    if (!IsPlayerCar(other)) return;
    std::erase_if(entered, [](const auto& zone) { return !zone; });
    float& topSpeed = CarOf(other)->carSetting.LimitForwardSpeed;
    OgSpeed = entered.empty() ? topSpeed : entered.front()->OgSpeed;
    topSpeed = LimitSpeed;
    entered.push_back(*this);
    isInside = true;
}

void PlayerCarSpeedLimiter::OnTriggerExit(Collider& other)
{
    if (IsPlayerCar(other)) Leave(*CarOf(other));
}

// A second try replaces the street on which the car has just been: no exit tells of it.
void PlayerCarSpeedLimiter::OnDestroy()
{
    if (isInside && PlayerCar()) Leave(*LevelController::Instance()->myCar);
}

void PlayerCarSpeedLimiter::Leave(VehicleControl& car)
{
    isInside = false;
    std::erase_if(entered, [](const auto& zone) { return !zone || !zone->isInside; });
    car.carSetting.LimitForwardSpeed = entered.empty() ? OgSpeed : entered.back()->LimitSpeed;
}

// Once; the hooks below are called all the same.
void SkidSign::OnFrame()
{
    const auto level = LevelController::Instance();
    if (!level || !level->myCar) return;
    ogStiffness = level->myCar->carSetting.stiffness;
    isOGStiffnessSet = true;
    SetEnabled(false);
}

void SkidSign::OnTriggerStay(Collider& other)
{
    constexpr float Recovery = 0.01f; // of what is missing, in each step
    constexpr float SteeringCosts = 2.5f;
    if (!IsPlayerCar(other) || !isOGStiffnessSet) return;
    VehicleControl& car = *CarOf(other);
    float& grip = car.carSetting.stiffness;
    grip = car.speed < static_cast<float>(skidSpeedLimit) ? Lerp(grip, ogStiffness, Recovery)
                                                          : ogStiffness / (std::abs(car.steer) * SteeringCosts + 1);
}

void SkidSign::OnTriggerExit(Collider& other)
{
    if (IsPlayerCar(other) && isOGStiffnessSet) CarOf(other)->carSetting.stiffness = ogStiffness;
}

// A second try replaces the ice on which the car has just been: no exit tells of it.
void SkidSign::OnDestroy()
{
    if (isOGStiffnessSet && PlayerCar()) LevelController::Instance()->myCar->carSetting.stiffness = ogStiffness;
}

void SteepHill::OnTriggerEnter(Collider& other)
{
    constexpr float Share = 0.25f; // of what else holds the car on any hill
    if (!IsPlayerCar(other) || ++inside != 1) return;
    elsewhere = std::exchange(CarOf(other)->carSetting.rollingBrake, CarOf(other)->carSetting.rollingBrake * Share);
}

void SteepHill::OnTriggerExit(Collider& other)
{
    if (IsPlayerCar(other) && --inside == 0) CarOf(other)->carSetting.rollingBrake = elsewhere;
}
