#include "city/room_on_road.h"

#include "city/city.h"
#include "engine/core/field_types.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"

SCENE_FIELDS(RoomOnRoad, radius, trees)

void RoomOnRoad::OnCreate()
{
    using namespace engine;
    city::City::MakeRoom(Owner().Position(), radius);
    if (trees == 0) return;
    for (Collider* trunk : physics::OverlapSphere(Owner().Position(), trees, LayerMask::Of({"Trees"})))
        trunk->Owner().Destroy();
}
