// What is painted on a road, and rails.
#pragma once

#include "city/mesh_tiles.h"
#include "city/plan.h"

namespace city
{

inline constexpr float LineWidth = 0.12f; // metres

// A line on the road, from its left edge to its right one.
struct Mark
{
    float from, to;
    const Paint* paint;
    float dash = 0, gap = 0; // metres; 0: without gaps
    float lead = 0;          // metres before the first one
};

// From left to right. Beside a slip road one drives over the line at the edge.
std::vector<Mark> RoadLines(const Street& street, bool nearJunction, bool besideSlip = false);
std::vector<Mark> CrossingStripes(const Street& street);

}
