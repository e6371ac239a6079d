// Judges, everywhere in the city, whether the player signals before turning into another street: up to the corner, or in it. It
// pays nothing; crossroads that do judge by themselves.
#pragma once

#include "city/road_graph.h"
#include "engine/core/component.h"

class Signalling : public Component
{
    COMPONENT(Signalling)

public:
    static inline double judgedAt = -1000; // until then a crossroads has judged the player

    // Whoever drives into a roundabout needs no signal, only whoever leaves it.
    static bool EntersRoundabout(const Object& car);
    // A text's key: what a driver did wrong who turns or drives on, with a blinker on or without.
    static const char* AdviceFor(bool turns, bool signals)
    {
        return !turns ? "Advice.Blinkers.Straight" : signals ? "Advice.Blinkers.OtherSide" : "Advice.Blinkers.Missing";
    }

private:
    void OnFixedStep() override;
    void Judge(const city::RoadGraph& roads, int to) const;

    int from = city::None;            // the lane that the car has come on
    bool isCrossing = false;          // it has left that lane
    bool left = false, right = false; // blinkers that have been on since the car came near the junction
};
