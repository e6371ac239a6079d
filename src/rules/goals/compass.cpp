#include "rules/goals/compass.h"

#include "city/curve.h"
#include "engine/core/field_types.h"
#include "engine/render/camera.h"
#include "guidance/dynamic_arrow_manager.h"
#include "guidance/people_ahead.h"
#include "rules/goals/main_parker.h"
#include "vehicle/cameras/car_bounds.h"
#include "vehicle/drive/led_way.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/looks/cars.h"

SCENE_FIELDS(Compass, arrowY)
SCENE_FIELDS(CompassMount)

// The way in was missed, and the arrows on the road lead around the block. Next to the spot one only has to back up.
static bool LeadsRound(float away)
{
    constexpr float Next = 12, Block = 60; // metres
    return away > Next && !ledWay.empty() && city::Curve(ledWay).Length() > Block;
}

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
    // The arrows on the road lead there by streets. One that points across the houses would contradict them: it is for bays that
    // are near, until the car is in, and for a flag that was passed.
    constexpr float Near = 25, Inside = 2.5f; // metres
    const auto road = DynamicArrowManager::instance;
    const Vector3 way = target.Position() - Owner().Position();
    const bool isAhead = glm::dot(way, level->myCar->Owner().Forward()) > 0;
    const bool isThere =
        glm::distance(city::Flat(target.Position()), city::Flat(level->myCar->Owner().Position())) < Inside;
    const bool isNear = glm::length(way) < Near && !(isAhead && goal && goal->_checkpoint);
    const bool isNeeded = !isThere && ((isNear && !LeadsRound(glm::length(way))) || !road || !road->IsGuiding());
    const float left = isNear && isAhead ? glm::length(way) : std::numeric_limits<float>::infinity();
    const bool waits = people_ahead::AreBefore(level->myCar->Owner(), left);
    for (Object* mark : Owner().Children()) mark->SetActive(isNeeded && waits == (mark->name == "Stop"));
    const Vector3 there = waits ? Owner().Position() + level->myCar->Owner().Forward() : target.Position();
    Owner().LookAt({there.x, Owner().Position().y, there.z});
    Owner().SetLocalAngles({0, Owner().LocalAngles().y, 0}); // it leans with the car
}

void CompassMount::OnStart() { car = BodyBounds(Owner().GetInParents<Cars>()); }

void CompassMount::OnLateFrame()
{
    constexpr float Gap = 0.3f;    // metres above the car
    constexpr float Nearer = 0.8f; // metres towards the camera: a wall that the car touches must not cover it
    constexpr float Readable = 55; // degrees at which the camera looks at the arrow, or more
    const Camera* camera = Camera::Main();
    if (!camera) return;
    const Object& body = *Owner().Parent();
    const Object& eye = camera->Owner();
    const Vector3 top = body.Position() + body.Rotation() * car.center + Up * (car.extents.y + Gap);
    const Vector3 gap = top - eye.Position(), away = Normalized(eye.Forward() * Vector3(1, 0, 1));
    Vector3 place = top; // where it is seen from a seat: above the roof it is out of the picture
    float lean = 0;
    if (gap.y < 0 || std::hypot(gap.x, gap.z) > car.extents.z)
    {
        const Vector3 side = glm::abs(glm::conjugate(body.Rotation()) * away);
        const float reach = side.x * car.extents.x + side.z * car.extents.z;
        lean = std::max(Readable - glm::degrees(std::atan2(-gap.y, glm::dot(gap, away) + reach)), 0.0f);
        place += away * reach;
        place += Normalized(eye.Position() - place) * Nearer;
    }
    const Quaternion turn = AngleAxis(lean, glm::cross(Up, -away));
    Owner().SetPlace(place - turn * Owner().Children().front()->LocalPosition(), turn);
}
