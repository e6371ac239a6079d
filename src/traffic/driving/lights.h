// What the lights of a junction had better show now, instead of what their clock says.
#pragma once

#include "traffic/driving/view.h"

namespace traffic
{

struct GroupLight
{
    int group;
    city::Signal light;
};

class Lights : public View
{
public:
    explicit Lights(const RoadState& state) : View(state) {}

    // A group stays green while nobody else wants to go. It turns yellow where nobody comes there any more, the player has waited
    // for long, or somebody in the middle can't turn left before. Those that are Late needn't wait where nobody turns left.
    // None: as ever.
    std::optional<GroupLight> Served(int junction) const;

private:
    bool IsAnyCrossing(int junction, int group, bool (*is)(const CrossingUse&)) const;
};

}
