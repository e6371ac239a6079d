#include "traffic/driving/bus_lane.h"

#include "engine/core/field_types.h"
#include "engine/core/object.h"

SCENE_FIELDS(BusLane)

std::vector<traffic::ReservedLane> BusLane::All()
{
    std::vector<traffic::ReservedLane> lanes;
    for (BusLane* one : all)
    {
        if (!one->place) one->FindPlace();
        if (one->place) lanes.push_back(*one->place);
    }
    return lanes;
}

void BusLane::FindPlace()
{
    constexpr float Reach = 2; // metres
    const city::RoadGraph* roads = city::RoadGraph::Current();
    if (!roads) return;
    if (const auto end = roads->NearestLane(Owner().ToWorld(engine::Forward), Owner().Forward(), Reach))
        place = {end.lane, end.distance};
}
