// What people on foot and drivers tell each other at the crossings of the road graph, by the crossings' numbers.
//
//     CrossingUse& use = CrossingsInUse()[footway.crossing];
//     if (use.nextCar > 4) use.AddPerson(0, line.Length()); // steps onto the street
//
// Each side forgets in every pass what it told in the last one, and once more when it ends.
#pragma once

#include "city/road_graph.h"

#include <algorithm>
#include <cstdint>
#include <limits>
#include <utility>

namespace traffic
{

struct CrossingUse
{
    static constexpr float Nobody = std::numeric_limits<float>::infinity();

    // By the metres of the crossing's line: a person is there or will be. Cars don't drive over these metres.
    uint64_t people = 0;
    // Seconds until a car comes that won't let people go first, because it can't or needn't; 0 while one is there. The
    // player's car counts too.
    float nextCar = Nobody;
    // Seconds for which people who still stand at the kerb let cars go, since one has waited for long.
    float carsTurn = 0;
    bool isWaitedAt = false; // by people whose light is red

    // People who cross cover the rest of their way to the other kerb; those who wait at stripes, all of it. Those who wait for
    // a light, or for a gap where no stripes are, cover nothing yet.
    void AddPerson(float from, float to) { people |= Metres(from, to); }
    bool HasPeople(float from, float to) const { return people & Metres(from, to); }

private:
    static uint64_t Metres(float from, float to)
    {
        const int first = std::clamp(static_cast<int>(std::min(from, to)), 0, 63);
        const int last = std::clamp(static_cast<int>(std::max(from, to)), 0, 63);
        return ~uint64_t{0} >> (63 - last + first) << first;
    }
};

// Of the loaded city; empty where none is.
inline std::vector<CrossingUse>& CrossingsInUse()
{
    static std::vector<CrossingUse> all;
    static const city::RoadGraph* of = nullptr;
    const auto* roads = city::RoadGraph::Current();
    const size_t count = roads ? roads->crossings.size() : 0;
    if (std::exchange(of, roads) != roads || all.size() != count)
        all.assign(count, {}); // one city may lie where another did
    return all;
}

inline void ForgetPeople()
{
    for (CrossingUse& crossing : CrossingsInUse()) crossing.people = 0, crossing.isWaitedAt = false;
}

}
