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
}

Drivers::Drivers(const RoadGraph& roads, uint64_t seed)
    : RoadState(roads), View(static_cast<const RoadState&>(*this)), chance(seed)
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
    Driver& driver = cars[number] = {};
    driver.form = form;
    driver.hurry = 0.86f + 0.14f * static_cast<float>(chance.Below(100)) / 100;
    PutOnLane(number, place.lane, at);
    guestRules.GiveTurn(place);
    DecideNext(number);
    return number;
}

void Drivers::Remove(int number)
{
    junctionRules.ReleaseAll(number);
    changeRules.End(number);
    detourRules.End(number);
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
    junctionRules.Forget();
    crossingRules.Forget();
    for (Guest& guest : guests)
    {
        guestRules.LookAt(guest);
        if (const LanePlace place = junctionRules.Announce(guest))
            guestRules.LetWalk(guest, crossingRules.Announce(guest, place));
    }
    for (int i = 0; i < std::ssize(cars); ++i)
        if (cars[i].lane != None) junctionRules.Announce(i);
    for (const Driver& driver : cars)
        if (driver.isUrgent && driver.lane != None) sirenRules.ClearTheWay(driver);
    for (int i = 0; i < std::ssize(cars); ++i)
        if (cars[i].lane != None) Drive(i);
}

// What it wants is the hardest of what the rules ask for.
void Drivers::Drive(int number)
{
    const Driver& driver = cars[number];
    const float reach = 20 + driver.speed * 5;     // metres
    Wish wish = WishFor(number);                   // on a free road
    changeRules.Heed(number, wish);                // those who come from the lane beside
    HeedCars(number, reach, wish);                 // those ahead
    detourRules.HeedClosures(driver, reach, wish); // closed roads
    guestRules.Heed(number, reach, wish);          // the player, and things in the street
    detourRules.LetIn(driver, wish);               // the player, whose lane ends
    changeRules.LetPast(driver, wish);             // the player, who has set off beside it
    junctionRules.Heed(number, wish);              // lights, signs, and who goes first
    crossingRules.Heed(driver, wish);              // people on foot
    stopRules.Heed(number, wish);                  // bus stops and toll booths
    guestRules.Calm(number);
    if (driver.isHeld || driver.shaken > 0) wish.Heed(-Braking, Reason::Script);

    Obey(number, wish);
    if (const float back = detourRules.BackUp(number); back > 0) Move(number, -back);
    if ((step + number) % 10 == 0) LookAround(number);
    Indicate(number);
}

// Every second: whether another lane, or another way, is better.
void Drivers::LookAround(int number)
{
    const Driver& driver = cars[number];
    if (const int lane = changeRules.Think(number); lane != None) Change(number, lane);
    constexpr float Near = 5; // metres
    const bool merges = changeRules.WayToMerge(driver, driver.lane, -driver.at - driver.form.length / 2) < Near;
    if (!merges && (driver.reason == Reason::Player || (driver.reason == Reason::Front && driver.stood > 2)))
        detourRules.GoRound(number);
    else if (driver.asksToPass && !driver.bow.IsThere())
        detourRules.End(number);
    GoAnotherWay(number);
}

void Drivers::Change(int number, int lane)
{
    Driver& driver = cars[number];
    junctionRules.ReleaseAll(number, driver.lane); // the car won't come there
    changeRules.Leave(number);
    TakeOffLane(number);
    changeRules.Steer(driver, lane);
    detourRules.End(number);
    PutOnLane(number, lane, driver.at);
    changeRules.Arrive(number);
    guestRules.GiveTurn({lane, driver.at});
    driver.next.fill(None);
    DecideNext(number);
}

