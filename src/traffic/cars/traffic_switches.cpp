#include "traffic/cars/traffic_switches.h"

#include "core/state/progress.h"
#include "engine/core/field_types.h"
#include "engine/render/camera.h"
#include "framework/game/game_manager.h"

SCENE_FIELDS(TrafficCarActivator, trafficCarObject)
SCENE_NEEDS(TrafficCarActivator, trafficCarObject)
SCENE_FIELDS(AssignTrafficToCamera)
SCENE_FIELDS(ParkedCarsContainer, allCars)

void TrafficCarActivator::OnCreate()
{
    if (drive::IsFree()) trafficCarObject->SetActive(true);
}

void AssignTrafficToCamera::OnCreate()
{
    constexpr int QuietLessons = 3;
    const auto game = framework::GameManager::Instance();
    const auto* level = game && game->Levels ? game->Levels->Selected() : nullptr;
    const bool isFreeDrive = drive::IsFree();
    if (isFreeDrive || (level && level->Number <= QuietLessons)) Owner().SetActive(false);
}

void AssignTrafficToCamera::OnStart()
{
    Camera* camera = Camera::Main();
    if (!camera) return;
    Owner().SetParent(&camera->Owner());
    Owner().SetLocalPosition({});
}
