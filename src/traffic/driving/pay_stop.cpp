#include "traffic/driving/pay_stop.h"

#include "engine/core/field_types.h"
#include "engine/core/object.h"

SCENE_FIELDS(PayStop)

std::vector<city::LanePlace> PayStop::All()
{
    constexpr float Reach = 2; // metres
    std::vector<city::LanePlace> places;
    if (const city::RoadGraph* roads = city::RoadGraph::Current())
        for (const PayStop* one : all)
            if (const auto place = roads->NearestLane(one->Owner().Position(), one->Owner().Forward(), Reach))
                places.push_back(place);
    return places;
}
