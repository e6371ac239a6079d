#include "traffic/driving/detour_search.h"

#include "city/terrain.h"

#include <algorithm>

using namespace city;

namespace traffic
{

namespace
{
constexpr float Beside = 0.5f; // metres between a car and what it passes
}

// All that the car has to pass as one.
std::optional<DetourSearch::Obstacle> DetourSearch::ObstacleAhead(const Driver& driver) const
{
    constexpr float Road = 6, Between = 10;             // metres
    const float sight = driver.stood > Stuck ? 60 : 40; // a waiting driver sees what is behind the junction
    std::vector<Obstacle> all;
    // Metres to the next one that has to pass it, and goes first; or to where it has to change lanes instead.
    float next = std::min(sight, changeRules.WayToMerge(driver, driver.lane, -driver.at - driver.form.length / 2));
    for (const auto [lane, before, start] : Ahead(driver, sight))
    {
        const Curve& line = LaneOf(lane).line;
        for (const Guest& guest : guests)
        {
            if (!guest.isInTheWay) continue;
            const auto near = line.NearestTo(guest.position);
            const Vector3 way = line.WayAt(near.distance), to = guest.position - line.At(near.distance);
            constexpr float AtEnd = 1; // metres
            if (near.apart > Road || std::abs(glm::dot(to, way)) > AtEnd || std::abs(to.y) > 3) continue;
            const float length = HalfAlong(guest, way), width = HalfAlong(guest, RightOf(way));
            const float at = start + near.distance;
            all.push_back({at - length, at + length, near.right - width, near.right + width});
        }
        for (int other = lane == driver.lane ? driver.ahead : lanes[lane].last; other != None;
             other = cars[other].ahead)
            if (const Driver& its = cars[other]; driver.isUrgent && its.makesWay > 0 && !its.bow.IsThere())
                continue; // it has made way
            else if (!its.isHeld && its.shaken == 0)
                next = its.bow.IsThere() ? next : std::min(next, start + its.at);
            else if (its.stood > Stuck / 2)
                all.push_back({start + its.at - its.form.length / 2, start + its.at + its.form.length / 2,
                               its.pulled - its.form.width / 2, its.pulled + its.form.width / 2});
    }
    std::erase_if(all, [](const Obstacle& each) { return each.from < 0; });
    std::ranges::sort(all, {}, &Obstacle::from);
    const float half = driver.form.width / 2 + Beside;
    const auto first =
        std::ranges::find_if(all, [&](const Obstacle& each) { return each.left < half && each.right > -half; });
    if (first == all.end() || first->from > next) return {};
    Obstacle one = *first;
    for (const Obstacle& each : all)
        if (each.from < one.to + Between && each.to > one.from - Between)
            one = {std::min(one.from, each.from), std::max(one.to, each.to), std::min(one.left, each.left),
                   std::max(one.right, each.right)};
    return one;
}

Detour DetourSearch::Find(int number, const Obstacle& obstacle, bool mayAsk) const
{
    const Driver& driver = cars[number];
    const float half = driver.form.width / 2 + Beside;
    float ways[] = {obstacle.left - half, obstacle.right + half};
    // The shorter one first, and rather beside others than among those that come.
    constexpr float Rather = 2; // metres
    const Lane& lane = LaneOf(driver.lane);
    const bool hasOthersRight = lane.left == None && lane.right != None && !changeRules.EndsSoon(driver, lane.right);
    if (ways[1] < -ways[0] + (hasOthersRight ? Rather : 0)) std::swap(ways[0], ways[1]);
    // From close behind it, the car is still turning as it passes the obstacle's corner, which then asks for more; and a long one
    // cuts bends.
    const float cuts = 1 + driver.form.Longer() / 10;
    Detour way{.goesAfter = driver.goesAfter};
    for (const float late : {0.0f, 1.5f, 3.0f})
        for (const float more : {0.0f, 0.4f, 0.8f})
            for (const float right : ways)
                if (Fits(number, obstacle, right + (right < 0 ? -more : more) * cuts, late, way) &&
                    (way.isFree || mayAsk))
                    return way;
    return {.goesAfter = way.goesAfter};
}

// So many metres to the right, and so many later than where the obstacle begins.
Bow DetourSearch::BowAround(const Driver& driver, const Obstacle& obstacle, float right, float late) const
{
    constexpr float Least = 4; // metres
    const float front = driver.at + driver.form.length / 2, ramp = std::clamp(std::abs(right) * 5, 5.0f, 15.0f);
    Bow bow{right, 0, front + obstacle.from + late, front + obstacle.to, front + obstacle.to + ramp};
    if (const float toGo = facts.Length(driver.lane) - bow.to; toGo > Least && toGo < ramp) // before the junction
        bow.end = facts.Length(driver.lane);
    bow.start = std::max(driver.at + driver.form.Steered(), bow.from - ramp);
    bow.from = std::max(bow.from, bow.start + Least);
    bow.to = std::max(bow.from, bow.to);
    return bow;
}

// False: the street is too narrow for that.
bool DetourSearch::Fits(int number, const Obstacle& obstacle, float right, float late, Detour& way) const
{
    constexpr float Farthest = 5.5f, Widest = 2.5f; // metres
    const float kerb = right > 0 ? 0.15f : 0.5f;    // beside the lane: behind it people walk
    constexpr float Speed = 3.5f;                   // metres per second
    const Driver& driver = cars[number];
    const Bow bow = BowAround(driver, obstacle, right, late);
    if (std::abs(right) > Farthest ||
        !std::ranges::all_of(guests, [&](const Guest& each) { return GetsPast(driver, bow, each); }))
        return false;
    const float front = driver.at + driver.form.length / 2, half = driver.form.width / 2;
    const float atLine = 12 + driver.form.Longer();
    const float seconds = (bow.end - front + driver.form.length) / Speed + 1;

    way = {.bow = bow, .goesAfter = way.goesAfter};
    way.isFree = GetsPastCars(number, bow); // else some wait there, for a light maybe, and the next ones let it in
    constexpr float ToStand = 6;            // metres, before a junction
    for (const auto [lane, before, start] : Ahead(driver, bow.end - front + ToStand))
    {
        const float begins = front + start, from = std::max(bow.start, begins),
                    to = std::min(bow.end, begins + facts.Length(lane));
        if (LaneOf(lane).junction != None && start >= obstacle.to && IsRed(lane))
            way.isFree = false; // it may be a queue
        if (from >= to) continue;
        if (LaneOf(lane).junction != None)
        {
            if (start < obstacle.to && start > atLine) return false; // it decides there
            way.isFree &= ClaimEnds(number, lane, start, way);
            way.isFree &= !MeetsOthers(number, bow, LaneOf(lane).junction);
            continue;
        }
        const float pulled = driver.isUrgent ? driver.pulled : 0; // others come back from the edge
        const float aside = pulled + bow.At(to < bow.from ? to : from > bow.to ? from : bow.from); // at most
        const Neighbour& beside = facts.Beside(lane, right < 0);
        const float edge = LaneOf(lane).width / 2 + kerb;
        if (std::abs(aside) + half > edge + (beside.lane == None ? 0 : LaneOf(beside.lane).width)) return false;
        if (beside.lane == None || std::abs(aside - beside.right) > half + Widest / 2 + Margin) continue;
        const float a = facts.PlaceBeside(lane, from - begins, beside.lane),
                    b = facts.PlaceBeside(lane, to - begins, beside.lane);
        const Claim claim{number, std::min(a, b), std::max(a, b)};
        way.isFree &= MayPass(beside.lane, claim, seconds, way.goesAfter);
        way.claims.emplace_back(beside.lane, claim);
    }
    return true;
}

// All that stand. Of those that drive, the claims take care.
bool DetourSearch::GetsPastCars(int number, const Bow& bow) const
{
    const Driver& driver = cars[number];
    for (int i = 0; i < std::ssize(cars); ++i)
    {
        const Driver& other = cars[i];
        if (i == number || other.lane == None || other.speed > 0.5f) continue;
        const Guest its = AsGuest(i);
        const bool isBehind = glm::dot(its.position - PointOf(driver, 0), PointOf(driver, 1) - PointOf(driver, 0)) < 0;
        if (!isBehind && !GetsPast(driver, bow, its)) return false;
    }
    return true;
}

// Whether a car that drives through a junction would meet this one there.
bool DetourSearch::MeetsOthers(int number, const Bow& bow, int junction) const
{
    Driver round = cars[number];
    round.bow = bow;
    return std::ranges::any_of(junctions[junction].uses, [&](const Use& use) {
        return use.car != None && use.car != number && cars[use.car].speed > 0.5f &&
               junctionRules.Crosses(round, Never, use.way);
    });
}

// Where streets join at a small angle, a car that drives around something comes close to those who wait for it at the end of
// another lane: they do so farther back. False: one is on its way there.
bool DetourSearch::ClaimEnds(int number, int way, float start, Detour& detour) const
{
    constexpr float Near = 2.5f, Step = 1, Before = 1; // metres
    Driver round = cars[number];
    round.bow = detour.bow;
    const float front = round.at + round.form.length / 2;
    const float until = std::min(start + facts.Length(way), round.bow.end - front);
    bool isClear = true;
    for (int other : facts.roads.junctions[LaneOf(way).junction].ways)
    {
        const int lane = LaneOf(other).before[0];
        if (lane == LaneOf(way).before[0] || std::ranges::count(detour.claims, lane, &std::pair<int, Claim>::first))
            continue;
        const float length = facts.Length(lane);
        float from = length;
        for (float ahead = std::max(start, 0.0f); ahead < until; ahead += Step)
            if (const auto near = LaneOf(lane).line.NearestTo(PointOf(round, round.form.length / 2 + ahead));
                near.apart < Near)
                from = std::min(from, near.distance - Before);
        if (from == length) continue;
        detour.claims.emplace_back(lane, Claim{number, from, length, true});
        // Of those that stand, it is known whether it gets past.
        for (int car = lanes[lane].last; car != None; car = cars[car].ahead)
        {
            const Driver& its = cars[car];
            const float toGo = from - its.at - its.form.length / 2;
            isClear &= its.speed < Standing || (toGo > 0 && its.speed * its.speed / (2 * toGo) < Gently);
        }
    }
    return isClear;
}

// Whether it is free, and stays so for that time. After a long wait a car may ask another one to slow down.
bool DetourSearch::MayPass(int lane, const Claim& part, float seconds, int& goesAfter) const
{
    constexpr float Long = 8; // seconds
    const Driver& own = cars[part.car];
    auto lets = [&](float toGo, float speed) {
        return toGo >= 0 && (speed * seconds < toGo || (own.stood > Long && speed * speed / (2 * toGo) < Gently));
    };
    // One that stops for a car behind this one would wait for good: that one can't drive first.
    auto stopsForOthers = [&](const Driver& its) {
        if (its.givesWayTo == None) return false;
        const Driver& served = cars[its.givesWayTo];
        return served.lane != own.lane || served.at >= own.at;
    };
    auto driverLets = [&](int other, float toGo) {
        const Driver& its = cars[other];
        if (stopsForOthers(its) && its.stood > own.stood) goesAfter = other;
        return other != goesAfter && lets(toGo, its.speed);
    };
    if (goesAfter != None && (cars[goesAfter].lane == None || cars[goesAfter].stood > Stuck)) goesAfter = None;
    for (int other = lanes[lane].last; other != None; other = cars[other].ahead)
    {
        const Driver& its = cars[other];
        if (its.at - its.form.length / 2 > part.to) break;
        if (!driverLets(other, part.from - its.at - its.form.length / 2)) return false;
    }
    for (int way : LaneOf(lane).before)
        if (LaneOf(way).junction != None && WaitsLonger(way, own)) return false;
    for (int way : LaneOf(lane).before)
        if (LaneOf(way).junction != None)
            for (const Use& use : junctions[LaneOf(way).junction].uses)
                if (use.way == way && use.car != None && use.car != part.car && cars[use.car].lane != lane)
                {
                    if (part.from < use.length + Clears) goesAfter = use.car; // it would have to stop in the junction
                    if (!driverLets(use.car, part.from + facts.Length(way) - use.rear - use.length)) return false;
                }
    return std::ranges::none_of(guests, [&](const Guest& guest) {
        constexpr float Near = 8; // metres
        if (LaneChanges::PullsOutBehind(guest, own)) return true;
        const float toGo = part.from - guest.place.distance - guest.form.length / 2;
        if (guest.place.lane != lane || guest.place.distance >= part.to) return false;
        if (guest.speed > 0.5f) return !lets(toGo, guest.speed);
        return !guest.isThing && guest.stood < Long && toGo < Near; // it may set off any moment
    });
}

// Whether a car has stood before a way through a junction for long, only since others drive around something behind it.
bool DetourSearch::WaitsLonger(int way, const Driver& than) const
{
    constexpr float Long = 8; // seconds
    int first = lanes[LaneOf(way).before[0]].last;
    while (first != None && cars[first].ahead != None) first = cars[first].ahead;
    const Lane& behind = LaneOf(LaneOf(way).next[0]);
    const bool isClosed = std::ranges::any_of(closures, [&](const Guest& closure) {
        return behind.line.NearestTo(closure.position).apart < behind.width / 2; // they wait for that
    });
    if (first == None || isClosed || IsRed(way) || junctionRules.IsExitJammed(way)) return false;
    const Driver& driver = cars[first];
    return driver.next[0] == way && driver.reason == Reason::Front && driver.stood > std::max(than.stood, Long);
}

}
