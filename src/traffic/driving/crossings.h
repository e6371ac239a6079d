// What drivers and people on foot tell each other at crossings.
#pragma once

#include "traffic/driving/view.h"

namespace traffic
{

class Crossings : public Rules<void, &RoadState::crossings>
{
public:
    explicit Crossings(RoadState& state) : Rules(state) {}

    void Forget();
    bool Announce(const Guest& guest, const city::LanePlace& place); // true where people cross right before it
    void Heed(const Driver& driver, Wish& wish)
    {
        if (Own()) HeedPeople(driver, wish);
    }

private:
    void HeedPeople(const Driver& driver, Wish& wish);
    bool Announce(const Guest& guest, int lane, float start);
    void AskForTurn(int crossing, float stood, float patience);
};

}
