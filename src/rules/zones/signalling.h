// Judges, everywhere in the city, whether the player signals where he turns into another street: up to the corner, or in it. Nobody
// is paid for it; crossroads that do so judge by themselves.
#pragma once

#include "city/road_graph.h"
#include "engine/core/component.h"

class Signalling : public Component
{
    COMPONENT(Signalling)

private:
    void OnFixedStep() override;
    void Judge(const city::RoadGraph& roads, int to) const;

    int from = city::None;            // the lane that he has come on
    bool isCrossing = false;          // he has left it
    bool left = false, right = false; // blinkers that have been on since he came near the junction
};
