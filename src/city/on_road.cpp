#include "city/on_road.h"

#include "city/road_graph.h"
#include "engine/core/field_types.h"

using namespace engine;

SCENE_FIELDS(OnRoad, isBay, isRightmost, isAtLine, along, across, atKerb, toMiddle)

namespace
{
constexpr float Reach = 5; // metres: also from the opposite lane
}

void OnRoad::OnCreate()
{
    constexpr float Highest = 60; // metres
    const city::RoadGraph* roads = city::RoadGraph::Current();
    if (!roads) return;
    if (isBay) return StandInBay(*roads);
    const Vector3 place = Owner().Position();
    city::LanePlace lane;
    for (float apart = 0; !lane && apart<Highest; apart = apart> 0 ? -apart : Reach - apart)
        lane = roads->NearestLane(place + Up * apart, Owner().Forward(), Reach);
    if (!lane) return;
    while (isRightmost && roads->lanes[lane.lane].right != city::None)
    {
        const int right = roads->lanes[lane.lane].right;
        lane = {right, roads->lanes[right].line.NearestTo(roads->PositionOf(lane)).distance};
    }
    constexpr float Near = 20; // metres
    if (const float line = roads->lanes[lane.lane].stopLine; isAtLine && std::abs(line - lane.distance) < Near)
        lane.distance = line;
    Owner().SetPlace(roads->PositionOf(lane), LookRotation(roads->WayOf(lane)));
    PutAlong(*roads, lane);
    Widen(*roads, lane.lane);
}

void OnRoad::StandInBay(const city::RoadGraph& roads)
{
    const auto apart = [&](const city::Bay& bay) { return glm::distance(bay.position, Owner().Position()); };
    const auto bay = std::ranges::min_element(roads.bays, {}, apart);
    if (bay != roads.bays.end() && apart(*bay) < Reach)
        Owner().SetPlace(bay->position, LookRotation(bay->way) * AngleAxis(-90, Up));
}

void OnRoad::TakeNextBay()
{
    const city::RoadGraph* roads = city::RoadGraph::Current();
    if (!roads || !isBay) return;
    constexpr float Exact = 1; // metres
    const Vector3 here = Owner().Position(), way = Owner().Right();
    for (const float ahead : {city::Bay::Length, -city::Bay::Length}) // room behind it makes the way in easier
        for (const city::Bay& bay : roads->bays)
            if (!bay.isKeptFree && glm::distance(bay.position, here + way * ahead) < Exact)
                return Owner().SetPosition((here + bay.position) / 2.0f);
}

void OnRoad::PutAlong(const city::RoadGraph& roads, const city::LanePlace& place)
{
    for (const auto& child : along)
    {
        const Vector3 at = child->LocalPosition();
        const city::LanePlace there = roads.Ahead(place, at.z);
        const Quaternion way = LookRotation(roads.WayOf(there));
        child->SetPlace(roads.PositionOf(there) + way * Vector3(at.x, at.y, 0), way * child->LocalRotation());
    }
}

void OnRoad::Widen(const city::RoadGraph& roads, int lane)
{
    constexpr float Street = 24, Avenue = 44; // metres, with both pavements
    if (roads.lanes[lane].left == city::None && roads.lanes[lane].right == city::None) return;
    float left = 0, right = 0; // metres of lanes that lead the same way, beside its own
    for (int i = lane; roads.lanes[i].left != city::None; i = roads.lanes[i].left) left += roads.lanes[i].width;
    for (int i = lane; roads.lanes[i].right != city::None; i = roads.lanes[i].right) right += roads.lanes[i].width;
    for (const auto& zone : across)
    {
        zone->SetLocalPosition(zone->LocalPosition() - zone->LocalRotation() * engine::Right * left);
        zone->SetLocalScale(zone->LocalScale() * Vector3(Avenue / Street, 1, 1));
    }
    for (const auto& thing : atKerb) PutAtKerb(*thing, left, right);
    for (const auto& thing : toMiddle)
    {
        constexpr float Usual = 5.6f; // metres
        PutAtKerb(*thing, left, right);
        thing->SetLocalScale(thing->LocalScale() * Vector3(1 + (left + right) / Usual, 1, 1));
    }
}

// As many lanes lead the other way.
void OnRoad::PutAtKerb(Object& thing, float left, float right)
{
    const Vector3 at = thing.LocalPosition();
    thing.SetLocalPosition(at + engine::Right * (at.x > 0 ? right : -2 * left - right));
}
