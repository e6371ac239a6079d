// A way through a scene, point by point: the objects below this one, in their order.
#pragma once

#include "engine/core/component.h"
#include "traffic/people/walkways.h"

class WaypointsContainer : public engine::Component
{
    COMPONENT(WaypointsContainer)

public:
    // For people: the numbers of the points from which the way leads over a road. Those and the next ones lie on the pavement,
    // a metre from its kerb.
    std::vector<int> overRoads;

    // Their way, round and round.
    const traffic::Walkways& Round();

private:
    traffic::Walkways round;
};
