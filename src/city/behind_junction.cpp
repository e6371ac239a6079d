#include "city/behind_junction.h"

#include "engine/core/field_types.h"
#include "engine/core/object.h"

SCENE_FIELDS(BehindJunction, turn, beside)

static void StandAt(engine::Object& object, const city::Curve& lane)
{
    object.SetPlace(lane.At(0), engine::LookRotation(lane.WayAt(0)));
    object.SetActive(true);
}

void BehindJunction::OnCreate()
{
    const city::RoadGraph* roads = city::RoadGraph::Current();
    const engine::Object* from = Owner().Parent();
    if (!roads || !from) return;
    const city::LanePlace here = roads->NearestLane(from->Position(), from->Forward());
    if (!here) return;
    const city::Lane& lane = roads->lanes[here.lane];
    for (const int each : {here.lane, lane.left, lane.right})
    {
        if (each == city::None) continue;
        for (const int way : roads->lanes[each].next)
        {
            if (roads->lanes[way].turn != turn) continue;
            const city::Lane& out = roads->lanes[roads->lanes[way].next[0]];
            const int other = out.left == city::None ? out.right : out.left;
            StandAt(Owner(), out.line);
            if (beside && other != city::None) StandAt(*beside, roads->lanes[other].line);
            return;
        }
    }
}
