#include "city/behind_junction.h"

#include "engine/core/field_types.h"
#include "engine/core/object.h"

SCENE_FIELDS(BehindJunction, turn)

void BehindJunction::OnCreate()
{
    const city::RoadGraph* roads = city::RoadGraph::Current();
    const engine::Object* from = Owner().Parent();
    if (!roads || !from) return;
    const city::LanePlace here = roads->NearestLane(from->Position(), from->Forward());
    if (!here) return;
    const city::Lane& lane = roads->lanes[here.lane];
    for (const int beside : {here.lane, lane.left, lane.right})
    {
        if (beside == city::None) continue;
        for (const int way : roads->lanes[beside].next)
        {
            if (roads->lanes[way].turn != turn) continue;
            const city::Curve& out = roads->lanes[roads->lanes[way].next[0]].line;
            return Owner().SetPlace(out.At(0), engine::LookRotation(out.WayAt(0)));
        }
    }
}
