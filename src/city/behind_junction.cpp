#include "city/behind_junction.h"

#include "city/road_graph.h"
#include "engine/core/field_types.h"
#include "engine/core/object.h"

SCENE_FIELDS(BehindJunction)

void BehindJunction::OnCreate()
{
    const city::RoadGraph* roads = city::RoadGraph::Current();
    const engine::Object* from = Owner().Parent();
    if (!roads || !from) return;
    const city::LanePlace here = roads->NearestLane(from->Position(), from->Forward());
    if (!here) return;
    for (const int way : roads->lanes[here.lane].next)
    {
        if (roads->lanes[way].turn != city::Turn::Straight) continue;
        const city::Curve& out = roads->lanes[roads->lanes[way].next[0]].line;
        return Owner().SetPlace(out.At(0), engine::LookRotation(out.WayAt(0)));
    }
}
