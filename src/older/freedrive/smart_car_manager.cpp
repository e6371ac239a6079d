#include "older/freedrive/smart_car_manager.h"

#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "rules/player_car.h"

SCENE_FIELDS(FreeDriveSmartCarManager, SmarCarList, Timer)
SCENE_OPERATIONS(FreeDriveSmartCarManager, InitallCars, ReSetAllCars)

void FreeDriveSmartCarManager::OnFrame()
{
    constexpr float Pause = 1, Near = 150; // seconds, metres
    const Object* player = PlayerCar();
    if (!player || (Timer -= time::Delta()) >= 0) return;
    Timer = Pause;
    for (const auto& car : SmarCarList)
    {
        if (!car) continue;
        const bool liesOnRoof = car->Owner().Rotation().x >= 1; // and may still slide
        car->SetEnabled(liesOnRoof || glm::distance(player->Position(), car->Owner().Position()) < Near);
    }
}

void FreeDriveSmartCarManager::InitallCars()
{
    for (const auto& car : SmarCarList)
        if (car) car->SetEnabled(true);
}

void FreeDriveSmartCarManager::ReSetAllCars()
{
    for (const auto& car : SmarCarList)
        if (car) car->ResetCar();
}
