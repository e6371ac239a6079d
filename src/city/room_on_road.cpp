#include "city/room_on_road.h"

#include "city/city.h"
#include "city/road_graph.h"
#include "engine/core/field_types.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/render/mesh_renderer.h"

using namespace engine;

SCENE_FIELDS(RoomOnRoad, radius, trees, approach, sign)

namespace
{
void Fell(Vector3 place, float radius)
{
    for (Collider* trunk : physics::OverlapSphere(place, radius, LayerMask::Of({"Trees"}))) trunk->Owner().Destroy();
}
}

void RoomOnRoad::OnCreate()
{
    city::City::MakeRoom(Owner().Position(), radius);
    if (trees > 0) Fell(Owner().Position(), trees);
    if (approach > 0) ClearApproach();
    if (!sign.empty()) TakeSign();
}

void RoomOnRoad::ClearApproach() const
{
    constexpr float Crown = 3.2f, Beyond = 8; // metres
    const city::RoadGraph* roads = city::RoadGraph::Current();
    const Vector3 place = Owner().Position();
    const city::LanePlace here = roads ? roads->NearestLane(place, Owner().Right()) : city::LanePlace();
    if (!here) return;
    const Vector3 beside = glm::inverse(LookRotation(roads->WayOf(here))) * (place - roads->PositionOf(here));
    for (float along = -approach; along <= Beyond; along += Crown / 2)
    {
        const city::LanePlace there = roads->Ahead(here, along);
        Fell(roads->PositionOf(there) + LookRotation(roads->WayOf(there)) * beside, Crown);
    }
}

void RoomOnRoad::TakeSign() const
{
    constexpr float Near = 10; // metres
    for (Collider* post : physics::OverlapSphere(Owner().Position(), Near))
    {
        Object& object = post->Owner();
        const auto* plate = object.Get<MeshRenderer>();
        const std::string picture = plate ? plate->part : std::string();
        if (picture == sign && glm::dot(object.Forward(), Owner().Forward()) < 0) object.Destroy();
    }
}
