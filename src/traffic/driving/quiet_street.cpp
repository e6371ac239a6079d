#include "traffic/driving/quiet_street.h"

#include "city/road_graph.h"
#include "engine/core/field_types.h"
#include "engine/core/object.h"

SCENE_FIELDS(QuietStreet, length)

std::vector<int> QuietStreet::Lanes()
{
    std::vector<int> lanes;
    for (QuietStreet* one : all)
    {
        if (one->lanes.empty()) one->FindLanes();
        lanes.insert(lanes.end(), one->lanes.begin(), one->lanes.end());
    }
    return lanes;
}

void QuietStreet::FindLanes()
{
    constexpr float Reach = 6; // metres
    const city::RoadGraph* roads = city::RoadGraph::Current();
    if (!roads) return;
    const city::LanePlace here = roads->NearestLane(Owner().Position(), Owner().Forward(), Reach);
    if (!here) return;
    // In a junction, ways from and to all sides lie on each other.
    const bool isInJunction = roads->lanes[here.lane].junction != city::None;
    const city::LanePlace end = isInJunction
                                    ? roads->NearestLane(Owner().ToWorld(Forward * length), Owner().Forward(), Reach)
                                    : roads->Ahead(here, length);
    if (!end) return;
    for (const int lane : {here.lane, end.lane})
    {
        lanes.push_back(lane);
        for (int left = roads->lanes[lane].left; left != city::None; left = roads->lanes[left].left)
            lanes.push_back(left);
        for (int right = roads->lanes[lane].right; right != city::None; right = roads->lanes[right].right)
            lanes.push_back(right);
    }
}
