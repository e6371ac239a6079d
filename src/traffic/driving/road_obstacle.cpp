#include "traffic/driving/road_obstacle.h"

#include "engine/core/field_types.h"
#include "traffic/driving/city_drivers.h"

SCENE_FIELDS(RoadObstacle, canBePassed)

void RoadObstacle::OnEnable()
{
    last = Owner().Position();
    CityDrivers::Get().obstacles.push_back(this);
}

void RoadObstacle::OnDisable() { std::erase(CityDrivers::Get().obstacles, this); }

traffic::Guest RoadObstacle::AsGuest()
{
    const engine::Vector3 moved = Owner().Position() - std::exchange(last, Owner().Position());
    const float speed = glm::length(moved) / traffic::Drivers::Tick;
    return {.position = last,
            .way = Owner().Forward(),
            .form = CityDrivers::FormOf(Owner()),
            .speed = speed,
            .isThing = true,
            .canBePassed = canBePassed};
}
