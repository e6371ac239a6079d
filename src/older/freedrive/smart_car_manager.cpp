#include "older/freedrive/smart_car_manager.h"

#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/physics/rigid_body.h"
#include "rules/player_car.h"

SCENE_FIELDS(FreeDriveSmartCarManager, SmarCarList, Timer)
SCENE_OPERATIONS(FreeDriveSmartCarManager, InitallCars, ReSetAllCars)

static void Wake(SmartAICar& car, bool on)
{
    if (auto* body = car.Get<RigidBody>()) body->SetKinematic(!on);
    car.SetEnabled(on);
}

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
        Wake(*car, liesOnRoof || glm::distance(player->Position(), car->Owner().Position()) < Near);
    }
}

void FreeDriveSmartCarManager::InitallCars()
{
    for (const auto& car : SmarCarList)
        if (car) Wake(*car, true);
}

void FreeDriveSmartCarManager::ReSetAllCars()
{
    for (const auto& car : SmarCarList)
        if (car) car->ResetCar();
}
