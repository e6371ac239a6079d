#include "traffic/driving/drivers.h"

#include "city/terrain.h"

#include <algorithm>

using namespace city;

namespace traffic
{

Drivers::Drivers(const RoadGraph& roads, uint64_t seed)
    : RoadState(roads), Rules(static_cast<RoadState&>(*this)), chance(seed)
{
}

int Drivers::Add(const CarForm& form, const LanePlace& place, float speed)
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
        RoadState::cars.emplace_back();
    }
    const int number = free.back();
    free.pop_back();
    RoadState::cars[number] = {};
    Own(number).form = form;
    Own(number).speed = speed;
    OrdersFor(number).hurry = 0.86f + 0.14f * static_cast<float>(chance.Below(100)) / 100;
    PutOnLane(number, place.lane, at);
    guestRules.GiveTurn(place);
    routeRules.Decide(number);
    return number;
}

void Drivers::Remove(int number)
{
    junctionRules.ReleaseAll(number);
    changeRules.End(number);
    detourRules.End(number);
    TakeOffLane(number);
    RoadState::cars[number] = {};
    free.push_back(number);
}

// ---- One step

void Drivers::Step(double now)
{
    RoadState::time = now;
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

// What it wants is the hardest of what the rules ask for; where two ask for the same, the first one is the reason. Two more orders
// matter: closed roads and guests are only looked for as far as the car ahead lets it come (wish.room), and whoever comes to a
// junction knows by then how near a guest stands (driver.free).
void Drivers::Drive(int number)
{
    const Driver& driver = cars[number];
    const float reach = 20 + driver.speed * 5;     // metres
    Wish wish = WishFor(number);                   // on a free road; with a siren near, at its edge
    changeRules.Heed(number, wish);                // those who come from the lane beside
    HeedCars(number, reach, wish);                 // those ahead
    detourRules.HeedClosures(driver, reach, wish); // closed roads
    guestRules.Heed(number, reach, wish);          // the player, and things in the street
    changeRules.LetIn(driver, wish);               // the player, whose lane ends
    changeRules.LetPast(driver, wish);             // the player, who has set off beside it
    HeedLanes(number, wish);                       // where its lane ends; lights, signs, and who goes first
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

    if (routeRules.GoAnotherWay(number)) detourRules.End(number);
}

void Drivers::Change(int number, int lane)
{
    junctionRules.ReleaseAll(number, cars[number].lane); // the car won't come there
    const float at = changeRules.Begin(number, lane);
    detourRules.End(number);
    TakeOffLane(number);
    PutOnLane(number, lane, at);
    changeRules.Arrive(number);
    guestRules.GiveTurn({lane, at});
    routeRules.DecideAnew(number);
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
    OnRoad& own = Own(number);
    const float before = own.speed;
    own.push = std::clamp(wish.push, -Hardest, std::max(own.push, 0.0f) + 0.6f); // no car starts with a jerk
    own.reason = wish.reason;
    own.speed = std::max(before + own.push * Tick, 0.0f);
    float distance = (before + own.speed) / 2 * Tick;
    if (const float most = std::max(wish.room - 0.4f, 0.0f); distance > most) distance = most, own.speed = most / Tick;
    own.stood = own.speed < 0.1f ? own.stood + Tick : 0;
    if (own.speed == 0) own.push = std::max(own.push, 0.0f);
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

// Up to the first junction before which it has to wait.
void Drivers::HeedLanes(int number, Wish& wish)
{
    const Driver& driver = cars[number];
    for (const auto [lane, before, start] : Ahead(driver, 30 + driver.speed * driver.speed / 4))
    {
        changeRules.HeedEnd(driver, lane, start, wish);
        if (LaneOf(lane).junction != None && !junctionRules.Heed(number, lane, before, start, wish)) return;
    }
}

// One has pulled aside, with or for a blue light; or a bus halts in its bay, where the next bus wants to go, too.
bool Drivers::GetsPastAside(const Driver& driver, const Driver& other) const
{
    if (other.bow.IsThere() && !other.isHalting) return false; // it comes back from the edge, around something
    const float axle = other.form.Steered();
    const float halts =
        other.isHalting && !driver.isBus ? std::min(other.bow.At(other.at - axle), other.bow.At(other.at + axle)) : 0;
    return other.pulled + halts - driver.pulled > (other.form.width + driver.form.width) / 2 + 0.25f;
}

// ---- What others see

void Drivers::Indicate(int number)
{
    const Driver& driver = cars[number];
    int8_t& indicates = Own(number).indicates;
    auto sideOf = [&](int way) {
        const Turn turn = LaneOf(way).turn;
        return static_cast<int8_t>(turn == Turn::Straight ? 0 : turn == Turn::Right ? 1 : -1);
    };
    const float toGo = facts.Length(driver.lane) - driver.at;
    if (LaneOf(driver.lane).junction != None)
        indicates = sideOf(driver.lane);
    else if (driver.IsChanging()) // 0: it lets the player go first, and shows it
        indicates = driver.stood > 0 && driver.reason == Reason::Player ? 0 : driver.aside > 0 ? -1 : 1;
    else if (driver.isHalting)
        indicates = driver.stood == 0 ? 1 : driver.stood > Stops::Halt - 3 ? -1 : 0;
    else if (driver.bow.IsThere() && driver.at < driver.bow.end)
        indicates = (driver.bow.right < 0) == (driver.at < driver.bow.from) ? -1 : 1;
    else if (driver.wantedSide != 0)
        indicates = driver.wantedSide;
    else
        indicates = driver.next[0] != None && toGo < 12 + std::max(driver.speed * 3.5f, 20.0f) ? sideOf(driver.next[0])
                                                                                               : static_cast<int8_t>(0);
}

// ---- Along the lanes

void Drivers::Move(int number, float distance)
{
    const Driver& driver = cars[number];
    OnRoad& own = Own(number);
    own.moved = distance;
    junctionRules.DriveOn(number, distance);
    own.at += distance;
    const float tail = own.at - own.form.length / 2;
    if (driver.IsChanging() && tail > driver.changeTo) changeRules.End(number);
    if (driver.bow.IsThere() && tail > driver.bow.end) detourRules.End(number);
    if (own.ahead != None && cars[own.ahead].at < own.at) // it has got past another car
    {
        TakeOffLane(number);
        PutOnLane(number, own.lane, own.at);
    }
    const float length = facts.Length(own.lane);
    if (own.at < length || driver.next[0] == None) return;
    TakeOffLane(number);
    const int lane = routeRules.DriveOn(number);
    changeRules.OnNextLane(number);
    detourRules.OnNextLane(number, length);
    junctionRules.OnNextLane(number);
    stopRules.OnNextLane(number);
    PutOnLane(number, lane, own.at - length);
    routeRules.Decide(number);
}

// The cars on a lane know those before and behind them.
void Drivers::PutOnLane(int number, int lane, float at)
{
    OnRoad& own = Own(number);
    Queue& queue = Own()[lane];
    own.lane = lane;
    own.at = at;
    own.behind = None;
    own.ahead = queue.last;
    while (own.ahead != None && cars[own.ahead].at < at) own.behind = own.ahead, own.ahead = cars[own.ahead].ahead;
    if (own.ahead != None) Own(own.ahead).behind = number;
    (own.behind != None ? Own(own.behind).ahead : queue.last) = number;
    ++queue.count;
}

void Drivers::TakeOffLane(int number)
{
    const OnRoad& own = Own(number);
    Queue& queue = Own()[own.lane];
    if (own.ahead != None) Own(own.ahead).behind = own.behind;
    (own.behind != None ? Own(own.behind).ahead : queue.last) = own.ahead;
    --queue.count;
}

}
