// Where drivers halt for a while: buses at their stops, all at a toll booth.
#pragma once

#include "traffic/driving/detours.h"

namespace traffic
{

class Stops : public Rules<Halting>
{
public:
    static constexpr float Halt = 8; // seconds, of a bus at its stop

    Stops(RoadState& state, Detours& detours) : Rules(state), detours(detours) {}

    void Heed(int number, Wish& wish)
    {
        if (cars[number].isBus) HeedBusStops(number, wish);
        if (!state.payStops.empty() && !cars[number].isUrgent) HeedPayStops(number, wish);
    }
    void OnNextLane(int number) { Own(number) = {}; }
    void StartAt(int number, float right);  // a stop, so many metres to the right of the lane
    bool IsLetOut(const Driver& bus) const; // of it

private:
    void HeedBusStops(int number, Wish& wish);
    void HeedPayStops(int number, Wish& wish);

    Detours& detours;
};

}
