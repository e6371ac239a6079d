#include "traffic/driving/detours.h"

#include "city/terrain.h"

#include <algorithm>

using namespace city;

namespace traffic
{

bool Detours::IsClosed(const Guest& closure, const Driver& driver, float ahead) const
{
    return IsWithin(closure, PointOf(driver, driver.form.length / 2 + ahead), driver.form);
}

bool Detours::HasToLeave(const Driver& driver) const
{
    return std::ranges::any_of(closures, [&](const Guest& closure) { return IsClosed(closure, driver, 0); });
}

void Detours::HeedClosures(const Driver& driver, float reach, Wish& wish) const
{
    if (closures.empty() || HasToLeave(driver)) return;
    const Vector3 front = PointOf(driver, driver.form.length / 2);
    for (const Guest& closure : closures)
    {
        if (glm::distance(front, closure.position) > reach + closure.form.length) continue;
        for (float ahead = 1; ahead < std::min({reach, wish.room, 60.0f}); ahead += 1)
            if (IsClosed(closure, driver, ahead))
            {
                wish.room = ahead;
                wish.Heed(Follow(driver, ahead, 0), Reason::Player);
                break;
            }
    }
}

// A car that drives around something on the lane beside its own, the same way, frees what it has passed of its claim.
float Detours::FreedBy(const Claim& claim, int lane) const
{
    constexpr float Space = 3; // metres
    const Driver& driver = cars[claim.car];
    const bool isAlong = driver.lane != None && (LaneOf(lane).left == driver.lane || LaneOf(lane).right == driver.lane);
    return isAlong && driver.bow.IsThere() ? PlaceBeside(driver, lane) - driver.form.length / 2 - Space : 0;
}

// `gaveWayTo`: in the step before. Whoever has begun to brake for a car goes on to.
void Detours::HeedClaims(int number, int lane, float start, int gaveWayTo, Wish& wish)
{
    constexpr float Before = 1; // metres
    const Driver& driver = cars[number];
    for (const Claim& claim : claims[lane])
    {
        const float toGo = start + std::max(claim.from, FreedBy(claim, lane)) - Before;
        if (claim.car == number || cars[claim.car].goesAfter == number) continue;
        if (toGo <= -Before)
        {
            if (claim.isEnd && cars[claim.car].bow.IsThere() && driver.speed < DetourSearch::Standing)
                wish.Heed(StopAt(driver, 0), Reason::Front);
            continue;
        }
        const bool isLate =
            claim.car != gaveWayTo && driver.speed * driver.speed / 2 > DetourSearch::Gently * std::max(toGo, 0.1f);
        // In a junction, it would be in the way of those who are to make room.
        const bool wouldShut =
            LaneOf(driver.lane).junction != None && claim.from < driver.form.length + DetourSearch::Clears;
        if (!cars[claim.car].bow.IsThere() && (isLate || wouldShut)) continue;
        const float push = StopAt(driver, toGo);
        if (push < wish.push) Own(number).givesWayTo = claim.car;
        wish.Heed(push, Reason::Front);
    }
}

// ---- Around it

// With a siren, from close behind or beside it: that one goes first, unless it gets no further.
bool Detours::IsBeingPassed(const Driver& driver) const
{
    constexpr float Near = 10, Patience = 12; // metres, seconds
    return std::ranges::any_of(cars, [&](const Driver& urgent) {
        const float behind = driver.at - urgent.at;
        return urgent.isUrgent && urgent.lane == driver.lane && urgent.stood < Patience && behind < Near &&
               behind > -(urgent.form.length + driver.form.length) / 2;
    });
}

void Detours::GoRound(int number)
{
    constexpr float Room = 7, Far = 0.5f;     // metres
    constexpr float Sure = 12, Patience = 12; // seconds
    const Driver& driver = cars[number];
    const float begun = driver.at + driver.form.Steered() - driver.bow.start;
    const bool isBlocked =
        driver.reason == Reason::Player && driver.stood > DetourSearch::Stuck; // somebody has come there since
    if (driver.bow.IsThere() && begun > Far && isBlocked && driver.stood > Sure) Own(number).backs = begun;
    if (driver.bow.IsThere() && (begun > Far || !isBlocked)) return;
    End(number); // it has asked before
    if (!driver.isUrgent && IsBeingPassed(driver)) return;
    if (const auto toGo = guestRules.RoomForPlayer(driver); toGo && *toGo < -Far) Own(number).backs = -*toGo;
    constexpr float WithSiren = 5; // metres to where it gets past whoever has made way
    if (driver.isUrgent && driver.stood > 0 && sirenRules.WayPastPlayer(driver))
        Own(number).backs = std::max(driver.backs, WithSiren - driver.free);
    constexpr float ToPark = 6, Near = 15; // metres
    if (const Guest* player = Player();
        player && player->mayBackUp && glm::distance(player->position, PointOf(driver, 0)) < Near)
        Own(number).backs = std::max(
            {driver.backs, player->isInTheWay ? 0 : ToPark - driver.free, -guestRules.WayToSpot(driver, *player)});
    const auto obstacle = search.ObstacleAhead(driver);
    if (!obstacle) return;
    const bool asks = driver.stood > Patience;
    const Detour way = search.Find(number, *obstacle, asks);
    GoingRound& own = Own(number);
    own.goesAfter = way.goesAfter;
    if (way.bow.IsThere())
    {
        own.asksToPass = asks;
        if (way.isFree) own.bow = way.bow, own.goesAfter = None, own.backs = 0;
        for (const auto& [lane, claim] : way.claims) Own()[lane].push_back(claim);
        return;
    }
    const float missing = Room + driver.form.Longer() - obstacle->from;
    if (driver.reason == Reason::Player && missing > Far) own.backs = missing;
}

// So that it can turn out. The cars behind it make room.
float Detours::BackUp(int number)
{
    constexpr float Pace = 2, Near = 4, Least = 1; // metres per second, metres
    const Driver& driver = cars[number];
    float& backs = Own(number).backs;
    if (driver.speed > 0) backs = 0;
    const float tail = driver.at - driver.form.length / 2;
    // Those beside it, where a siren is to get past, aren't in its way.
    const auto isBeside = [&](int other) {
        return other != None &&
               std::abs(cars[other].pulled - driver.pulled) > (cars[other].form.width + driver.form.width) / 2;
    };
    int next = driver.ahead, behind = driver.behind;
    while (isBeside(next)) next = cars[next].ahead;
    while (isBeside(behind)) behind = cars[behind].behind;
    if (driver.speed == 0 && next != None)
        if (const Driver& ahead = cars[next];
            ahead.backs > 0 && ahead.at - ahead.form.length / 2 - driver.at - driver.form.length / 2 < Near)
            backs = ahead.backs;
    constexpr float Over = 1; // metre: else its tail would be in the other lane
    if (backs <= 0 || std::abs(driver.aside) > Over) return 0;
    float room = tail - Least;
    if (behind != None) room = std::min(room, tail - cars[behind].at - cars[behind].form.length / 2 - Least);
    for (const CrossingAhead& crossing : facts.crossings[driver.lane])
        if (crossing.stripes.from < tail) room = std::min(room, tail - crossing.stripes.to);
    for (const Guest& guest : guests)
        if (guest.place.lane == driver.lane && guest.place.distance < tail) // else it is beside the car
            room = std::min(room, tail - guest.place.distance - guest.form.length / 2 - 2 * Least);
    if (room <= 0) return 0;
    const float distance = std::min({Pace * Tick, backs, room});
    backs -= distance;
    return distance;
}

void Detours::End(int number)
{
    if (!cars[number].bow.IsThere() && !cars[number].asksToPass) return;
    Own(number).bow = {};
    Own(number).isHalting = false;
    Own(number).asksToPass = false;
    for (auto& lane : Own()) std::erase_if(lane, [&](const Claim& claim) { return claim.car == number; });
}

void Detours::OnNextLane(int number, float length)
{
    Own(number).bow.Shift(-length);
    Own(number).isHalting = false;
}

// ---- Bus stops lie beside the lane, too

void Detours::TurnIn(int number, const Bow& bow) { Own(number).bow = bow, Own(number).isHalting = true; }

void Detours::AskOut(int number)
{
    const Driver& driver = cars[number];
    std::vector<Claim>& all = Own()[driver.lane];
    if (driver.bow.IsThere() && !std::ranges::count(all, number, &Claim::car))
        all.push_back({number, driver.at - driver.form.length / 2, driver.bow.end});
}

}
