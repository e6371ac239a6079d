#include "city/along_road.h"

#include "city/road_graph.h"
#include "engine/core/field_types.h"
#include "engine/core/object.h"
#include "engine/core/time.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"

using namespace engine;

SCENE_FIELDS(AlongRoad, at, isBackwards)

void AlongRoad::OnLateFrame()
{
    constexpr float Still = 0.001f, Turns = 8; // metres in a frame; shares of the way in a second
    if (!Owner().Parent()) return;
    const Vector3 place = Place(), moved = place - std::exchange(last, place);
    Quaternion rotation = Owner().Rotation();
    if (std::exchange(hasCome, true) && glm::length(moved) > Still)
        rotation = glm::slerp(rotation, LookRotation(isBackwards ? -moved : moved), Clamp01(time::Delta() * Turns));
    Owner().SetPlace(place, rotation);
}

Vector3 AlongRoad::Place() const
{
    constexpr float Reach = 5, Above = 3, Below = 6; // metres
    const Object& from = *Owner().Parent();
    Vector3 place = from.ToWorld({at.x, 0, at.z});
    if (const city::RoadGraph* roads = city::RoadGraph::Current())
        if (const city::LanePlace lane = roads->NearestLane(from.Position(), from.Forward(), Reach))
        {
            const city::LanePlace there = roads->Ahead(lane, at.z);
            place = roads->PositionOf(there) + LookRotation(roads->WayOf(there)) * Vector3(at.x, 0, 0);
        }
    float ground = place.y - Below;
    for (const physics::Hit& hit : physics::RaycastAll({place + Up * Above, -Up}, Above + Below))
        if (hit.collider->Owner().HasTag("street") || hit.collider->Owner().HasTag("grass"))
            ground = std::max(ground, hit.point.y);
    if (ground > place.y - Below) place.y = ground;
    return place + Up * at.y;
}
