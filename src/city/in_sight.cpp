#include "city/in_sight.h"

#include "city/road_graph.h"
#include "engine/core/field_types.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"

using namespace engine;

SCENE_FIELDS(InSight)

void InSight::OnCreate()
{
    constexpr float Sight = 32, Crown = 3.2f; // metres
    const city::RoadGraph* roads = city::RoadGraph::Current();
    if (!roads) return;
    const Vector3 sign = Owner().Position();
    const city::LanePlace here = roads->NearestLane(sign, -Owner().Forward());
    if (!here) return;
    const Vector3 driver = roads->PositionOf(roads->Ahead(here, -Sight));
    for (float along = 0; along < 1; along += Crown / 2 / Sight)
        for (Collider* trunk : physics::OverlapSphere(Lerp(sign, driver, along), Crown, LayerMask::Of({"Trees"})))
            trunk->Owner().Destroy();
}
