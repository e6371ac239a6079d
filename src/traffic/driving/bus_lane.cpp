#include "traffic/driving/bus_lane.h"

#include "engine/core/field_types.h"
#include "engine/core/object.h"

SCENE_FIELDS(BusLane)

std::vector<traffic::ReservedLane> BusLane::All()
{
    constexpr float Reach = 2; // metres
    std::vector<traffic::ReservedLane> lanes;
    const city::RoadGraph* roads = city::RoadGraph::Current();
    if (!roads) return lanes;
    for (const BusLane* one : all)
        if (const auto end = roads->NearestLane(one->Owner().ToWorld(engine::Forward), one->Owner().Forward(), Reach))
            lanes.push_back({end.lane, end.distance});
    return lanes;
}
