// Moves its object along a fixed curve, round and round.
#pragma once

#include "city/curve.h"
#include "traffic/waypoints_container.h"

class PathMover : public engine::Component
{
    COMPONENT(PathMover)

public:
    engine::Ref<WaypointsContainer> path; // the corners of the curve
    float time = 10;                      // seconds that one round takes

    void ChangeSpeed(float seconds) { time = seconds; }

private:
    void OnStart() override;
    void OnFrame() override;

    city::Curve curve;
    float way = 0; // 0..1
};
