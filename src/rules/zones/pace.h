// Judges, everywhere in the city, whether the player holds up the others, and warns after creeping along a free street for
// long.
#pragma once

#include "city/road_graph.h"
#include "engine/core/component.h"
#include "engine/core/math.h"

class Pace : public Component
{
    COMPONENT(Pace)

private:
    void OnFixedStep() override;
    static bool IsFree(const city::RoadGraph& roads, const city::LanePlace& place);

    float crept = 0; // metres
};
