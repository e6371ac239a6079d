#include "rules/goals/compass.h"

#include "engine/core/field_types.h"
#include "engine/render/camera.h"
#include "rules/goals/main_parker.h"
#include "vehicle/cameras/car_bounds.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/looks/cars.h"

SCENE_FIELDS(Compass, arrowY)
SCENE_FIELDS(CompassMount)

void Compass::OnStart()
{
    Owner().SetLocalPosition({0, arrowY, 1.885f});
    Owner().SetLocalScale(Vector3(1.5f));
}

void Compass::OnLateFrame()
{
    const auto level = LevelController::Instance();
    if (!level || !level->currentParkingspot) return;
    const auto* goal = level->currentParkingspot->Get<MainParker>();
    const Object& target = goal && goal->myCheckPoint ? *goal->myCheckPoint : *level->currentParkingspot;
    Owner().LookAt({target.Position().x, Owner().Position().y, target.Position().z});
    Owner().SetLocalAngles({0, Owner().LocalAngles().y, 0}); // it leans with the car
}

void CompassMount::OnStart()
{
    car = BodyBounds(Owner().GetInParents<Cars>());
    compass = Owner().GetInChildren<Compass>(true);
}

void CompassMount::OnLateFrame()
{
    constexpr float Gap = 0.3f;    // metres above the car
    constexpr float Readable = 55; // degrees at which the camera looks at the arrow, or more
    const Camera* camera = Camera::Main();
    if (!camera || !compass) return;
    const Object& body = *Owner().Parent();
    const Vector3 middle = body.Position() + body.Rotation() * car.center;
    Vector3 away = middle - camera->Owner().Position();
    const float higher = -away.y - car.extents.y - Gap;
    away.y = 0;
    const float distance = glm::length(away);
    if (distance < car.extents.z) return; // seen from a seat, it stays above the roof
    away /= distance;
    const Vector3 side = glm::abs(glm::conjugate(body.Rotation()) * away);
    const float reach = side.x * car.extents.x + side.z * car.extents.z;
    const float lean = Readable - glm::degrees(std::atan2(higher, distance + reach));
    const Quaternion turn = AngleAxis(std::max(lean, 0.0f), glm::cross(Up, -away));
    const Vector3 place = middle + away * reach + Up * (car.extents.y + Gap);
    Owner().SetPlace(place - turn * compass->Owner().LocalPosition(), turn);
}
