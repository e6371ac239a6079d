// On which lanes drivers are, and which ones they take next.

#include "traffic/driving/drivers.h"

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

void Drivers::PutOnLane(int number, int lane, float at)
{
    Driver& driver = cars[number];
    driver.lane = lane;
    driver.at = at;
    driver.behind = None;
    driver.ahead = lanes[lane].last;
    while (driver.ahead != None && cars[driver.ahead].at < at)
        driver.behind = driver.ahead, driver.ahead = cars[driver.ahead].ahead;
    if (driver.ahead != None) cars[driver.ahead].behind = number;
    (driver.behind != None ? cars[driver.behind].ahead : lanes[lane].last) = number;
    ++lanes[lane].count;
}

void Drivers::TakeOffLane(int number)
{
    const Driver& driver = cars[number];
    if (driver.ahead != None) cars[driver.ahead].behind = driver.behind;
    (driver.behind != None ? cars[driver.behind].ahead : lanes[driver.lane].last) = driver.ahead;
    --lanes[driver.lane].count;
}

void Drivers::DecideNext(int number)
{
    Driver& driver = cars[number];
    int lane = driver.lane;
    for (int& next : driver.next)
    {
        if (next == None && lane != None) next = Choose(driver, lane);
        lane = next;
    }
}

// Straight on more often than not, and rather where there is room.
int Drivers::Choose(const Driver& driver, int lane, int except)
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
        if (way.turn == Turn::Around || ways[i] == except || (except != None && IsShut(ways[i]))) continue;
        if (way.turn == Turn::Left && facts.roads.junctions[way.junction].isDirected)
            continue; // the policeman stands there
        const int out = way.next.empty() ? ways[i] : way.next[0];
        const float density = static_cast<float>(lanes[out].count) * 20 / (facts.Length(out) + 20);
        shares[i] = (way.turn == Turn::Straight ? 2.0f : 1.0f) / (0.15f + density * density);
        if (std::ranges::count(quiet, out) || IsClosedTo(driver, out, 0)) shares[i] *= 0.001f;
        if (LeadsBack(facts.roads, lane, out)) shares[i] *= 0.1f;
        all += shares[i];
    }
    float rest = all * static_cast<float>(chance.Below(10000)) / 10000;
    for (size_t i = 0; i < count; ++i)
        if (shares[i] > 0 && (rest -= shares[i]) <= 0) return ways[i];
    return except == None ? ways[0] : except;
}

bool View::IsBesideRoute(const Driver& driver, int lane) const
{
    const auto isOn = [&](int other) { return other != None && std::ranges::count(driver.route, other); };
    return isOn(LaneOf(lane).left) || isOn(LaneOf(lane).right);
}

// To where its route goes on: -1 to the left, 1 to the right; 0: it needn't, or can't.
int8_t View::SideOfRoute(const Driver& driver) const
{
    if (driver.route.empty()) return 0;
    const auto leadsOn = [&](int lane) {
        if (driver.route.back() == lane) return true;
        if (LaneOf(lane).left == driver.route.back() || LaneOf(lane).right == driver.route.back()) return false;
        return std::ranges::any_of(LaneOf(lane).next, [&](int way) {
            return std::ranges::count(driver.route, way) ||
                   (!LaneOf(way).next.empty() && IsBesideRoute(driver, LaneOf(way).next[0]));
        });
    };
    const Lane& lane = LaneOf(driver.lane);
    if (leadsOn(driver.lane)) return 0;
    for (const auto& [beside, side] : {std::pair(lane.left, -1), std::pair(lane.right, 1)})
        if (beside != None && leadsOn(beside) && !IsClosedTo(driver, beside, driver.at))
            return static_cast<int8_t>(side);
    return 0;
}

// The first before a junction, where the way ahead is jammed, or a car stands in it.
void Drivers::GoAnotherWay(int number)
{
    constexpr float Soon = 5, Long = 45, Short = 15; // seconds, metres
    Driver& driver = cars[number];
    if (driver.stood < Soon || !driver.route.empty() || driver.next[0] == None) return;
    if (driver.bow.IsThere() && driver.at + driver.form.length / 2 > driver.bow.start) return; // it is beside something
    // The tail may still be in the junction before.
    const int next = driver.next[0];
    const bool isShort = LaneOf(next).junction == None && facts.Length(next) < Short && lanes[next].count == 0;
    const int from = isShort ? next : driver.lane, way = isShort ? driver.next[1] : next;
    const bool canGetThere = driver.free > facts.Length(driver.lane) - driver.at;
    if (way == None || LaneOf(way).junction == None || driver.ahead != None || !canGetThere ||
        junctionRules.HasClaimed(number, way))
        return;
    if (driver.stood < Long && junctionRules.HasRoomBehind(number, way) && !IsShut(way)) return;
    const int other = Choose(driver, from, way);
    if (other == way || !junctionRules.HasRoomBehind(number, other)) return;
    detourRules.End(number);
    driver.next = isShort ? std::array{next, other, None, None} : std::array{other, None, None, None};
    DecideNext(number);
}

// Whether a car stands on a way through a junction, or right behind it.
bool View::IsShut(int way) const
{
    constexpr float Beside = 2.2f, Behind = 15; // metres
    const Lane& lane = LaneOf(way);
    return std::ranges::any_of(guests, [&](const Guest& guest) {
        if (!guest.isInTheWay) return false;
        if (!lane.next.empty() && guest.place.lane == lane.next[0]) return guest.place.distance < Behind;
        const auto near = lane.line.NearestTo(guest.position);
        return near.apart < Beside && std::abs(lane.line.At(near.distance).y - guest.position.y) < 3;
    });
}

void Drivers::Move(int number, float distance)
{
    Driver& driver = cars[number];
    driver.moved = distance;
    junctionRules.DriveOn(number, distance);
    driver.at += distance;
    if (driver.IsChanging() && driver.at - driver.form.length / 2 > driver.changeTo) changeRules.End(number);
    if (driver.bow.IsThere() && driver.at - driver.form.length / 2 > driver.bow.end) detourRules.End(number);
    if (driver.ahead != None && cars[driver.ahead].at < driver.at) // it has got past another car
    {
        TakeOffLane(number);
        PutOnLane(number, driver.lane, driver.at);
    }
    const float length = facts.Length(driver.lane);
    if (driver.at < length || driver.next[0] == None) return;
    TakeOffLane(number);
    driver.past = {driver.lane, driver.past[0]};
    const int lane = driver.next[0];
    driver.next = {driver.next[1], driver.next[2], driver.next[3], None};
    changeRules.OnNextLane(number);
    detourRules.OnNextLane(number, length);
    junctionRules.OnNextLane(number);
    stopRules.OnNextLane(number);
    PutOnLane(number, lane, driver.at - length);
    DecideNext(number);
}

}
