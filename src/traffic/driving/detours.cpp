#include "traffic/driving/detours.h"

#include "city/terrain.h"

#include <algorithm>

using namespace city;

namespace traffic
{

namespace
{
constexpr float Beside = 0.5f;   // metres between a car and what it passes
constexpr float Gently = 2;      // metres per second squared, for a car that asks to pass
constexpr float Clears = 2;      // metres behind a car that has left a junction
constexpr float Idle = 4;        // seconds until a car that stands there is passed
constexpr float Standing = 0.5f; // metres per second: as good as
}

float Bow::At(float distance) const
{
    if (!IsThere() || distance <= start || distance >= end) return 0;
    return right * Smooth(std::min(engine::InverseLerp(start, from, distance), engine::InverseLerp(end, to, distance)));
}

bool Detours::IsClosed(const Guest& closure, const Driver& driver, float ahead) const
{
    return IsWithin(closure, PointOf(driver, driver.form.length / 2 + ahead), driver.form);
}

bool View::IsWithin(const Guest& closure, Vector3 nose, const CarForm& form)
{
    const Vector3 to = nose - closure.position;
    return std::abs(glm::dot(to, closure.way)) < closure.form.length / 2 + 0.3f &&
           std::abs(glm::dot(to, RightOf(closure.way))) < (closure.form.width + form.width) / 2 && std::abs(to.y) < 3;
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
            if (claim.isEnd && cars[claim.car].bow.IsThere() && driver.speed < Standing)
                wish.Heed(StopAt(driver, 0), Reason::Front);
            continue;
        }
        const bool isLate = claim.car != gaveWayTo && driver.speed * driver.speed / 2 > Gently * std::max(toGo, 0.1f);
        // In a junction, it would be in the way of those who are to make room.
        const bool wouldShut = LaneOf(driver.lane).junction != None && claim.from < driver.form.length + Clears;
        if (!cars[claim.car].bow.IsThere() && (isLate || wouldShut)) continue;
        const float push = StopAt(driver, toGo);
        if (push < wish.push) Own(number).givesWayTo = claim.car;
        wish.Heed(push, Reason::Front);
    }
}

// Like a zip: the player, signalling where the lane is closed. One that doesn't come gets another turn after a few others.
void Detours::LetIn(const Driver& driver, Wish& wish) const
{
    constexpr float Waits = 12, Round = 18; // seconds
    const Guest* player = Player();
    if (!player || player->indicates == 0 || std::fmod(player->stood, Round) > Waits || !player->place) return;
    const Lane& lane = LaneOf(player->place.lane);
    if ((player->indicates < 0 ? lane.left : lane.right) != driver.lane || !IsClosedAhead(player->place)) return;
    const float there = facts.PlaceBeside(player->place.lane, player->place.distance, driver.lane);
    const float gap = there - player->form.length / 2 - driver.at - driver.form.length / 2;
    if (gap > 0.5f && driver.speed * driver.speed / 2 < Gently * gap)
        wish.Heed(Follow(driver, gap, player->speed), Reason::Front);
}

bool Detours::IsClosedAhead(const LanePlace& place) const
{
    constexpr float Soon = 60; // metres
    return std::ranges::any_of(guests, [&](const Guest& thing) {
        const float ahead = thing.place.distance - place.distance;
        return thing.isThing && thing.isInTheWay && thing.place.lane == place.lane && ahead > 0 && ahead < Soon;
    });
}

// ---- Around it

