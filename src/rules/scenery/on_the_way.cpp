#include "rules/scenery/on_the_way.h"

#include "engine/core/field_types.h"
#include "rules/player_car.h"
#include "traffic/cars/traffic.h"
#include "traffic/driving/road_obstacle.h"

SCENE_FIELDS(ShownNear, objects, distance)
SCENE_NEEDS(ShownNear, objects)
SCENE_FIELDS(ShownFromBehind, objects)
SCENE_NEEDS(ShownFromBehind, objects)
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

// A car that drives there just now would stand among the cones for good.
void ShownNear::MakeRoom(const Object& object)
{
    constexpr float Beside = 14; // metres
    std::vector<Vector3> places;
    for (const RoadObstacle* thing : object.GetAllInChildren<RoadObstacle>())
        places.push_back(thing->Owner().Position());
    if (!places.empty()) Traffic::MakeRoom(places, Beside);
}
