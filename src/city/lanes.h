// Makes the road graph of the streets.
#pragma once

#include "city/street_network.h"

namespace city
{

RoadGraph MakeRoadGraph(const StreetNetwork& network);

// The middle of a lane, to the right of its street's. The innermost one is number 0; `back`: of those that lead back.
float LaneOffset(const Street& street, int lane, bool back);

}