void Detours::GoRound(int number)
{
    constexpr float Room = 7, Far = 0.5f; // metres
    constexpr float Sure = 12;            // seconds
    const Driver& driver = cars[number];
    const float begun = driver.at + driver.form.Steered() - driver.bow.start;
    const bool isBlocked = driver.reason == Reason::Player && driver.stood > Idle; // somebody has come there since
    if (driver.bow.IsThere() && begun > Far && isBlocked && driver.stood > Sure) Own(number).backs = begun;
    if (driver.bow.IsThere() && (begun > Far || !isBlocked)) return;
    End(number); // it has asked before
    if (const auto toGo = withGuests.RoomForPlayer(driver); toGo && *toGo < -Far) Own(number).backs = -*toGo;
    constexpr float ToPark = 6, Near = 15; // metres
    if (const Guest* player = Player();
        player && player->mayBackUp && glm::distance(player->position, PointOf(driver, 0)) < Near)
        Own(number).backs = std::max(
            {driver.backs, player->isInTheWay ? 0 : ToPark - driver.free, -withGuests.WayToSpot(driver, *player)});
    const auto obstacle = ObstacleAhead(driver);
    if (!obstacle) return;
    const float half = driver.form.width / 2 + Beside;
    float ways[] = {obstacle->left - half, obstacle->right + half};
    // The shorter one first, and rather beside others than among those that come.
    constexpr float Rather = 2; // metres
    const Lane& lane = LaneOf(driver.lane);
    const bool hasOthersRight = lane.left == None && lane.right != None && !laneChanges.EndsSoon(driver, lane.right);
    if (ways[1] < -ways[0] + (hasOthersRight ? Rather : 0)) std::swap(ways[0], ways[1]);
    // From close behind it, the car is still turning as it passes the obstacle's corner, which then asks for more; and a long one
    // cuts bends.
    const float cuts = 1 + driver.form.Longer() / 10;
    for (const float late : {0.0f, 1.5f, 3.0f})
        for (const float more : {0.0f, 0.4f, 0.8f})
            for (const float right : ways)
                if (TryToGoRound(number, *obstacle, right + (right < 0 ? -more : more) * cuts, late) ||
                    driver.asksToPass)
                    return;
    const float missing = Room + driver.form.Longer() - obstacle->from;
    if (driver.reason == Reason::Player && missing > Far) Own(number).backs = missing;
}

// So that it can turn out. The cars behind it make room.
float Detours::BackUp(int number)
{
    constexpr float Pace = 2, Near = 4, Least = 1; // metres per second, metres
    const Driver& driver = cars[number];
    float& backs = Own(number).backs;
    if (driver.speed > 0) backs = 0;
    const float tail = driver.at - driver.form.length / 2;
    if (driver.speed == 0 && driver.ahead != None)
        if (const Driver& ahead = cars[driver.ahead];
            ahead.backs > 0 && ahead.at - ahead.form.length / 2 - driver.at - driver.form.length / 2 < Near)
            backs = ahead.backs;
    constexpr float Over = 1; // metre: else its tail would be in the other lane
    if (backs <= 0 || std::abs(driver.aside) > Over) return 0;
    float room = tail - Least;
    if (driver.behind != None)
        room = std::min(room, tail - cars[driver.behind].at - cars[driver.behind].form.length / 2 - Least);
    for (const CrossingAhead& crossing : facts.crossings[driver.lane])
        if (crossing.stripes.from < tail) room = std::min(room, tail - crossing.stripes.to);
    for (const Guest& guest : guests)
        if (guest.place.lane == driver.lane && guest.place.distance < driver.at)
            room = std::min(room, tail - guest.place.distance - guest.form.length / 2 - 2 * Least);
    if (room <= 0) return 0;
    const float distance = std::min({Pace * Tick, backs, room});
    backs -= distance;
    return distance;
}

