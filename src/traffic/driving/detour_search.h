// Finds a way around what stands before a car: the shortest for which the street is wide enough, and which is free and stays so. It
// only looks. Detours takes that way, and claims what it needs of other lanes.
#pragma once

#include "traffic/driving/junctions.h"
#include "traffic/driving/lane_changes.h"

namespace traffic
{

struct Detour
{
    Bow bow;                                   // none: the street is too narrow
    std::vector<std::pair<int, Claim>> claims; // with their lanes
    bool isFree = false;                       // else others are to make room
    int goesAfter = None;                      // it has to wait for that car first
};

class DetourSearch : public View
{
public:
    DetourSearch(const RoadState& state, const LaneChanges& changeRules, const Junctions& junctionRules)
        : View(state), changeRules(changeRules), junctionRules(junctionRules)
    {
    }

    struct Obstacle // metres before a car's front, and to the right of its lane's middle
    {
        float from, to, left, right;
    };
    std::optional<Obstacle> ObstacleAhead(const Driver& driver) const;
    Detour Find(int number, const Obstacle& obstacle, bool mayAsk) const; // others to make room

    static constexpr float Stuck = 4;       // seconds after which a driver who stands looks for a way around
    static constexpr float Gently = 2;      // metres per second squared, for a car that asks to pass
    static constexpr float Clears = 2;      // metres behind a car that has left a junction
    static constexpr float Standing = 0.5f; // metres per second: as good as

private:
    Bow BowAround(const Driver& driver, const Obstacle& obstacle, float right, float late) const;
    bool Fits(int number, const Obstacle& obstacle, float right, float late, Detour& way) const;
    bool GetsPastCars(int number, const Bow& bow) const;
    bool MeetsOthers(int number, const Bow& bow, int junction) const;
    bool ClaimEnds(int number, int way, float start, Detour& detour) const;
    bool MayPass(int lane, const Claim& part, float seconds, int& goesAfter) const;
    bool WaitsLonger(int way, const Driver& than) const;

    const LaneChanges& changeRules;
    const Junctions& junctionRules;
};

}
