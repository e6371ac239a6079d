// Where people walk: pavements and the ways over a road, joined at their ends. Those of the city, or the round of a person who
// has an own way.
#pragma once

#include "city/road_graph.h"

namespace traffic
{

using city::Vector3;

struct Walkway
{
    city::Curve line;
    std::vector<int> atStart, atEnd; // those that go on there

    // Over a road:
    float kerb = 0, farKerb = 0;                                           // where it lies along the line
    bool hasStripes = true;                                                // cars let people go first
    int crossing = city::None, junction = city::None, signal = city::None; // of the road graph
    float crossingFrom = 0, crossingBy = 1; // how far along the crossing it begins, and gets with each metre

    bool IsOverRoad() const { return farKerb > kerb; }
};

struct Walkways
{
    std::vector<Walkway> ways;
    const city::RoadGraph* roads = nullptr; // what they were made from

    static Walkways Of(const city::RoadGraph& roads, bool overRoads = true);
    // From point to point and back to the first one. `overRoads` holds the points from which the way leads over a road; they
    // lie on the pavement, a metre from its kerb.
    static constexpr float Kerb = 1;
    static Walkways Around(const std::vector<Vector3>& points, const std::vector<int>& overRoads);
};

}
