// Which lanes drivers take next: those that they were given, or any, and rather where there is room.
#pragma once

#include "engine/core/random.h"
#include "traffic/driving/junctions.h"

namespace traffic
{

class Routes : public Rules<OnItsWay>
{
public:
    Routes(RoadState& state, engine::random::Stream& chance, const Junctions& junctionRules)
        : Rules(state), chance(chance), junctionRules(junctionRules)
    {
    }

    void Lead(int number, std::vector<int> route); // along these lanes
    void Decide(int number);                       // as far as it is still open
    void DecideAnew(int number);
    int DriveOn(int number);       // the lane after its own
    bool GoAnotherWay(int number); // where its own one is jammed or blocked

private:
    int Choose(const Driver& driver, int lane, int except = None);

    engine::random::Stream& chance;
    const Junctions& junctionRules;
};

}
