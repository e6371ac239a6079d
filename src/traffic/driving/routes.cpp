#include "traffic/driving/routes.h"

#include <algorithm>

using namespace city;

namespace traffic
{

namespace
{
// Whether the first exit after `next`, on the ring of a roundabout, leads back to the street from which cars enter it at `ring`.
bool LeadsBack(const RoadGraph& roads, int ring, int next)
{
    const int own = roads.lanes[ring].street;
    const auto streetFrom = [&](int way) { return roads.lanes[roads.lanes[way].before[0]].street; };
    const auto isEntry = [&](int way) { return roads.lanes[way].junction != None && streetFrom(way) != own; };
    const auto entry = std::ranges::find_if(roads.lanes[ring].before, isEntry);
    if (roads.lanes[next].street != own || entry == roads.lanes[ring].before.end()) return false;
    constexpr int Arms = 3; // to look at: more than one may only lead into the ring
    for (int arm = 0; arm < Arms; ++arm)
    {
        int onRing = None;
        for (int way : roads.lanes[next].next)
        {
            if (roads.lanes[way].next.empty()) return false;
            const int out = roads.lanes[way].next[0];
            if (roads.lanes[out].street == own)
                onRing = out;
            else
                return roads.lanes[out].street == streetFrom(*entry);
        }
        if (onRing == None) return false;
        next = onRing;
    }
    return false;
}
}

void Routes::Lead(int number, std::vector<int> route)
{
    Own(number).route = std::move(route);
    const bool isSure = LaneOf(cars[number].lane).junction != None || std::ranges::count(cars[number].ways, None) < 2;
    if (!isSure) DecideAnew(number); // else from the next lane on
}

void Routes::Decide(int number)
{
    int lane = cars[number].lane;
    for (int& next : Own(number).next)
    {
        if (next == None && lane != None) next = Choose(cars[number], lane);
        lane = next;
    }
}

void Routes::DecideAnew(int number)
{
    Own(number).next.fill(None);
    Decide(number);
}

int Routes::DriveOn(int number)
{
    auto& [next, past, route] = Own(number);
    past = {cars[number].lane, past[0]};
    const int lane = next[0];
    next = {next[1], next[2], next[3], None};
    return lane;
}

// Straight on more often than not, and rather where there is room.
int Routes::Choose(const Driver& driver, int lane, int except)
{
    const std::vector<int>& ways = LaneOf(lane).next;
    if (ways.empty()) return None;
    for (int way : ways)
        if (std::ranges::count(driver.route, way)) return way;
    for (int way : ways) // it has changed to the lane beside that of its route
        if (!driver.route.empty() && !LaneOf(way).next.empty() && IsBesideRoute(driver, LaneOf(way).next[0]))
            return way;
    if (ways.size() == 1) return ways[0];
    std::array<float, 8> shares{};
    const size_t count = std::min(ways.size(), shares.size());
    float all = 0;
    for (size_t i = 0; i < count; ++i)
    {
        const Lane& way = LaneOf(ways[i]);
        if (way.turn == Turn::Around || ways[i] == except || (except != None && IsShut(ways[i], driver.form))) continue;
        if (way.turn == Turn::Left && facts.roads.junctions[way.junction].isDirected)
            continue; // the policeman stands there
        const int out = way.next.empty() ? ways[i] : way.next[0];
        const float density = static_cast<float>(lanes[out].count) * 20 / (facts.Length(out) + 20);
        shares[i] = (way.turn == Turn::Straight ? 2.0f : 1.0f) / (0.15f + density * density);
        if (std::ranges::count(state.quiet, out) || IsClosedTo(driver, out, 0)) shares[i] *= 0.001f;
        if (LeadsBack(facts.roads, lane, out)) shares[i] *= 0.1f;
        all += shares[i];
    }
    float rest = all * static_cast<float>(chance.Below(10000)) / 10000;
    for (size_t i = 0; i < count; ++i)
        if (shares[i] > 0 && (rest -= shares[i]) <= 0) return ways[i];
    return except == None ? ways[0] : except;
}

// The first before a junction, where the way ahead is jammed, or a car stands in it.
bool Routes::GoAnotherWay(int number)
{
    constexpr float Soon = 5, Long = 45, Short = 15; // seconds, metres
    const Driver& driver = cars[number];
    if (driver.stood < Soon || !driver.route.empty() || driver.next[0] == None) return false;
    if (driver.bow.IsThere() && driver.at + driver.form.length / 2 > driver.bow.start)
        return false; // it is beside something
    // The tail may still be in the junction before.
    const int next = driver.next[0];
    const bool isShort = LaneOf(next).junction == None && facts.Length(next) < Short && lanes[next].count == 0;
    const int from = isShort ? next : driver.lane, way = isShort ? driver.next[1] : next;
    const bool canGetThere = driver.free > facts.Length(driver.lane) - driver.at;
    if (way == None || LaneOf(way).junction == None || driver.ahead != None || !canGetThere ||
        junctionRules.HasClaimed(number, way))
        return false;
    if (driver.stood < Long && junctionRules.HasRoomBehind(number, way) && !IsShut(way, driver.form)) return false;
    const int other = Choose(driver, from, way);
    if (other == way || !junctionRules.HasRoomBehind(number, other)) return false;
    Own(number).next = isShort ? std::array{next, other, None, None} : std::array{other, None, None, None};
    Decide(number);
    return true;
}

}