// All that the car has to pass as one.
std::optional<Detours::Obstacle> Detours::ObstacleAhead(const Driver& driver) const
{
    constexpr float Road = 6, Between = 10;            // metres
    const float sight = driver.stood > Idle ? 60 : 40; // a waiting driver sees what is behind the junction
    std::vector<Obstacle> all;
    float next = sight; // metres to the next one that has to pass it, and goes first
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
            const float along = std::abs(glm::dot(way, guest.way)),
                        across = std::abs(glm::dot(RightOf(way), guest.way));
            const float length = (along * guest.form.length + across * guest.form.width) / 2;
            const float width = (across * guest.form.length + along * guest.form.width) / 2;
            const float at = start + near.distance;
            all.push_back({at - length, at + length, near.right - width, near.right + width});
        }
        for (int other = lane == driver.lane ? driver.ahead : lanes[lane].last; other != None;
             other = cars[other].ahead)
            if (const Driver& its = cars[other]; !its.isHeld && its.shaken == 0)
                next = its.bow.IsThere() ? next : std::min(next, start + its.at);
            else if (its.stood > Idle / 2)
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

// So many metres to the right, and so many later than where the obstacle begins.
Bow Detours::BowAround(const Driver& driver, const Obstacle& obstacle, float right, float late) const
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

// Whether a car that drives through a junction would meet this one there.
bool Detours::MeetsOthers(int number, const Bow& bow, int junction) const
{
    Driver round = cars[number];
    round.bow = bow;
    return std::ranges::any_of(junctions[junction].uses, [&](const Use& use) {
        return use.car != None && use.car != number && cars[use.car].speed > 0.5f &&
               atJunctions.Crosses(round, Never, use.way);
    });
}

