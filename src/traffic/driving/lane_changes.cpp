#include "traffic/driving/lane_changes.h"

#include "city/terrain.h"

#include <algorithm>

using namespace city;

namespace traffic
{

namespace
{
constexpr float LaneEnd = 350;  // metres before the end of a lane that doesn't go on, from where all change to another
constexpr float SirenEnd = 120; // the same, with a siren: others make way for it to the right until then
constexpr float Least = 14;     // metres that a change takes
constexpr float SetsOff = 1.5f; // seconds: a player that stands for longer waits for others
}

// Metres along a lane to where a car has to change to the one beside it, since the lane ends, or something long closes it, such as
// a row of cones. Never: the lane goes on for a car whose front is at `from`, or it is too late.
float LaneChanges::MergingPoint(int lane, float from) const
{
    constexpr float Long = 10, ToStop = 35; // metres
    constexpr float Soonest = 26; // the same: closer behind a junction they go round it, else some would stop in there
    const Lane& its = LaneOf(lane);
    float point = its.next.empty() ? facts.Length(lane) - ToStop : Never;
    if (its.left == None && its.right == None) return point;
    for (const Guest& thing : guests)
        if (thing.isThing && thing.isInTheWay && thing.place.lane == lane && thing.form.length > Long)
            if (const float last = thing.place.distance - thing.form.length / 2 - Least - 1;
                last > std::max(from - 1, Soonest))
                point = std::min(point, last);
    return point;
}

// The lane beside a car's own, and not so much later that it is worth to change.
bool LaneChanges::EndsSoon(const Driver& driver, int lane) const
{
    constexpr float Worth = 50; // metres
    const float at = PlaceBeside(driver, lane), toGo = MergingPoint(lane, at) - at;
    const float own = MergingPoint(driver.lane, driver.at + driver.form.length / 2) - driver.at;
    return toGo < 2 * LaneEnd && toGo < own + Worth;
}

// Metres from the front of a car to that point. `start`: the same, to the beginning of the lane.
float LaneChanges::WayToMerge(const Driver& driver, int lane, float start) const
{
    const auto isClosed = [&](int beside) { return beside == None || IsClosedTo(driver, beside, -start); };
    const bool comesBack = !driver.route.empty() || (isClosed(LaneOf(lane).left) && isClosed(LaneOf(lane).right));
    if (comesBack && !LaneOf(lane).next.empty()) return Never; // it goes round the cones
    return start + MergingPoint(lane, -start);
}

void LaneChanges::HeedEnd(const Driver& driver, int lane, float start, Wish& wish) const
{
    if (const float toGo = WayToMerge(driver, lane, start); toGo != Never)
        wish.Heed(StopAt(driver, toGo), Reason::Front);
}

// All drive up to where their lane ends. There the first one is let in, and after it one from the other lane.
bool LaneChanges::IsItsTurn(const Driver& driver, float toGo) const
{
    constexpr float Zip = 60, Slow = 8; // metres, metres per second: farther off, and fast, there are gaps for all
    if (toGo > Zip && driver.speed > Slow) return true;
    const float front = driver.at + driver.form.length / 2;
    const auto isBetween = [&](float at) { return at > driver.at && at < front + toGo + Least; };
    return (driver.ahead == None || !isBetween(cars[driver.ahead].at)) &&
           std::ranges::none_of(guests, [&](const Guest& guest) {
               return guest.place.lane == driver.lane && !guest.isInTheWay && isBetween(guest.place.distance);
           });
}

int LaneChanges::Think(int number)
{
    const Driver& driver = cars[number];
    ChangingLanes& own = Own(number);
    const Lane& lane = LaneOf(driver.lane);
    // Somebody has come there since: from its old lane it may get round.
    constexpr float Patience = 4; // seconds
    const bool hasHardlyBegun = driver.at + driver.form.length / 2 < (driver.changeFrom + driver.changeTo) / 2;
    if (driver.changesFrom != None && driver.reason == Reason::Player && driver.stood > Patience && hasHardlyBegun)
        return driver.changesFrom;
    if (driver.bow.IsThere() && driver.next[0] == None) // around something where its lane ends: it stays over there
    {
        const int beside = driver.bow.right < 0 ? lane.left : lane.right;
        const bool isOver = driver.at - driver.form.length / 2 > driver.bow.from || driver.stood > 1;
        return isOver ? beside : None;
    }
    const float toGo = facts.Length(driver.lane) - driver.at;
    const float toMerge = WayToMerge(driver, driver.lane, -driver.at - driver.form.length / 2);
    const float reach = driver.isUrgent ? SirenEnd : LaneEnd;
    const bool mustChange = toMerge < reach || IsClosedTo(driver, driver.lane, driver.at) || SideOfRoute(driver) != 0;
    const float needed = mustChange ? 0.0f : 55.0f;
    const bool merges = toMerge < reach;
    // It may have come over just before that was closed: then it stands there for good, unless it turns back.
    const bool isBusy = driver.IsChanging() && (!merges || driver.stood == 0);
    if ((lane.left == None && lane.right == None) || lane.junction != None || isBusy || driver.bow.IsThere() ||
        driver.at < 12 || toGo < needed || (merges && !IsItsTurn(driver, toMerge)))
    {
        own.wantedSide = 0;
        return None;
    }
    if (driver.wantedSide != 0)
    {
        const int beside = driver.wantedSide < 0 ? lane.left : lane.right;
        own.wantedFor += 10 * Tick;
        if (driver.wantedFor > (merges ? 0.5f : 1.5f) && CanChange(driver, beside)) return beside;
        if (mustChange)
            AskForGap(number, beside);
        else if (driver.wantedFor > 8)
            own.wantedSide = 0;
        return None;
    }
    own.wantedFor = 0;
    own.wantedSide = WantedSide(driver, mustChange);
    return None;
}

int8_t LaneChanges::WantedSide(const Driver& driver, bool mustChange)
{
    const Lane& lane = LaneOf(driver.lane);
    const float limit = facts.LimitAt(driver.lane, driver.at) * driver.hurry;
    // With a siren it stays behind the player's car, which is to make way.
    const bool isHeldUp = driver.reason == Reason::Front || (driver.reason == Reason::Player && !driver.isUrgent);
    const bool isSlowed = isHeldUp && driver.speed < limit * 0.75f;
    const bool isRightClosed =
        IsClosedTo(driver, lane.right, driver.at) || (lane.right != None && EndsSoon(driver, lane.right));
    const bool keepsLeft = driver.isUrgent && !mustChange;
    const int right = isRightClosed || keepsLeft ? None : lane.right;
    if (const int8_t side = SideOfRoute(driver)) return side;
    if (driver.isBus && !mustChange) return right != None ? 1 : 0; // where its stops are, and the lanes of the buses
    if ((mustChange || isSlowed) && (lane.left != None || right != None)) return lane.left != None ? -1 : 1;
    return right != None && driver.route.empty() && chance.Below(12) == 0 ? 1 : 0;
}

// Metres.
float LaneChanges::WayOfChange(const Driver& driver) const { return std::max(driver.speed * 3, Least); }

bool LaneChanges::CanChange(const Driver& driver, int lane) const
{
    constexpr float Touch = 1.2f; // metres
    const float at = PlaceBeside(driver, lane), half = driver.form.length / 2;
    const float way = WayOfChange(driver);
    if (at + way + half + 2 > facts.Length(lane)) return false;
    if (EndsSoon(driver, lane)) return false;
    const bool isMerging = MergingPoint(driver.lane, driver.at + half) != Never;
    if (driver.ahead != None)
        if (const Driver& old = cars[driver.ahead];
            old.at - old.form.length / 2 - driver.at - half < way * 0.6f + 1 - old.speed)
            return false;
    for (int other = lanes[lane].last; other != None; other = cars[other].ahead)
    {
        const Driver& its = cars[other];
        const float apart = std::abs(its.at - at) - half - its.form.length / 2;
        const float closing = std::max(its.at < at ? its.speed - driver.speed : driver.speed - its.speed, 0.0f);
        if (apart < (isMerging ? Touch : 4.0f) + std::min(driver.speed, its.speed) * 0.7f + closing * 3) return false;
    }
    return claims[lane].empty() && GuestsLetIn(driver, lane);
}

bool LaneChanges::GuestsLetIn(const Driver& driver, int lane) const
{
    const float at = PlaceBeside(driver, lane), half = driver.form.length / 2, way = WayOfChange(driver);
    const bool isMerging = MergingPoint(driver.lane, driver.at + half) != Never;
    return std::ranges::none_of(guests, [&](const Guest& guest) {
        const float apart = guest.place.distance - (guest.place.lane == lane ? at : driver.at);
        const float reach = guest.form.length / 2;
        if (PullsOutBehind(guest, driver)) return true;
        if (guest.stood > SetsOff && !GetsInBeside(guest, driver, lane))
            return true; // it may stand across, or against the way
        if (guest.place.lane != lane && guest.place.lane != driver.lane) return false;
        if (isMerging && guest.hasTurn > 0 && guest.place.lane == lane && apart < 0) return true;
        if (isMerging && guest.stood > SetsOff) return false; // it may wait for this one
        if (guest.place.lane == driver.lane) // the tail stays behind it for a while, as behind another car
            return apart > -reach && apart - reach - half < way * 0.6f + 1 - guest.speed;
        return std::abs(apart) < 12 + std::abs(guest.speed - driver.speed) * 3;
    });
}

bool LaneChanges::GetsInBeside(const Guest& guest, const Driver& driver, int lane) const
{
    Driver over = Over(driver, lane);
    over.bow = {};
    return GetsPast(over, over.changeTo, guest);
}

// As it begins to change, from where it is.
Driver LaneChanges::Over(Driver driver, int lane) const
{
    const float at = PlaceBeside(driver, lane);
    const float over =
        engine::InverseLerp(driver.changeFrom, driver.changeTo, driver.at); // of a change that it gives up
    driver.aside = LaneOf(lane).line.NearestTo(LaneOf(driver.lane).line.At(driver.at)).right +
                   driver.bow.At(driver.at) + driver.aside * (1 - Smooth(over));
    driver.lane = lane;
    driver.at = at;
    driver.changeFrom = at + driver.form.length / 2; // so that nothing of it moves at once
    driver.changeTo = driver.changeFrom + WayOfChange(driver);
    return driver;
}

// The player is on the way to the lane beside already.
bool LaneChanges::PullsOutBehind(const Guest& guest, const Driver& driver)
{
    constexpr float Near = 15, Out = 0.5f; // metres behind, and from the middle of the lane
    const float behind = driver.at - guest.place.distance;
    const bool isPlayer = !guest.isThing && guest.speed > 1; // and doesn't just stand there
    return isPlayer && guest.place.lane == driver.lane && guest.place.apart > Out && behind > 0 && behind < Near;
}

// Where a lane ends, the first one that can do so lets this car in.
void LaneChanges::AskForGap(int number, int lane)
{
    const Driver& driver = cars[number];
    const float at = PlaceBeside(driver, lane);
    int kind = None;
    for (int other = lanes[lane].last; other != None && cars[other].at < at - driver.form.length;
         other = cars[other].ahead)
        if (!cars[other].hasLetIn &&
            cars[other].speed * cars[other].speed / 4 < at - cars[other].at - driver.form.length)
            kind = other;
    if (kind != None) Own(kind).alsoBehind = number;
}

float LaneChanges::Begin(int number, int lane)
{
    const Driver over = Over(cars[number], lane);
    if (over.changesFrom != None) std::erase(Own()[over.changesFrom], number);
    Own()[cars[number].lane].push_back(number);
    Own(number) = over;
    Own(number).changesFrom = cars[number].lane;
    return over.at;
}

void LaneChanges::Arrive(int number)
{
    if (const int behind = cars[number].behind; behind != None) Own(behind).hasLetIn = true;
    Own(number).alsoBehind = None;
    Own(number).wantedSide = 0;
}

void LaneChanges::End(int number)
{
    ChangingLanes& own = Own(number);
    if (own.changesFrom != None) std::erase(Own()[own.changesFrom], number);
    own.changesFrom = None;
    own.aside = 0;
}

void LaneChanges::OnNextLane(int number)
{
    End(number);
    Own(number) = {};
}

// A car that is leaving its lane still has its tail there, and one that is let in soon will.
void LaneChanges::Heed(int number, Wish& wish)
{
    const Driver& driver = cars[number];
    const float start = -driver.at - driver.form.length / 2; // from the front to the beginning of the lane
    for (int other : Own()[driver.lane])
        if (const float at = PlaceBeside(cars[other], driver.lane); at > driver.at && other != number)
            StayBehind(driver, start + at - cars[other].form.length / 2, cars[other].speed, wish);
    if (driver.alsoBehind == None) return;
    const Driver& other = cars[driver.alsoBehind];
    const Lane& lane = LaneOf(driver.lane);
    const bool isBeside = other.lane != None && (lane.left == other.lane || lane.right == other.lane);
    const float space = isBeside ? start + PlaceBeside(other, driver.lane) - other.form.length / 2 : 0;
    // Else it comes after this one.
    if (other.wantedSide != 0 && other.reason != Reason::Player && space > 1.3f && GuestsLetIn(other, driver.lane))
        StayBehind(driver, space, other.speed, wish);
    else
        Own(number).alsoBehind = None;
}

// Like a zip: the player, signalling where the lane is closed. One that doesn't come gets another turn after a few others.
void LaneChanges::LetIn(const Driver& driver, Wish& wish) const
{
    constexpr float Waits = 12, Round = 18, Gently = 2; // seconds, metres per second squared
    const Guest* player = Player();
    if (!player || player->indicates == 0 || std::fmod(player->stood, Round) > Waits || !player->place) return;
    const Lane& lane = LaneOf(player->place.lane);
    if ((player->indicates < 0 ? lane.left : lane.right) != driver.lane || !IsClosedAhead(player->place)) return;
    const float there = facts.PlaceBeside(player->place.lane, player->place.distance, driver.lane);
    const float gap = there - player->form.length / 2 - driver.at - driver.form.length / 2;
    if (gap > 0.5f && driver.speed * driver.speed / 2 < Gently * gap)
        wish.Heed(Follow(driver, gap, player->speed), Reason::Front);
}

bool LaneChanges::IsClosedAhead(const LanePlace& place) const
{
    constexpr float Soon = 60; // metres
    return std::ranges::any_of(guests, [&](const Guest& thing) {
        const float ahead = thing.place.distance - place.distance;
        return thing.isThing && thing.isInTheWay && thing.place.lane == place.lane && ahead > 0 && ahead < Soon;
    });
}

// The player beside it, on the lane to which it comes, has set off too, and goes first while there is room.
void LaneChanges::LetPast(const Driver& driver, Wish& wish) const
{
    constexpr float Slow = 5;      // metres per second: faster, both have seen each other
    constexpr float Firmly = 3.5f; // metres per second squared
    const Guest* player = driver.IsChanging() && driver.speed < Slow ? Player() : nullptr;
    if (!player || player->place.lane != driver.lane || player->stood > SetsOff) return;
    const float front = driver.at + driver.form.length / 2, apart = player->place.distance - driver.at;
    const float share = engine::InverseLerp(driver.changeFrom, driver.changeTo, front);
    const bool isBeside = std::abs(apart) < (driver.form.length + player->form.length) / 2;
    const bool isOut = std::abs(driver.aside) * (1 - Smooth(share)) > (driver.form.width + player->form.width) / 2;
    if (isBeside && isOut) wish.Heed(-Firmly, Reason::Player);
}

}
