// On a sign that a level puts up: takes away the trees that hide it from the drivers who come towards it, and steps before a post.
#pragma once

#include "city/road_graph.h"
#include "engine/core/component.h"

class InSight : public engine::Component
{
    COMPONENT(InSight)

private:
    void OnCreate() override;
    void StepBeforePosts(const city::RoadGraph& roads, const city::LanePlace& here);
};