// With a free road: what is allowed here, and where the next lane begins.
Wish Drivers::WishFor(int number)
{
    const Driver& driver = cars[number];
    float limit =
        std::min(facts.LimitAt(driver.lane, driver.at) * driver.hurry, driver.topSpeed) * (0.7f + 0.3f * grip);
    const float toGo = std::max(facts.Length(driver.lane) - driver.at, 0.0f);
    constexpr float Quickly = 1.5f;
    if (detourRules.HasToLeave(driver)) limit *= Quickly;
    if (driver.next[0] != None) limit = std::min(limit, EntrySpeed(driver, toGo));
    sirenRules.PullAside(number, limit);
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
float Drivers::EntrySpeed(const Driver& driver, float toGo) const
{
    constexpr float Looking = 5.5f; // metres per second, where a car may come that goes first
    float there = facts.LimitAt(driver.next[0], 0) * driver.hurry;
    const Rule rule = LaneOf(driver.lane).rule;
    if (rule == Rule::Yield || rule == Rule::RightFirst) there = std::min(there, Looking);
    return std::sqrt(there * there + 2 * 1.5f * toGo);
}

// Keeps a distance that grows with the speed, and with how much slower the other one is.
float View::Follow(const Driver& driver, float gap, float speed)
{
    const float closing = driver.speed * (driver.speed - speed) / (2 * std::sqrt(driver.form.power * Braking));
    const float wanted = Space + std::max(driver.speed * Headway + closing, 0.0f);
    const float share = wanted / std::max(gap, 0.1f);
    return driver.form.power * (1 - share * share);
}

// So that the car stands there. Begins late enough to brake firmly, and rolls where it isn't worth to speed up.
float View::StopAt(const Driver& driver, float distance)
{
    if (distance < 0.1f) return -Hardest;
    const float needed = driver.speed * driver.speed / (2 * distance);
    if (needed > Braking * 0.8f) return -needed * 1.05f;
    const float soon = driver.speed * driver.speed / (2 * Braking * 0.8f) + driver.speed + 0.8f;
    return distance < soon ? 0 : Never;
}

void View::StayBehind(const Driver& driver, float gap, float speed, Wish& wish)
{
    wish.room = std::min(wish.room, gap);
    wish.Heed(Follow(driver, gap, speed), Reason::Front);
}

void Drivers::HeedCars(int number, float reach, Wish& wish)
{
    const Driver& driver = cars[number];
    const int gaveWayTo = detourRules.DecideAnew(number);
    for (const auto [lane, before, start] : Ahead(driver, reach))
    {
        detourRules.HeedClaims(number, lane, start, gaveWayTo, wish);
        junctionRules.HeedTails(number, lane, start, wish);
        int other = lane == driver.lane ? driver.ahead : lanes[lane].last;
        while (other != None && GetsPastAside(driver, cars[other])) other = cars[other].ahead;
        if (other == None) continue;
        StayBehind(driver, start + cars[other].at - cars[other].form.length / 2, cars[other].speed, wish);
        break;
    }
}

// One has pulled aside, with or for a blue light; or a bus halts in its bay, where the next bus wants to go, too.
bool Drivers::GetsPastAside(const Driver& driver, const Driver& other) const
{
    const float axle = other.form.Steered();
    const float halts =
        other.isHalting && !driver.isBus ? std::min(other.bow.At(other.at - axle), other.bow.At(other.at + axle)) : 0;
    return other.pulled + halts - driver.pulled > (other.form.width + driver.form.width) / 2 + 0.25f;
}

// ---- What others see

void Drivers::Indicate(int number)
{
    Driver& driver = cars[number];
    auto sideOf = [&](int way) {
        const Turn turn = LaneOf(way).turn;
        return static_cast<int8_t>(turn == Turn::Straight ? 0 : turn == Turn::Right ? 1 : -1);
    };
    const float toGo = facts.Length(driver.lane) - driver.at;
    if (LaneOf(driver.lane).junction != None)
        driver.indicates = sideOf(driver.lane);
    else if (driver.IsChanging()) // 0: it lets the player go first, and shows it
        driver.indicates = driver.stood > 0 && driver.reason == Reason::Player ? 0 : driver.aside > 0 ? -1 : 1;
    else if (driver.isHalting)
        driver.indicates = driver.stood == 0 ? 1 : driver.stood > Stops::Halt - 3 ? -1 : 0;
    else if (driver.bow.IsThere() && driver.at < driver.bow.end)
        driver.indicates = (driver.bow.right < 0) == (driver.at < driver.bow.from) ? -1 : 1;
    else if (driver.wantedSide != 0)
        driver.indicates = driver.wantedSide;
    else
        driver.indicates = driver.next[0] != None && toGo < 12 + std::max(driver.speed * 3.5f, 20.0f)
                               ? sideOf(driver.next[0])
                               : static_cast<int8_t>(0);
}

// On the driver's way, so many metres before the middle of the car.
Vector3 View::PointOf(const Driver& driver, float ahead) const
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

View::Place View::PlaceOf(int number, float share) const
{
    return PlaceOf(cars[number], -cars[number].moved * (1 - share));
}

View::Place View::PlaceOf(const Driver& driver, float since) const
{
    const float axle = driver.form.Steered();
    const Vector3 front = PointOf(driver, since + axle), back = PointOf(driver, since - axle);
    const Vector3 ahead = PointOf(driver, since + axle + 1);
    constexpr float Slides = 0.15f, Most = 7; // seconds per metre; degrees that the tail is off the way
    const float steer = engine::SignedAngle(front - back, ahead - front, engine::Up);
    const float slide = engine::Clamp(steer * (1 - state.grip) * driver.speed * Slides, -Most, Most);
    return {(front + back) / 2.0f, engine::LookRotation(front - back) * engine::AngleAxis(slide, engine::Up), steer};
}

}
