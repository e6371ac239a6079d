#include "traffic/driving/drivers.h"

#include "city/terrain.h"

#include <algorithm>

using namespace city;

namespace traffic
{

namespace
{
constexpr float Headway = 1.2f; // seconds behind the car ahead
constexpr float Space = 2;      // metres between cars that stand
constexpr float Braking = 2.2f; // metres per second squared, when all goes well
constexpr float Hardest = 8;    // the same, when it doesn't
constexpr float Halt = 8;       // seconds, of a bus at its stop
constexpr float Settled = 2;    // seconds after which a car that stands there stays
}

Drivers::Drivers(const RoadGraph& roads, uint64_t seed)
    : facts(roads), lanes(roads.lanes.size()), junctions(roads.junctions.size()), chance(seed)
{
}

int Drivers::Add(const CarForm& form, const LanePlace& place)
{
    const float half = form.length / 2, at = place.distance;
    if (!place || LaneOf(place.lane).junction != None || at < half || at > facts.Length(place.lane) - half) return None;
    if (LaneOf(place.lane).next.empty() && at > facts.Length(place.lane) - 80)
        return None; // too late to change to another
    for (int other = lanes[place.lane].last; other != None; other = cars[other].ahead)
        if (std::abs(cars[other].at - at) < half + cars[other].form.length / 2 + Space) return None;
    if (free.empty())
    {
        free.push_back(static_cast<int>(cars.size()));
        cars.emplace_back();
    }
    const int number = free.back();
    free.pop_back();
    Driver& driver = cars[number] = {.form = form};
    driver.hurry = 0.86f + 0.14f * static_cast<float>(chance.Below(100)) / 100;
    PutOnLane(number, place.lane, at);
    GiveTurn(place);
    DecideNext(number);
    return number;
}

void Drivers::Remove(int number)
{
    for (int way : cars[number].ways)
        if (way != None) Release(number, way);
    EndChange(number);
    EndBow(number);
    TakeOffLane(number);
    cars[number] = {};
    free.push_back(number);
}

void Drivers::SetRoute(int number, std::vector<int> route)
{
    Driver& driver = cars[number];
    driver.route = std::move(route);
    if (LaneOf(driver.lane).junction != None || std::ranges::count(driver.ways, None) < 2)
        return; // from the next lane on
    driver.next.fill(None);
    DecideNext(number);
}

// ---- One step

void Drivers::Step(double now)
{
    time = now;
    ++step;
    for (JunctionState& junction : junctions)
    {
        junction.approaches.clear();
        std::erase_if(junction.uses, [](const Use& use) { return use.car == None; });
    }
    if (crossings)
        for (CrossingUse& crossing : *crossings)
        {
            crossing.nextCar = CrossingUse::Nobody;
            crossing.carsTurn = std::max(crossing.carsTurn - Tick, 0.0f);
        }
    for (Guest& guest : guests) Announce(guest);
    for (int i = 0; i < std::ssize(cars); ++i)
        if (cars[i].lane != None) Announce(i, cars[i]);
    for (const Driver& driver : cars)
        if (driver.isUrgent && driver.lane != None) ClearTheWay(driver);
    for (int i = 0; i < std::ssize(cars); ++i)
        if (cars[i].lane != None) Drive(i);
}

void Drivers::Drive(int number)
{
    Driver& driver = cars[number];
    Wish wish = WishFor(driver);
    HeedCars(number, wish);
    HeedJunctions(number, wish);
    if (crossings) HeedPeople(driver, wish);
    if (driver.isBus) HeedBusStops(number, wish);
    if (!driver.isUrgent) HeedPayStops(driver, wish);
    for (float* left : {&driver.shaken, &driver.pushed}) *left = std::max(*left - Tick, 0.0f);
    if (driver.isHeld || driver.shaken > 0) wish.Heed(-Braking, Reason::Script);

    Obey(number, wish);
    BackUp(number);
    if ((step + number) % 10 == 0)
    {
        ThinkOfChange(number);
        constexpr float Near = 5; // metres
        const bool merges = LeftToMerge(driver, driver.lane, -driver.at - driver.form.length / 2) < Near;
        if (!merges && (driver.reason == Reason::Player || (driver.reason == Reason::Front && driver.stood > 2)))
            GoRound(number);
        else if (driver.asksToPass && !driver.bow.IsThere())
            EndBow(number);
        GoAnotherWay(number);
    }
    Indicate(driver);
}

// With a free road: what is allowed here, and where the next lane begins.
Drivers::Wish Drivers::WishFor(Driver& driver) const
{
    float limit =
        std::min(facts.LimitAt(driver.lane, driver.at) * driver.hurry, driver.topSpeed) * (0.7f + 0.3f * grip);
    const float left = std::max(facts.Length(driver.lane) - driver.at, 0.0f);
    constexpr float Quickly = 1.5f;
    if (HasToLeave(driver)) limit *= Quickly;
    if (driver.next[0] != None) limit = std::min(limit, EntrySpeed(driver, left));
    PullAside(driver, limit);
    constexpr float Carefully = 5; // metres per second, around something
    if (driver.bow.IsThere() && driver.at > driver.bow.start - 15) limit = std::min(limit, Carefully);
    if (driver.speed >= limit) return {std::max((limit - driver.speed) * 2, -3.0f)};
    return {driver.form.power * (1 - std::pow(driver.speed / limit, 4.0f))};
}

void Drivers::Obey(int number, const Wish& wish)
{
    Driver& driver = cars[number];
    const float before = driver.speed;
    driver.push = std::clamp(wish.push, -Hardest, std::max(driver.push, 0.0f) + 0.6f); // no car starts with a jerk
    driver.reason = wish.reason;
    driver.speed = std::max(before + driver.push * Tick, 0.0f);
    float distance = (before + driver.speed) / 2 * Tick;
    if (const float most = std::max(wish.room - 0.4f, 0.0f); distance > most)
        distance = most, driver.speed = most / Tick;
    driver.stood = driver.speed < 0.1f ? driver.stood + Tick : 0;
    if (driver.speed == 0) driver.push = std::max(driver.push, 0.0f);
    Move(number, distance);
}

// How fast one may be now, to be slow enough where the next lane begins.
float Drivers::EntrySpeed(const Driver& driver, float left) const
{
    constexpr float Looking = 5.5f; // metres per second, where a car may come that goes first
    float there = facts.LimitAt(driver.next[0], 0) * driver.hurry;
    const Rule rule = LaneOf(driver.lane).rule;
    if (rule == Rule::Yield || rule == Rule::RightFirst) there = std::min(there, Looking);
    return std::sqrt(there * there + 2 * 1.5f * left);
}

// Keeps a distance that grows with the speed, and with how much slower the other one is.
float Drivers::Follow(const Driver& driver, float gap, float speed) const
{
    const float closing = driver.speed * (driver.speed - speed) / (2 * std::sqrt(driver.form.power * Braking));
    const float wanted = Space + std::max(driver.speed * Headway + closing, 0.0f);
    const float share = wanted / std::max(gap, 0.1f);
    return driver.form.power * (1 - share * share);
}

// So that the car stands there. Begins late enough to brake firmly, and rolls where it isn't worth to speed up.
float Drivers::StopAt(const Driver& driver, float distance)
{
    if (distance < 0.1f) return -Hardest;
    const float needed = driver.speed * driver.speed / (2 * distance);
    if (needed > Braking * 0.8f) return -needed * 1.05f;
    const float soon = driver.speed * driver.speed / (2 * Braking * 0.8f) + driver.speed + 0.8f;
    return distance < soon ? 0 : Never;
}

void Drivers::StayBehind(const Driver& driver, float gap, float speed, Wish& wish) const
{
    wish.room = std::min(wish.room, gap);
    wish.Heed(Follow(driver, gap, speed), Reason::Front);
}

void Drivers::HeedCars(int number, Wish& wish)
{
    Driver& driver = cars[number];
    const float reach = 20 + driver.speed * 5;
    const int gaveWayTo = std::exchange(driver.givesWayTo, None);
    HeedChanges(number, wish);
    for (const auto [lane, before, start] : Ahead(driver, reach))
    {
        HeedClaims(number, lane, start, gaveWayTo, wish);
        HeedTails(number, lane, start, wish);
        int other = lane == driver.lane ? driver.ahead : lanes[lane].last;
        while (other != None && GetsPastAside(driver, cars[other])) other = cars[other].ahead;
        if (other == None) continue;
        StayBehind(driver, start + cars[other].at - cars[other].form.length / 2, cars[other].speed, wish);
        break;
    }
    HeedGuests(driver, reach, wish);
    LetIn(driver, wish);
    LetPast(driver, wish);
}

// One has pulled aside, with or for a blue light; or a bus halts in its bay, where the next bus wants to go, too.
bool Drivers::GetsPastAside(const Driver& driver, const Driver& other) const
{
    const float axle = other.form.Steered();
    const float halts =
        other.isHalting && !driver.isBus ? std::min(other.bow.At(other.at - axle), other.bow.At(other.at + axle)) : 0;
    return other.pulled + halts - driver.pulled > (other.form.width + driver.form.width) / 2 + 0.25f;
}

// A car that has left the same lane for another way through a junction can still be in front with its tail.
void Drivers::HeedTails(int number, int way, float start, Wish& wish) const
{
    if (LaneOf(way).junction == None) return;
    const Driver& driver = cars[number];
    for (const Use& use : junctions[LaneOf(way).junction].uses)
    {
        if (use.car == None || use.car == number || use.way == way) continue;
        const Meeting& meeting = facts.MeetingOf(use.way, way);
        const bool isAhead = use.rear + use.length / 2 > -start - driver.form.length / 2;
        if (meeting.isBranch && isAhead && use.rear < meeting.stretch.to)
            StayBehind(driver, start + use.rear, cars[use.car].speed, wish);
    }
}

// ---- People on foot

void Drivers::HeedPeople(const Driver& driver, Wish& wish)
{
    if (const int behind = driver.past[0]; behind != None) // where its tail may still be
        for (const CrossingAhead& left : facts.crossings[behind])
            if (facts.Length(behind) - left.stripes.to < driver.form.length / 2 - driver.at)
                (*crossings)[left.crossing].nextCar = 0;
    for (const auto [lane, before, start] : Ahead(driver, 60))
        for (const CrossingAhead& ahead : facts.crossings[lane])
        {
            const float toStripes = start + ahead.stripes.from;
            if (start + ahead.stripes.to + driver.form.length < 0) continue; // the car is past it
            CrossingUse& use = (*crossings)[ahead.crossing];
            if (toStripes <= 0)
            {
                use.nextCar = 0;
                continue;
            }
            const float toStop = start + ahead.stop > 0.1f ? start + ahead.stop : toStripes - 0.4f;
            const float needed = BrakingFor(toStop, driver.speed);
            const bool turns = before != None && LaneOf(before).turn != Turn::Straight;
            const bool letsGo = facts.roads.crossings[ahead.crossing].hasStripes || turns;
            if (use.HasPeople(ahead.metres.from, ahead.metres.to) && needed < Hardest)
            {
                wish.Heed(StopAt(driver, toStop), Reason::People);
                if (toStop < 2) AskForTurn(ahead.crossing, driver.stood, 1);
            }
            else if (driver.speed > 0.5f && (!letsGo || needed > 3.5f))
                use.nextCar = std::min(use.nextCar, toStripes / driver.speed);
        }
}

// Of many people, some wait until a few cars have gone: soon where they have no stripes, which is what `patience` is for.
void Drivers::AskForTurn(int crossing, float stood, float patience)
{
    constexpr float Turn = 6; // seconds
    const Crossing& place = facts.roads.crossings[crossing];
    constexpr float AtStripes = 8;
    if (stood > (place.hasStripes ? AtStripes : patience) && place.signal == None)
        (*crossings)[crossing].carsTurn = Turn;
}

// ---- Buses and blue lights

// It signals towards the kerb, and out again before it leaves. Where a queue would never end, somebody lets it out.
void Drivers::HeedBusStops(int number, Wish& wish)
{
    constexpr float Slope = 4, Signals = 25; // metres along the way for each to the side; before it turns in
    constexpr float Patience = 8;            // seconds
    Driver& driver = cars[number];
    if (std::ranges::count(quiet, driver.lane)) return; // there the player is to see another bus
    for (const LanePlace& stop : busStops)
    {
        const float left = stop.distance - driver.at;
        if (stop.lane != driver.lane || stop.distance <= driver.lastHalt || left < -1) continue;
        const float axle = driver.form.Steered(), from = stop.distance - axle, to = stop.distance + axle;
        const float turnsIn = from - stop.apart * Slope;
        const Bow bow{stop.apart, turnsIn, from, to, to + stop.apart * Slope};
        if (!driver.bow.IsThere() && !driver.IsChanging() && turnsIn > driver.at + axle &&
            turnsIn < driver.at + Signals)
        {
            const auto isInTheWay = [&](const Guest& guest) {
                return guest.stood > Settled && !GetsPast(driver, bow, guest);
            };
            if (std::ranges::any_of(guests, isInTheWay))
            {
                driver.lastHalt = stop.distance; // those who wait there take the next one
                continue;
            }
            driver.bow = bow, driver.isHalting = true;
        }
        wish.Heed(StopAt(driver, left), Reason::People);
        if (driver.stood < Halt || left > 3) continue;
        std::vector<Claim>& claims = lanes[driver.lane].claims;
        if (IsLetOut(driver))
            driver.lastHalt = stop.distance, driver.isHalting = false;
        else if (driver.bow.IsThere() && driver.stood > Halt + Patience &&
                 !std::ranges::count(claims, number, &Claim::car))
            claims.push_back({number, driver.at - driver.form.length / 2, bow.end});
    }
}

void Drivers::HeedPayStops(Driver& driver, Wish& wish) const
{
    constexpr float Pays = 3, Near = 3; // seconds, metres
    for (const LanePlace& stop : payStops)
    {
        const float left = stop.distance - driver.at;
        if (stop.lane != driver.lane || stop.distance <= driver.lastHalt || left < -Near) continue;
        wish.Heed(StopAt(driver, left), Reason::Sign);
        if (driver.stood > Pays && left < Near) driver.lastHalt = stop.distance;
    }
}

// Whoever comes from behind can stop for it, or is past; who stands already does so, if he leaves room before a bay: half out of it, the
// bus would be in everybody's way.
bool Drivers::IsLetOut(const Driver& bus) const
{
    constexpr float Gently = 2; // metres per second squared
    const float tail = bus.at - bus.form.length / 2, nose = bus.at + bus.form.length / 2;
    const auto lets = [&](float at, float length, float speed) {
        const float left = tail - at - length / 2;
        return at - length / 2 > nose || (left > 0 && speed * speed / (2 * left) < Gently);
    };
    for (int other = lanes[bus.lane].last; other != None; other = cars[other].ahead)
        if (&cars[other] != &bus && !lets(cars[other].at, cars[other].form.length, cars[other].speed)) return false;
    const bool isInBay = bus.bow.At(bus.at) > bus.form.width;
    const auto blocks = [&](const Guest& guest) {
        for (float ahead = 0; isInBay && ahead < bus.bow.end - bus.at; ahead += 1)
            if (Touches(guest, PlaceOf(bus, ahead), bus.form, 0)) return true;
        return false;
    };
    return std::ranges::none_of(guests, [&](const Guest& guest) {
        if (guest.stood > Settled) return blocks(guest);
        return guest.place.lane == bus.lane && !lets(guest.place.distance, guest.form.length, guest.speed);
    });
}

// ---- What others see

void Drivers::Indicate(Driver& driver) const
{
    auto sideOf = [&](int way) {
        const Turn turn = LaneOf(way).turn;
        return static_cast<int8_t>(turn == Turn::Straight ? 0 : turn == Turn::Right ? 1 : -1);
    };
    const float left = facts.Length(driver.lane) - driver.at;
    if (LaneOf(driver.lane).junction != None)
        driver.indicates = sideOf(driver.lane);
    else if (driver.IsChanging()) // 0: it lets the player go first, and shows it
        driver.indicates = driver.stood > 0 && driver.reason == Reason::Player ? 0 : driver.aside > 0 ? -1 : 1;
    else if (driver.isHalting)
        driver.indicates = driver.stood == 0 ? 1 : driver.stood > Halt - 3 ? -1 : 0;
    else if (driver.bow.IsThere() && driver.at < driver.bow.end)
        driver.indicates = (driver.bow.right < 0) == (driver.at < driver.bow.from) ? -1 : 1;
    else if (driver.wantedSide != 0)
        driver.indicates = driver.wantedSide;
    else
        driver.indicates = driver.next[0] != None && left < 12 + std::max(driver.speed * 3.5f, 20.0f)
                               ? sideOf(driver.next[0])
                               : static_cast<int8_t>(0);
}

// On the driver's way, so many metres before the middle of the car.
Vector3 Drivers::PointOf(const Driver& driver, float ahead) const
{
    float at = driver.at + ahead, right = driver.pulled + driver.bow.At(at);
    int lane = driver.lane;
    for (int past : driver.past)
        if (at < 0 && past != None) at += facts.Length(lane = past);
    for (int next : driver.next)
    {
        if (at <= facts.Length(lane) || next == None) break;
        at -= facts.Length(lane);
        lane = next;
    }
    const Vector3 point = LaneOf(lane).line.At(at);
    if (driver.IsChanging() && lane == driver.lane)
    {
        const float share = engine::InverseLerp(driver.changeFrom, driver.changeTo, at);
        right += driver.aside * (1 - Smooth(share));
    }
    return right == 0 ? point : point + RightOf(LaneOf(lane).line.WayAt(at)) * right;
}

Drivers::Place Drivers::PlaceOf(int number, float share) const
{
    return PlaceOf(cars[number], -cars[number].moved * (1 - share));
}

Drivers::Place Drivers::PlaceOf(const Driver& driver, float since) const
{
    const float axle = driver.form.Steered();
    const Vector3 front = PointOf(driver, since + axle), back = PointOf(driver, since - axle);
    const Vector3 ahead = PointOf(driver, since + axle + 1);
    constexpr float Slides = 0.15f, Most = 7; // seconds per metre; degrees that the tail is off the way
    const float steer = engine::SignedAngle(front - back, ahead - front, engine::Up);
    const float slide = engine::Clamp(steer * (1 - grip) * driver.speed * Slides, -Most, Most);
    return {(front + back) / 2.0f, engine::LookRotation(front - back) * engine::AngleAxis(slide, engine::Up), steer};
}

}
