// How drivers get around what stands in their way: the player's car, a rock, or another car that can't go on. A car that needs
// a part of the lane beside its own claims it, when that is free and stays so; all others stop before it until that car is
// past.
#pragma once

#include "traffic/driving/detour_search.h"
#include "traffic/driving/guests.h"
#include "traffic/driving/sirens.h"

namespace traffic
{

class Detours : public Rules<GoingRound, &RoadState::claims>
{
public:
    Detours(RoadState& state, const LaneChanges& changeRules, const Junctions& junctionRules, const Guests& guestRules,
            const Sirens& sirenRules)
        : Rules(state), search(state, changeRules, junctionRules), guestRules(guestRules), sirenRules(sirenRules)
    {
    }

    void GoRound(int number);
    float BackUp(int number); // metres, in this step
    void End(int number);
    void OnNextLane(int number, float length); // of the one before

    void TurnIn(int number, const Bow& bow); // to halt beside the lane
    void AskOut(int number);
    void TurnOut(int number) { Own(number).isHalting = false; }

    void HeedClosures(const Driver& driver, float reach, Wish& wish) const;
    bool HasToLeave(const Driver& driver) const; // the road has been closed around the car
    int DecideAnew(int number) { return std::exchange(Own(number).givesWayTo, None); } // the car to which it gave way
    void HeedClaims(int number, int lane, float start, int gaveWayTo, Wish& wish);

private:
    bool IsBeingPassed(const Driver& driver) const;
    bool IsClosed(const Guest& closure, const Driver& driver, float ahead) const; // so many metres before the car
    float FreedBy(const Claim& claim, int lane) const;

    const DetourSearch search;
    const Guests& guestRules;
    const Sirens& sirenRules;
};

}
