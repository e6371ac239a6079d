#include "city/on_road.h"

#include "city/road_graph.h"
#include "engine/core/field_types.h"

using namespace engine;

SCENE_FIELDS(OnRoad, isBay)

void OnRoad::OnCreate()
{
    constexpr float Reach = 4; // metres
    const city::RoadGraph* roads = city::RoadGraph::Current();
    if (!roads) return;
    const Vector3 place = Owner().Position();
    if (!isBay)
    {
        if (const city::LanePlace lane = roads->NearestLane(place, Owner().Forward(), Reach))
            Owner().SetPlace(roads->PositionOf(lane), LookRotation(roads->WayOf(lane)));
        return;
    }
    const auto apart = [&](const city::Bay& bay) { return glm::distance(bay.position, place); };
    const auto bay = std::ranges::min_element(roads->bays, {}, apart);
    if (bay != roads->bays.end() && apart(*bay) < Reach)
        Owner().SetPlace(bay->position, LookRotation(bay->way) * AngleAxis(-90, Up));
}
