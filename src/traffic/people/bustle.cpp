#include "traffic/people/bustle.h"

#include <algorithm>

namespace traffic
{

namespace
{
// Metres.
constexpr float Doorstep = 8; // nobody appears closer than that
constexpr float Journey = 60; // at once: the player has been put somewhere else
}

void Bustle::Add(Walker& walker)
{
    walker.side = chance.Float(0.1f, 0.55f);
    walker.chance = static_cast<uint32_t>(chance.Below(0));
    if (!Put(walker, Doorstep, Sight)) walker.Enter(ways, static_cast<int>(chance.Below(ways.ways.size())), false, 0);
    people.push_back(&walker);
}

void Bustle::Follow(Vector3 player)
{
    const Vector3 heading = player - std::exchange(focus, player);
    if (glm::length(heading) > Journey)
    {
        for (Walker* one : people) Put(*one, Doorstep, Sight);
        return;
    }
    constexpr size_t Each = 8; // in each frame
    for (size_t i = 0; i < std::min(Each, people.size()); ++i)
        if (Walker& one = *people[turn++ % people.size()]; glm::distance(one.position, focus) > Horizon)
            Put(one, Sight, Horizon, heading);
}

// Many walk where many streets meet, as around the market; few out in the fields.
float Bustle::ShareAt(Vector3 place) const
{
    constexpr float Near = 150, Usual = 5; // metres, junctions
    const auto near = std::ranges::count_if(ways.roads->junctions, [&](const city::Junction& junction) {
        return glm::distance(junction.position, place) < Near;
    });
    return std::clamp(static_cast<float>(near) / Usual, 0.2f, 1.5f);
}

void Bustle::FindWays()
{
    searched = focus;
    around.clear();
    float length = 0;
    for (int i = 0; i < std::ssize(ways.ways); ++i)
    {
        const Walkway& way = ways.ways[i];
        const Vector3 middle = way.line.At(way.line.Length() / 2);
        if (way.IsOverRoad() || glm::distance(middle, focus) > Horizon + way.line.Length() / 2) continue;
        around.emplace_back(length += way.line.Length() * ShareAt(middle), i);
    }
}

// Where few streets are, as at the gates of the city, few people walk: else they would never let a car over a crossing.
bool Bustle::IsCrowded() const
{
    constexpr float Room = 15; // metres of pavement for each
    const auto here =
        std::ranges::count_if(people, [&](const Walker* one) { return glm::distance(one->position, focus) < Horizon; });
    return static_cast<float>(here) * Room > around.back().first;
}

// Anywhere on the pavements that is so far from the player, and rather where he is heading. False where there is no room.
bool Bustle::Put(Walker& walker, float nearest, float farthest, Vector3 heading)
{
    constexpr float Moved = 15; // metres
    constexpr int Tries = 24, Choices = 2;
    if (around.empty() || glm::distance(searched, focus) > Moved) FindWays();
    if (around.empty() || IsCrowded()) return false;
    struct
    {
        int way = city::None;
        float at = 0, ahead = 0;
    } best;
    int found = 0;
    for (int i = 0; i < Tries && found < Choices; ++i)
    {
        const float metres = chance.Float(0, around.back().first);
        const int way = std::ranges::lower_bound(around, metres, {}, &std::pair<float, int>::first)->second;
        const float length = ways.ways[way].line.Length(), at = chance.Float(0, length);
        const Vector3 to = ways.ways[way].line.At(at) - focus;
        const float distance = glm::length(to);
        if (distance < nearest || distance > farthest) continue;
        ++found;
        if (const float ahead = glm::dot(to, heading); best.way == city::None || ahead > best.ahead)
            best = {way, at, ahead};
    }
    if (best.way == city::None) return false;
    const bool back = chance.Below(2) == 0;
    walker.Enter(ways, best.way, back, back ? ways.ways[best.way].line.Length() - best.at : best.at);
    return true;
}

}
