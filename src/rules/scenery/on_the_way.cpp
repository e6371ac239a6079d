#include "rules/scenery/on_the_way.h"

#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/ui/group.h"
#include "guidance/people_ahead.h"
#include "rules/player_car.h"
#include "traffic/cars/traffic.h"
#include "traffic/driving/road_obstacle.h"

SCENE_FIELDS(ShownNear, objects, distance)
SCENE_NEEDS(ShownNear, objects)
SCENE_FIELDS(ShownFromBehind, objects)
SCENE_NEEDS(ShownFromBehind, objects)
SCENE_FIELDS(ClearOfOthers, radius)
SCENE_FIELDS(OwnSign, sign, asks)

void ShownNear::OnFrame()
{
    const Object* car = PlayerCar();
    const bool isNear = car && glm::distance(car->Position(), Owner().Position()) < distance;
    for (const auto& object : objects)
    {
        if (!object || object->IsSwitchedOn() == isNear) continue;
        object->SetActive(isNear);
        if (isNear) MakeRoom(*object);
    }
}

void ShownFromBehind::OnFrame()
{
    constexpr float Towards = -0.5f; // who comes from a side street sees them before the corner
    const Object* car = PlayerCar();
    const bool isSeen = car && glm::dot(car->Forward(), Owner().Forward()) > Towards;
    for (const auto& object : objects)
        if (object) object->SetActive(isSeen);
}

void ClearOfOthers::OnFrame()
{
    constexpr float Pause = 0.15f, Left = 0.15f, Speed = 5; // seconds; of its opacity; a second
    const Camera* camera = Camera::Main();
    if (!camera) return;
    untilLook -= time::Delta();
    if (untilLook <= 0)
    {
        untilLook = Pause;
        hides = Hides(camera->Owner().Position());
    }
    float& opacity = Get<engine::Group>()->opacity;
    opacity = Clamp(opacity + (hides ? -Speed : Speed) * time::Delta(), Left, 1.0f);
}

bool ClearOfOthers::Hides(Vector3 eye) const
{
    constexpr float Far = 80, Waist = 0.9f, Body = 0.6f, Behind = 30, Car = 5; // metres
    const Vector3 gap = Owner().Position() - eye, way = Normalized(gap);
    const float away = glm::length(gap);
    if (away > Far) return false;
    const auto isBehind = [&](Vector3 person) {
        const Vector3 there = person + Up * Waist - eye;
        const float along = glm::dot(there, way);
        return along > away - Body && along < away + Behind &&
               glm::length(there - way * along) < radius * along / away + Body;
    };
    if (std::ranges::any_of(people_ahead::places, isBehind)) return true;
    const auto hit = physics::Raycast({Owner().Position() - way * Car, way}, Car * 2);
    return hit && hit->collider && hit->collider->Owner().HasTag("ai");
}

// A car that drives there just now would stand among the cones for good.
void ShownNear::MakeRoom(const Object& object)
{
    constexpr float Beside = 14; // metres
    std::vector<Vector3> places;
    for (const RoadObstacle* thing : object.GetAllInChildren<RoadObstacle>())
        places.push_back(thing->Owner().Position());
    if (!places.empty()) Traffic::MakeRoom(places, Beside);
}
