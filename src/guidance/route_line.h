// The line that a driver follows on a route: the middle of its lanes, with long bows from one lane to the next beside it.
#pragma once

#include "city/road_graph.h"

// A point every two metres. Where the goal lies a little beside the road, as a parking bay does, the line ends in it.
std::vector<Vector3> LineOf(const city::RoadGraph& roads, const city::Route& route, const city::LanePlace& from,
                            const city::LanePlace& to, Vector3 goal);
