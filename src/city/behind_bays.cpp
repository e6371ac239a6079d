#include "city/behind_bays.h"

#include "city/road_graph.h"
#include "engine/core/field_types.h"

using namespace engine;

SCENE_FIELDS(BehindBays)

void BehindBays::OnCreate()
{
    constexpr float TurningIn = 4; // metres that a long vehicle swings over the kerb before a bay
    const city::RoadGraph* roads = city::RoadGraph::Current();
    if (!roads) return;
    const Vector3 place = Owner().Position();
    for (const city::Bay& bay : roads->bays)
    {
        const Vector3 right = Normalized(glm::cross(Up, bay.way)), from = place - bay.position;
        if (std::abs(glm::dot(from, right)) > city::Bay::Width / 2 ||
            std::abs(glm::dot(from, bay.way)) > city::Bay::Length / 2 + TurningIn)
            continue;
        const Vector3 lane = roads->PositionOf(roads->NearestLane(bay.position, bay.way));
        return Owner().SetPosition(place + Normalized(bay.position - lane) * city::Bay::Width);
    }
}
