// Warns, everywhere in the city, whoever creeps along a free street for long, and judges him if he creeps on: sooner where somebody
// is behind him.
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
    static bool IsClosed(const city::RoadGraph& roads, const city::LanePlace& place);

    float crept = 0; // metres, since then
    bool isWarned = false;
};
