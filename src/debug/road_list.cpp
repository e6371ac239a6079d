#include "debug/road_list.h"

#include "city/road_graph.h"
#include "engine/core/enum_names.h"
#include "engine/core/field_types.h"
#include "engine/storage/files.h"
#include <nlohmann/json.hpp>

SCENE_FIELDS(RoadList)

namespace
{
engine::Json Written(engine::Vector3 point) { return {point.x, point.y, point.z}; }

engine::Json Written(const city::Lane& lane)
{
    engine::Json points = engine::Json::array();
    for (const engine::Vector3& point : lane.line.Points()) points.push_back(Written(point));
    return {{"points", points},
            {"street", lane.street},
            {"speedLimit", lane.speedLimit},
            {"isTram", lane.isTram},
            {"next", lane.next},
            {"left", lane.left},
            {"right", lane.right},
            {"junction", lane.junction},
            {"rule", engine::EnumName(lane.rule)},
            {"stopLine", lane.stopLine},
            {"turn", engine::EnumName(lane.turn)}};
}
}

void RoadList::OnStart()
{
    const city::RoadGraph* roads = city::RoadGraph::Current();
    if (!roads) return;
    engine::Json list{{"streets", roads->streets}, {"lanes", engine::Json::array()}, {"bays", engine::Json::array()}};
    for (const city::Lane& lane : roads->lanes) list["lanes"].push_back(Written(lane));
    for (const city::Bay& bay : roads->bays)
        list["bays"].push_back({{"position", Written(bay.position)}, {"way", Written(bay.way)}, {"lane", bay.lane}});
    engine::files::Write(engine::files::DataFolder() / "Roads.json", list.dump());
}
