#include "vehicle/cameras/clear_sight.h"

#include "engine/physics/physics.h"
#include "vehicle/cameras/my_car_camera.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/looks/cars.h"

SCENE_FIELDS(ClearSight, DistanceToPlayer, sightArea, _layermask, largest, XrayActivateDelay, settings)
SCENE_OPERATIONS(ClearSight, XrayOn)

void ClearSight::OnFrame()
{
    const auto level = LevelController::Instance();
    const auto views = MyCarCamera::Instance();
    const auto car = Cars::Instance();
    if (!level || !level->myCar || !views || !car) return;
    if (!car->isClearSightRequired) SetEnabled(false);

    const CarViews view = views->CurrentCarView();
    if (view == CarViews::INTERIOR || view == CarViews::BONET)
        isXRayOn = isNormalCamMode = false;
    else if (!std::exchange(isNormalCamMode, true))
        CallLater("XrayOn", XrayActivateDelay);
    if (!isXRayOn) return;

    const auto fade = [&](const Collider& collider) {
        auto* renderer = collider.Owner().GetInParents<MeshRenderer>();
        if (renderer && glm::length(renderer->WorldBounds().extents) < largest) requestFade(*renderer, settings);
    };
    const Ray sight{Owner().Position(), Owner().Forward()};
    for (const Collider* collider : physics::OverlapSphere(sight.origin, sightArea, _layermask)) fade(*collider);
    for (const physics::Hit& hit :
         physics::SphereCastAll(sight, sightArea, DistanceToPlayer, _layermask, physics::Triggers::Hit))
        fade(*hit.collider);
}
