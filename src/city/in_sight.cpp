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
    StepBeforePosts(*roads, here);
}

// Of a lamp, say: a little nearer to the driver.
void InSight::StepBeforePosts(const city::RoadGraph& roads, const city::LanePlace& here)
{
    constexpr float Before = 25, Eye = 1.6f, Face = 2.4f, Half = 0.3f, Near = 8, Gap = 1; // metres
    const Vector3 sign = Owner().Position(), eye = roads.PositionOf(roads.Ahead(here, -Before)) + Up * Eye;
    float nearest = 0;
    for (const float aside : {-Half, 0.0f, Half})
    {
        const Vector3 sight = sign + Up * Face + Owner().Right() * aside - eye;
        for (const physics::Hit& hit : physics::RaycastAll({eye, Normalized(sight)}, glm::length(sight)))
            if (const float away = glm::distance(city::Flat(hit.point), city::Flat(sign));
                away < Near && !hit.collider->Owner().Get<InSight>()) // two may share a place
                nearest = std::max(nearest, away + Gap);
    }
    if (nearest == 0) return;
    const city::LanePlace there = roads.Ahead(here, -nearest);
    const Quaternion back = glm::inverse(LookRotation(roads.WayOf(here))), way = LookRotation(roads.WayOf(there));
    Owner().SetPlace(roads.PositionOf(there) + way * (back * (sign - roads.PositionOf(here))),
                     way * (back * Owner().Rotation()));
}
