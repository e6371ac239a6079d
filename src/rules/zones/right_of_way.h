// Judges, everywhere in the city, whether the player lets others go first: people at a zebra crossing, and cars that come from
// the right or on the larger street. Waiting for them pays, once the car drives on and holds none up.
//
// What comes too late to stop for doesn't count. Where lights are, they decide.
#pragma once

#include "traffic/driving/city_drivers.h"

class RightOfWay : public Component
{
    COMPONENT(RightOfWay)

private:
    void OnFixedStep() override;

    // The next place on the player's lane where others may go first.
    struct Line
    {
        float at = std::numeric_limits<float>::infinity(); // along the lane
        const traffic::CrossingAhead* crossing = nullptr;  // none: before a junction
    };
    static bool HasOthersStopped(const city::RoadGraph& roads, const city::Lane& before);
    void JudgeInside(const traffic::Drivers& drivers);
    void JudgeTurn(const traffic::Drivers& drivers);
    void Praise();
    void JudgeLine(const traffic::Drivers& drivers, const Line& line, float left);
    bool IsLetIn(const traffic::Drivers& drivers) const;
    void JudgeBehind(const traffic::Drivers& drivers, float tail);
    static Line Next(const traffic::Drivers& drivers, int lane, float from);
    static bool IsTaken(const traffic::Drivers& drivers, const Line& line);
    static bool IsAnyWayFree(const traffic::Drivers& drivers);
    static constexpr float Soon = 2.5f; // seconds
    static bool IsCarComing(const traffic::Drivers& drivers, int way, float within = Soon)
    {
        return WayOfCarThatComes(drivers, way, within).has_value();
    }
    static std::optional<int> WayOfCarThatComes(const traffic::Drivers& drivers, int way, float within = Soon);
    static void Blame(const traffic::Drivers& drivers, const std::vector<int>& ways);
    static bool IsSomebodyStopping(const traffic::Drivers& drivers);
    // `brakes`: metres per second squared, at least.
    static bool HoldsUp(const traffic::Drivers& drivers, int way, float brakes = 0);

    uint64_t steps = 0;                        // of the drivers, that have been seen
    int lane = city::None;                     // that the player is on
    int from = city::None;                     // the lane of a street on which it was last
    float front = 0;                           // how far the player's car reaches along it
    bool hasToWait = false, hasWaited = false; // for those at the next line
    float takenFor = 0;                        // seconds for which they have been there
    float freeFor = 0;                         // seconds since
    float rear = 0, behindFor = 0;             // the same of its tail, and of people at the crossing behind it
    bool mayHoldUp = false;                    // a car, if the player drives on
    bool hasToldToGo = false;
    bool goesFirst = false; // those from the front had red as it drove in
    bool hasTurned = false; // to the left, across the way of those from the front
    bool cutsIn = false;    // close before one of them, who may have to brake
    bool hasEarned = false; // praise, for how it came into the junction
};
