#include "city/front_door.h"

#include "engine/core/field_types.h"
#include "engine/physics/collider.h"

namespace city
{

engine::Vector3 FrontDoor::Threshold() const
{
    const auto* walls = Get<engine::BoxCollider>();
    const engine::Vector3 middle = walls->center, size = walls->size;
    return Owner().ToWorld({x, 0, middle.z + size.z / 2});
}

}

SCENE_FIELDS(city::FrontDoor, x)
