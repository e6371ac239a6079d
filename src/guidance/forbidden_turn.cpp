/*
 * Keeps a list of the enabled signs and works out from it which ways through junctions are closed.
 * The controller asks for them anew with each search, so switching a sign on or off counts from
 * the next search on.
 */
#include "guidance/forbidden_turn.h"

#include "city/road_graph.h"
#include "engine/core/field_types.h"
#include "engine/core/object.h"

#include <algorithm>

SCENE_FIELDS(ForbiddenTurn, exit)
SCENE_NEEDS(ForbiddenTurn, exit)

void ForbiddenTurn::OnEnable() { all.emplace_back(this); }

void ForbiddenTurn::OnDisable()
{
    // Entries whose object has gone are swept out along with this one.
    std::erase_if(all, [this](const auto& one) { return !one || one == this; });
}

// Of each lane that leads to a sign, the one that ends nearest to the exit.
std::vector<int> ForbiddenTurn::Ways()
{
    const city::RoadGraph& roads = *city::RoadGraph::Current();
    std::vector<int> ways;
    for (const auto& turn : all)
    {
        const auto toExit = [&](int way) {
            const city::Curve& line = roads.lanes[way].line;
            return glm::distance(line.At(line.Length()), turn->exit->Position());
        };
        const city::LanePlace sign = roads.NearestLane(turn->Owner().Position(), turn->Owner().Forward());
        // A sign with no lane near it closes nothing.
        if (!sign) continue;
        // Lanes that lead nowhere are left out, since there is no nearest among none. A way may be
        // listed twice, which changes nothing for CostWithout.
        for (const int lane : roads.LanesBeside(sign.lane))
            if (const auto& next = roads.lanes[lane].next; !next.empty())
                ways.push_back(*std::ranges::min_element(next, {}, toExit));
    }
    return ways;
}
