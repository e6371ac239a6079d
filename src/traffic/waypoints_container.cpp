#include "traffic/waypoints_container.h"

#include "engine/core/field_types.h"
#include "engine/core/object.h"

SCENE_FIELDS(WaypointsContainer, overRoads)

const traffic::Walkways& WaypointsContainer::Round()
{
    if (!round.ways.empty()) return round;
    std::vector<engine::Vector3> points;
    for (const engine::Object* point : Owner().Children()) points.push_back(point->Position());
    if (points.size() > 1) round = traffic::Walkways::Around(points, overRoads);
    return round;
}
