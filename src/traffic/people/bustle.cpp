#include "traffic/people/bustle.h"

#include <algorithm>

namespace traffic
{

namespace
{
// Metres.
constexpr float Doorstep = 8;  // none are closer than that when the player comes
constexpr float AtFirst = 100; // then all of them are up to here
constexpr float Journey = 60;  // at once: the player has been put somewhere else
constexpr float Corner = 25;   // so close a person may come round one
constexpr float Faint = 160;   // from there on appearing isn't noticed
constexpr float Alike = 12;    // two who look the same keep farther apart
}

Bustle::Bustle(Walkways all, uint64_t seed) : ways(std::move(all)), chance(seed)
{
    constexpr float Apart = 60; // metres: a roundabout has many junctions, and is one corner
    for (const city::Junction& junction : ways.roads->junctions)
        if (std::ranges::none_of(corners, [&](Vector3 one) { return glm::distance(one, junction.position) < Apart; }))
            corners.push_back(junction.position);
}

void Bustle::Add(Walker& walker)
{
    walker.side = chance.Float(0.1f, 0.55f);
    walker.chance = static_cast<uint32_t>(chance.Below(0));
    if (!Put(walker, true)) walker.Enter(ways, static_cast<int>(chance.Below(ways.ways.size())), false, 0);
    people.push_back(&walker);
}

void Bustle::Follow(Vector3 player, float seconds)
{
    const Vector3 moved = player - std::exchange(focus, player);
    heading = Vector3(0);
    if (glm::length(moved) > Journey)
    {
        for (Walker* one : people) Put(*one, true);
        return;
    }
    heading = moved;
    untilDoor -= seconds;
    constexpr size_t Each = 8, Most = 1; // in each frame: looked at, and put elsewhere
    for (size_t i = 0, put = 0; i < std::min(Each, people.size()) && put < Most; ++i)
        if (Walker& one = *people[turn++ % people.size()]; IsNeeded(one))
        {
            ++put;
            if (!ComeOut(one)) Put(one, false);
        }
        else
            AvoidTwin(one);
}

// Where the player would see two who look the same meet, they turn round.
void Bustle::AvoidTwin(Walker& one) const
{
    constexpr float Pause = 3; // seconds
    if (one.doing == Walker::Doing::JumpsBack || one.since < Pause || one.IsOnRoad()) return;
    if (const Walker* twin = TwinOf(one, one.position, Alike);
        twin && glm::dot(twin->position - one.position, one.ahead) > 0)
        one.TurnRound();
}

bool Bustle::IsNeeded(const Walker& walker) const
{
    constexpr float Behind = 60; // metres
    const Vector3 to = walker.position - focus;
    const float distance = glm::length(to);
    const bool isLeftBehind = distance > Behind && glm::dot(to, heading) < 0;
    return distance > Horizon || ((isLeftBehind || TwinOf(walker, walker.position, Alike)) && !IsSeen(walker.position));
}

// Many walk where many streets meet, as around the market; few out in the fields.
float Bustle::ShareAt(Vector3 place) const
{
    constexpr float Near = 150, Usual = 5; // metres, corners
    const auto near =
        std::ranges::count_if(corners, [&](Vector3 corner) { return glm::distance(corner, place) < Near; });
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
    doorsAround.clear();
    for (const Door& door : doors)
    {
        constexpr float Path = 12; // metres
        if (const float away = glm::distance(door.threshold, focus); away < Corner || away > Horizon) continue;
        Place place{.door = &door};
        float nearest = Path;
        for (const auto& [metres, way] : around)
            if (const auto near = ways.ways[way].line.NearestTo(door.threshold); near.apart < nearest)
                nearest = near.apart, place.way = way, place.at = near.distance;
        if (place.way != city::None) doorsAround.push_back(place);
    }
}

// Else people would stand on each other's feet where few streets are, as at the gates of the city, and never let a car over
// a crossing.
bool Bustle::HasRoom(int way) const
{
    constexpr float Room = 15; // metres of pavement for each
    const city::Curve& line = ways.ways[way].line;
    const auto there = std::ranges::count_if(people, [&](const Walker* one) { return one->way == way; });
    return (static_cast<float>(there) + 0.5f) * Room < line.Length() * ShareAt(line.At(line.Length() / 2));
}

const Walker* Bustle::TwinOf(const Walker& walker, Vector3 place, float near) const
{
    const auto twin = std::ranges::find_if(people, [&](const Walker* one) {
        return one != &walker && one->looks == walker.looks && glm::distance(one->position, place) < near;
    });
    return twin == people.end() ? nullptr : *twin;
}

// When the player arrives, anywhere on the pavements in view; later out of view, and rather where the player is heading.
// False where there is no room.
bool Bustle::Put(Walker& walker, bool arrives)
{
    constexpr float Moved = 15;         // metres
    const int tries = arrives ? 24 : 8; // without success there is another chance in a moment
    constexpr int Choices = 2;
    if (around.empty() || glm::distance(searched, focus) > Moved) FindWays();
    if (around.empty()) return false;
    Place best;
    float farthestAhead = 0;
    int found = 0;
    for (int i = 0; i < tries && found < Choices; ++i)
    {
        const float metres = chance.Float(0, around.back().first);
        const int way = std::ranges::lower_bound(around, metres, {}, &std::pair<float, int>::first)->second;
        const float at = chance.Float(0, ways.ways[way].line.Length());
        const Vector3 place = ways.ways[way].line.At(at);
        const float distance = glm::distance(place, focus), ahead = glm::dot(place - focus, heading);
        if (distance < (arrives ? Doorstep : Corner) || distance > (arrives ? AtFirst : Horizon)) continue;
        if (!HasRoom(way) || TwinOf(walker, place) || (!arrives && distance < Faint && IsSeen(place))) continue;
        ++found;
        if (best.way == city::None || ahead > farthestAhead) best = {way, at}, farthestAhead = ahead;
    }
    if (best.way == city::None) return false;
    Enter(walker, best);
    return true;
}

// Of a house before the player, now and then.
bool Bustle::ComeOut(Walker& walker)
{
    constexpr float Pause = 1.5f; // seconds
    if (untilDoor > 0 || doorsAround.empty()) return false;
    const Place& place = chance.Pick(doorsAround);
    const Vector3 to = place.door->threshold - focus;
    const bool isAhead = glm::dot(to, heading) > 0 && glm::length(to) > Corner;
    if (!isAhead || !HasRoom(place.way) || TwinOf(walker, place.door->threshold)) return false;
    Enter(walker, place);
    constexpr float Inside = 0.5f; // metres
    walker.position = place.door->threshold - place.door->out * Inside;
    walker.ahead = place.door->out;
    untilDoor = Pause;
    return true;
}

void Bustle::Enter(Walker& walker, const Place& place)
{
    const bool back = chance.Below(2) == 0;
    walker.Enter(ways, place.way, back, back ? ways.ways[place.way].line.Length() - place.at : place.at);
}

}