// Where streets join at a small angle, a car that drives around something comes close to those who wait for it at the end of
// another lane: they do so farther back. False: one is on its way there.
bool Detours::ClaimEnds(int number, const Bow& bow, int way, float start, Claims& claims) const
{
    constexpr float Near = 2.5f, Step = 1, Before = 1; // metres
    Driver round = cars[number];
    round.bow = bow;
    const float front = round.at + round.form.length / 2;
    const float until = std::min(start + facts.Length(way), bow.end - front);
    bool isClear = true;
    for (int other : facts.roads.junctions[LaneOf(way).junction].ways)
    {
        const int lane = LaneOf(other).before[0];
        if (lane == LaneOf(way).before[0] || std::ranges::count(claims, lane, &Claims::value_type::first)) continue;
        const float length = facts.Length(lane);
        float from = length;
        for (float ahead = std::max(start, 0.0f); ahead < until; ahead += Step)
            if (const auto near = LaneOf(lane).line.NearestTo(PointOf(round, round.form.length / 2 + ahead));
                near.apart < Near)
                from = std::min(from, near.distance - Before);
        if (from == length) continue;
        claims.emplace_back(lane, Claim{number, from, length, true});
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

// Begins to, where the street is wide enough and stays free.
bool Detours::TryToGoRound(int number, const Obstacle& obstacle, float right, float late)
{
    constexpr float Farthest = 5.5f, Widest = 2.5f; // metres
    const float kerb = right > 0 ? 0.15f : 0.5f;    // beside the lane: behind it people walk
    constexpr float Speed = 3.5f, Patience = 12;    // metres per second, seconds
    const Driver& driver = cars[number];
    const Bow bow = BowAround(driver, obstacle, right, late);
    if (std::abs(right) > Farthest ||
        !std::ranges::all_of(guests, [&](const Guest& each) { return GetsPast(driver, bow, each); }))
        return false;
    const float front = driver.at + driver.form.length / 2, half = driver.form.width / 2;
    const float atLine = 12 + driver.form.Longer();
    const float seconds = (bow.end - front + driver.form.length) / Speed + 1;

    Claims claims;
    bool isFree = GetsPastCars(number, bow); // else some wait there, for a light maybe, and the next ones let it in
    constexpr float ToStand = 6;             // metres, before a junction
    for (const auto [lane, before, start] : Ahead(driver, bow.end - front + ToStand))
    {
        const float begins = front + start, from = std::max(bow.start, begins),
                    to = std::min(bow.end, begins + facts.Length(lane));
        if (LaneOf(lane).junction != None && start >= obstacle.to && IsRed(lane)) isFree = false; // it may be a queue
        if (from >= to) continue;
        if (LaneOf(lane).junction != None)
        {
            if (start < obstacle.to && start > atLine) return false; // it decides there
            isFree &= ClaimEnds(number, bow, lane, start, claims);
            isFree &= !MeetsOthers(number, bow, LaneOf(lane).junction);
            continue;
        }
        const float aside = bow.At(to < bow.from ? to : from > bow.to ? from : bow.from); // at most
        const Neighbour& beside = facts.Beside(lane, right < 0);
        const float edge = LaneOf(lane).width / 2 + kerb;
        if (std::abs(aside) + half > edge + (beside.lane == None ? 0 : LaneOf(beside.lane).width)) return false;
        if (beside.lane == None || std::abs(aside - beside.right) > half + Widest / 2 + Margin) continue;
        const float a = facts.PlaceBeside(lane, from - begins, beside.lane),
                    b = facts.PlaceBeside(lane, to - begins, beside.lane);
        const Claim claim{number, std::min(a, b), std::max(a, b)};
        isFree &= MayPass(beside.lane, claim, seconds);
        claims.emplace_back(beside.lane, claim);
    }
    Own(number).asksToPass = driver.stood > Patience;
    if (!isFree && !driver.asksToPass) return false;
    if (isFree) Own(number).bow = bow, Own(number).goesAfter = None, Own(number).backs = 0;
    for (const auto& [lane, claim] : claims) Own()[lane].push_back(claim);
    return isFree;
}

// All that stand. Of those that drive, the claims take care.
bool Detours::GetsPastCars(int number, const Bow& bow) const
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

Guest View::AsGuest(int car) const
{
    const Place place = PlaceOf(car);
    return {.position = place.position, .way = place.rotation * engine::Forward, .form = cars[car].form};
}

bool View::GetsPast(Driver driver, const Bow& bow, const Guest& guest) const
{
    driver.bow = bow;
    return GetsPast(driver, bow.end, guest);
}

// On its way, until its tail is so far along its lane.
bool View::GetsPast(Driver driver, float until, const Guest& guest) const
{
    constexpr float Step = 0.4f; // metres
    if (glm::distance(PointOf(driver, 0), guest.position) > until - driver.at + 8) return true;
    const float near = driver.form.length + guest.form.length;
    for (; driver.at < until + driver.form.length / 2; driver.at += Step)
        if (glm::distance(PointOf(driver, 0), guest.position) < near &&
            Touches(guest, PlaceOf(driver, 0), driver.form, Close))
            return false;
    return true;
}

// Whether it is free, and stays so for that time. After a long wait a car may ask another one to slow down.
bool Detours::MayPass(int lane, const Claim& part, float seconds)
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
        if (stopsForOthers(its) && its.stood > own.stood) Own(part.car).goesAfter = other;
        return other != own.goesAfter && lets(toGo, its.speed);
    };
    if (own.goesAfter != None && (cars[own.goesAfter].lane == None || cars[own.goesAfter].stood > Idle))
        Own(part.car).goesAfter = None;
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
                    if (part.from < use.length + Clears)
                        Own(part.car).goesAfter = use.car; // it would have to stop in the junction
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
bool Detours::WaitsLonger(int way, const Driver& than) const
{
    constexpr float Long = 8; // seconds
    int first = lanes[LaneOf(way).before[0]].last;
    while (first != None && cars[first].ahead != None) first = cars[first].ahead;
    const Lane& behind = LaneOf(LaneOf(way).next[0]);
    const bool isClosed = std::ranges::any_of(closures, [&](const Guest& closure) {
        return behind.line.NearestTo(closure.position).apart < behind.width / 2; // they wait for that
    });
    if (first == None || isClosed || IsRed(way) || atJunctions.IsExitJammed(way)) return false;
    const Driver& driver = cars[first];
    return driver.next[0] == way && driver.reason == Reason::Front && driver.stood > std::max(than.stood, Long);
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
