#include "traffic/driving/junctions.h"

#include <algorithm>

using namespace city;

namespace traffic
{

namespace
{
constexpr float Cycle = 45; // seconds, of lights
}

const Use* Junctions::UseOf(int number, int way) const
{
    const int junction = LaneOf(way).junction;
    if (junction == None) return nullptr;
    const auto& uses = junctions[junction].uses;
    const auto use = std::ranges::find_if(uses, [&](const Use& each) { return each.car == number && each.way == way; });
    return use == uses.end() ? nullptr : &*use;
}

void Junctions::Release(int number, int way)
{
    std::erase_if(Own()[LaneOf(way).junction].uses,
                  [&](const Use& use) { return use.car == number && use.way == way; });
    std::ranges::replace(Own(number).ways, way, None);
}

const Use& Junctions::Enter(int number, int way, float start, float until)
{
    const Driver& driver = cars[number];
    *std::ranges::find(Own(number).ways, None) = way;
    const bool isWide = driver.bow.IsOn(start + driver.at + driver.form.length / 2, facts.Length(way));
    auto& uses = Own()[LaneOf(way).junction].uses;
    uses.push_back({number, way, driver.form.length, -start - driver.form.length, until, isWide});
    return uses.back();
}

void Junctions::ReleaseAll(int number, int lane)
{
    for (int way : cars[number].ways)
        if (way != None && (lane == None || LaneOf(way).before[0] == lane)) Release(number, way);
}

void Junctions::DriveOn(int number, float distance)
{
    for (int way : cars[number].ways)
    {
        if (way == None) continue;
        auto& uses = Own()[LaneOf(way).junction].uses;
        const auto use =
            std::ranges::find_if(uses, [&](const Use& each) { return each.car == number && each.way == way; });
        if (use != uses.end() && (use->rear += distance) > facts.Length(way)) Release(number, way);
    }
}

// ---- Who comes

void Junctions::Forget()
{
    for (JunctionState& junction : Own())
    {
        junction.approaches.clear();
        std::erase_if(junction.uses, [](const Use& use) { return use.car == None; });
    }
}

void Junctions::Announce(int number)
{
    const Driver& driver = cars[number];
    for (const auto [lane, before, start] : Ahead(driver, std::max(driver.speed * 8, 15.0f)))
        if (LaneOf(lane).junction != None && lane != driver.lane)
            Own()[LaneOf(lane).junction].approaches.push_back({number, lane, start, driver.speed});
}

// Where the guest seems to drive; none where it stands in the way: they look where that is, and drive around it.
LanePlace Junctions::Announce(const Guest& guest)
{
    if (!guest.place || guest.isThing) return {};
    const Lane& lane = LaneOf(guest.place.lane);
    if (lane.junction != None && guest.isInTheWay) return {};
    const float half = guest.form.length / 2, toGo = lane.line.Length() - guest.place.distance - half;
    const bool waitsToTurn = guest.indicates < 0 && lane.rule == Rule::Free && guest.idle == 0;
    const LanePlace place = lane.junction != None ? SignalledPlace(guest) : guest.place;
    if (lane.junction != None)
        Own()[lane.junction].uses.insert(Own()[lane.junction].uses.begin(),
                                         {None, place.lane, guest.form.length, place.distance - half, Never});
    else if (guest.letIn > 0 ||
             ((guest.stood < SetsOffWithin || waitsToTurn || TurnsGreen(guest.place.lane, time - SetsOffWithin, time) ||
               TurnsGreen(guest.place.lane, time, time + SetsOffWithin)) &&
              SecondsFor(toGo, guest.speed, 2, facts.LimitAt(guest.place.lane, guest.place.distance)) < 8))
        // Others go ahead of a player's car that has stood for long, and not of one that has just set off.
        for (int way : lane.next)
            if (FitsSignal(guest, way))
                Own()[LaneOf(way).junction].approaches.push_back({None, way, toGo, guest.speed});
    return place;
}

bool Junctions::FitsSignal(const Guest& guest, int way) const
{
    return guest.indicates == 0 || (guest.indicates < 0) == (LaneOf(way).turn == Turn::Left);
}

// The ways through a junction lie on each other where they begin.
LanePlace Junctions::SignalledPlace(const Guest& guest) const
{
    constexpr float Apart = 1.5f; // metres
    if (FitsSignal(guest, guest.place.lane)) return guest.place;
    for (int way : LaneOf(LaneOf(guest.place.lane).before[0]).next)
        if (const auto near = LaneOf(way).line.NearestTo(guest.position);
            FitsSignal(guest, way) && near.apart < guest.place.apart + Apart)
            return {way, near.distance, near.apart};
    return guest.place;
}

// ---- One step

// A car that has left the same lane for another way through a junction can still be in front with its tail.
void Junctions::HeedTails(int number, int way, float start, Wish& wish) const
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

bool Junctions::Heed(int number, int way, int before, float start, Wish& wish)
{
    const Driver& driver = cars[number];
    const Use* use = UseOf(number, way);
    float back = -facts.WaitingPoint(way); // from the beginning of the way to where one waits for it
    if (before != None) back = std::max(back, facts.Length(before) - LaneOf(before).stopLine);
    constexpr float Stays = 2; // seconds: it can't get there, and keeps no other waiting
    if (use && start > 0 && start - back > 0.5f && driver.stood > Stays) Release(number, way), use = nullptr;
    // It came so fast that it couldn't stop before others: in their way, it would stand there for good.
    if (!use && driver.lane == way && std::ranges::count(driver.ways, None) > 0)
        use = &Enter(number, way, start, Never);
    const bool isPast = start - back < -0.3f, isOnIt = use && isPast;
    const float line = isPast ? start : start - back;

    if (line > driver.speed * driver.speed / 4 + driver.speed * 0.3f + 4) return true; // too early to decide
    const bool isWaiting = use && use->until != Never;
    const bool mustGo = use && BrakingFor(line, driver.speed) > Firm;
    if (!isWaiting && (isOnIt || mustGo)) return HeedEarlier(number, *use, start, wish);

    if (driver.stood > 0.8f && line < 2) Own(number).hasStopped = true;
    float until = Never;
    const Reason reason = MayEnter(number, way, start, line, isOnIt, until);
    if (reason == Reason::None && std::ranges::count(driver.ways, use ? way : None) > 0)
    {
        if (isWaiting && until == Never) // from now on it is in the way of others, and comes last
        {
            Release(number, way);
            use = nullptr;
        }
        if (!use) Enter(number, way, start, until);
        if (until == Never) return true;
        wish.Heed(StopAt(driver, start + until), Reason::Front);
        return false;
    }
    if (isOnIt)
        wish.Heed(StopAt(driver, start + use->until), reason);
    else
    {
        if (use) Release(number, way);
        wish.Heed(StopAt(driver, std::max(line - 0.4f, 0.0f)), reason == Reason::None ? Reason::Front : reason);
    }
    return false;
}

// A car that has claimed its way earlier may have had to stop on it.
bool Junctions::HeedEarlier(int number, const Use& own, float start, Wish& wish) const
{
    const Driver& driver = cars[number];
    bool isLater = false;
    for (const Use& use : junctions[LaneOf(own.way).junction].uses)
    {
        if (&use == &own)
        {
            if (driver.stood == 0) return true;
            isLater = true; // while it couldn't go on, others may have come in
            continue;
        }
        // Else two that come out of it side by side would wait for each other for good, and so would one that has driven around
        // something and one that lets others go first in the middle.
        if ((isLater || own.isWide) && Stands(use) &&
            ((isLater && !IsIn(use, own.way)) || GetsOutPast(use, own.way, start, driver)))
            continue;
        if (use.way == own.way || !IsInTheWay(use, own.way, start, driver, Never)) continue;
        const float toMeeting = start + facts.MeetingOf(own.way, use.way).stretch.from;
        if (toMeeting < 0) continue; // the car is there already
        wish.Heed(StopAt(driver, toMeeting - 0.3f), Reason::Front);
    }
    return true;
}

// What keeps a car before the line, whoever else comes.
Reason Junctions::StaysAtLine(int number, int way, float start, float line) const
{
    const Driver& driver = cars[number];
    const Lane& lane = LaneOf(way);
    const int before = lane.before[0];
    const Rule rule = LaneOf(before).rule;
    // Only the first car before the line decides.
    const int ahead = before == driver.lane ? driver.ahead : lanes[before].last;
    if (ahead != None && ahead != number && std::ranges::none_of(cars[ahead].ways, [&](int its) {
            return its != None && LaneOf(its).junction == lane.junction;
        }))
        return Reason::Front;
    if (rule == Rule::Lights && !driver.isUrgent)
    {
        const Signal signal = facts.roads.SignalAt(lane.junction, lane.signal, time);
        const bool isTooLate = signal == Signal::Yellow && BrakingFor(line, driver.speed) > Firm;
        if (signal != Signal::Green && !isTooLate) return Reason::Light;
    }
    if (rule == Rule::Stop && !driver.hasStopped && !driver.isUrgent) return Reason::Sign;
    if (!HasRoomBehind(number, way)) return IsShut(way, driver.form) ? Reason::Player : Reason::Front;
    if (!sirenRules.GetsPastPlayer(driver, lane.next[0]) &&
        driver.free < start + facts.Length(way) + driver.form.length)
        return Reason::Player;
    if (rule != Rule::Lights && !UseOf(number, way) && TurnsTowardsPeople(way)) return Reason::People;
    return Reason::None;
}

// A car that turns left would wait for them in the way of those from the front.
bool Junctions::TurnsTowardsPeople(int way) const
{
    const Lane& lane = LaneOf(way);
    return lane.turn == Turn::Left && !lane.next.empty() &&
           std::ranges::any_of(facts.crossings[lane.next[0]],
                               [&](const CrossingAhead& ahead) { return ahead.stop <= 0 && HasPeople(ahead); });
}

// Metres into a junction with lights, to where a car that turns left lets those from the front pass.
float Junctions::MiddleOf(int way) const
{
    constexpr float Wide = 2.2f; // metres: whoever learns to drive a lorry sways
    const float room = Player() && Player()->form.width > Wide ? 1.8f : 0.6f;
    const Lane& lane = LaneOf(way);
    float until = Never;
    for (int other : facts.roads.junctions[lane.junction].ways)
    {
        const Meeting& meeting = facts.MeetingOf(way, other);
        const bool crosses = other != way && !meeting.isBranch && meeting.stretch.IsThere();
        if (crosses && AreGreenTogether(LaneOf(other).signal, lane.signal))
            until = std::min(until, meeting.stretch.from - room);
    }
    return until;
}

// `until`: how far the car may go into it, where it has to let others go first there.
Reason Junctions::MayEnter(int number, int way, float start, float line, bool isOnIt, float& until) const
{
    if (!isOnIt)
        if (const Reason reason = StaysAtLine(number, way, start, line); reason != Reason::None) return reason;

    const Driver& driver = cars[number];
    const Lane& lane = LaneOf(way);
    const JunctionState& junction = junctions[lane.junction];
    const Use* own = UseOf(number, way);
    const bool isSure = own && own->until == Never;
    const bool isAtLights = LaneOf(lane.before[0]).rule == Rule::Lights;
    const bool letsWalk = !isSure && isAtLights && TurnsTowardsPeople(way);
    if (letsWalk || (!isSure && std::ranges::any_of(junction.approaches, [&](const Approach& other) {
            return other.car != number && GoesFirst(other, way, start, driver);
        })))
    {
        // To turn left at lights a car waits in the middle, else none would ever get round.
        const Reason reason = letsWalk ? Reason::People : Reason::Sign;
        if (isOnIt || !isAtLights || lane.turn != Turn::Left) return reason;
        until = MiddleOf(way);
        const bool isTaken = std::ranges::any_of(
            junction.uses, [&](const Use& use) { return use.way == way && use.car != number && use.rear < until; });
        if (until < 3 || isTaken || (letsWalk && until == Never)) return reason;
    }
    for (const Use& use : junction.uses)
    {
        if (&use == own && isSure) break; // later claims wait for this one
        if (&use == own || !IsInTheWay(use, way, start, driver, until)) continue;
        // In the middle, that one may wait for this one, such as a police car that has crossed at red.
        constexpr float Patience = 5; // seconds
        const bool goes = isOnIt && driver.stood > Patience && Stands(use) && GetsOutPast(use, way, start, driver);
        if (!goes) return Reason::Front;
    }
    return Reason::None;
}

bool Junctions::IsInTheWay(const Use& use, int way, float start, const Driver& driver, float until) const
{
    if (use.way == way) return false;
    const float begins = start + driver.at + driver.form.length / 2, ends = begins + facts.Length(way);
    const bool isWide = driver.bow.IsOn(begins, facts.Length(way));
    if (isWide && use.car != None && cars[use.car].stood > 2)
        return !GetsPast(driver, std::max(driver.bow.end, ends), AsGuest(use.car));
    // As far as they go: one that turns left may let this one go first, in the middle.
    if (use.car != None && (use.isWide || isWide))
        return (use.isWide && isWide) || (isWide ? Crosses(driver, start + until, use.way)
                                                 : Crosses(cars[use.car], use.until - use.rear - use.length, way));
    const Meeting &its = facts.MeetingOf(use.way, way), &own = facts.MeetingOf(way, use.way);
    // No car follows one that will wait in the middle, unless it gets past.
    if (own.isBranch) return use.until != Never && use.rear < its.stretch.to && use.rear > -start - driver.form.length;
    if (!own.stretch.IsThere() || !its.stretch.IsThere() || use.rear > its.stretch.to) return false;
    // A car that waits in the middle to turn left drives on before those come whose light is green next.
    const bool areTogether = AreGreenTogether(LaneOf(use.way).signal, LaneOf(way).signal);
    if (areTogether && (own.stretch.from > until || use.until < its.stretch.from)) return false;
    if (use.car == None && LetsPass(*Player(), its) && !IsIn(use, way)) return false;
    if (use.car != None && CantGoOn(cars[use.car]) && !IsIn(use, way)) return false;
    const float speed = use.car == None ? 0 : cars[use.car].speed;
    if (speed < 2) return true;
    // It may be gone in time.
    const float arrives = SecondsFor(start + own.stretch.from, driver.speed, driver.form.power, facts.LimitAt(way, 0));
    return (its.stretch.to - use.rear) / speed + 0.8f > arrives;
}

bool Junctions::Stands(const Use& use) const { return use.car != None && cars[use.car].speed < 0.5f; }

bool Junctions::GetsOutPast(const Use& use, int way, float start, const Driver& driver) const
{
    constexpr float Out = 10; // metres
    const float end = driver.at + start + driver.form.length / 2 + facts.Length(way);
    return GetsPast(driver, end + Out, AsGuest(use.car));
}

// Whether its car is already where the two ways meet.
bool Junctions::IsIn(const Use& use, int way) const
{
    constexpr float Before = 0.5f; // metres
    const LaneStretch& meeting = facts.MeetingOf(use.way, way).stretch;
    return use.rear + use.length + Before > meeting.from && use.rear < meeting.to;
}

// A player who stands in a junction, short of the way that others come on.
bool Junctions::LetsPass(const Guest& player, const Meeting& meeting)
{
    constexpr float Standing = 0.5f; // metres per second
    return player.speed < Standing && (meeting.yields || player.stood > SetsOffWithin);
}

// Another car stands right before it.
bool Junctions::CantGoOn(const Driver& driver)
{
    constexpr float Touch = 1, Sure = 2; // metres, seconds
    return driver.free < Touch && driver.stood > Sure && !driver.bow.IsThere();
}

// Whether a car that drives around something there, so many metres on, gets in the way of those on another one.
bool Junctions::Crosses(const Driver& driver, float reach, int way) const
{
    constexpr float Near = 2.5f, Sight = 40, Step = 1.5f; // metres
    const Curve& line = LaneOf(way).line;
    for (float ahead = -driver.form.length / 2; ahead < std::min(Sight, reach + driver.form.length / 2); ahead += Step)
        if (line.NearestTo(PointOf(driver, ahead)).apart < Near) return true;
    return false;
}

bool Junctions::GoesFirst(const Approach& other, int way, float start, const Driver& driver) const
{
    if (other.way == way) return false;
    const Meeting &own = facts.MeetingOf(way, other.way), &its = facts.MeetingOf(other.way, way);
    constexpr float Patience = 15; // seconds
    const bool isUrgent = other.car != None && cars[other.car].isUrgent && cars[other.car].stood < 3;
    if (isUrgent && !driver.isUrgent) return !own.isBranch && own.stretch.IsThere();
    if (other.car != None && cars[other.car].stood > 2)
    {
        const Driver& its = cars[other.car];
        if (its.reason == Reason::Player && !its.bow.IsThere()) return false; // it can't
        // A car that drives around something needs all the room, and would never get it.
        if (its.bow.IsThere() && its.ahead == None && its.stood > Patience && its.stood > driver.stood &&
            !own.isBranch && !IsRed(other.way))
            return true;
    }
    if (!own.yields && own.stretch.IsThere() && !own.isBranch && IsLetIn(other, start, driver)) return true;
    if (!own.yields || !own.stretch.IsThere() || driver.isUrgent) return false;
    // Two that let each other go first would stand for ever: the one that has waited longer goes, if it can.
    if (other.car != None && cars[other.car].stood > 2 && cars[other.car].reason != Reason::Light)
    {
        const Driver& its = cars[other.car];
        if (its.isHeld || its.stood < driver.stood || !HasRoomBehind(other.car, other.way)) return false;
    }
    const bool isPlayer = other.car == None; // keeps no claims, and may set off right at the green light
    const bool setsOff = isPlayer && TurnsGreen(LaneOf(other.way).before[0], time, time + SetsOffWithin);
    if (IsRed(other.way) && !setsOff && BrakingFor(other.distance, other.speed) < Firm) return false;
    // Into the same lane: the other one only has to stay behind it.
    constexpr float In = 2; // metres
    const bool merges = !isPlayer && LaneOf(way).next == LaneOf(other.way).next;
    const float until = merges ? std::min(own.stretch.from + In, own.stretch.to) : own.stretch.to;
    const float away =
        SecondsFor(start + until + driver.form.length, driver.speed, driver.form.power, facts.LimitAt(way, 0));
    // The player may step on it, and need not brake for a car that has lost patience. Where no signs stand he is to see that they wait.
    const float push = isPlayer ? 3.5f : 2, least = isPlayer ? 0.5f : -1;
    const float most = isPlayer && LaneOf(LaneOf(way).before[0]).rule == Rule::RightFirst ? 3.5f : 1.2f;
    const float comes = SecondsFor(other.distance + its.stretch.from, other.speed, push, facts.LimitAt(other.way, 0));
    constexpr float Calm = 4, Grows = 12; // seconds
    const float impatience = engine::Clamp01((driver.stood - Calm) / Grows);
    return comes < away + engine::Lerp(most, least, impatience);
}

// Where those that go first come one after the other, one of them stops for a car that has waited for long.
bool Junctions::IsLetIn(const Approach& other, float start, const Driver& by) const
{
    constexpr float Long = 15, Gently = 2.5f; // seconds, metres per second squared
    if (by.isUrgent || BrakingFor(start, by.speed) > Gently || IsExitJammed(other.way)) return false;
    if (other.car == None) return Player()->letIn > 0;
    if (LaneOf(LaneOf(other.way).before[0]).rule == Rule::Lights) return false;
    const Driver& its = cars[other.car];
    const bool waits = its.ahead == None && (its.reason == Reason::Sign || its.reason == Reason::Front);
    return waits && its.stood > std::max(Long, by.stood);
}

bool Junctions::IsExitJammed(int way) const
{
    const std::vector<int>& next = LaneOf(way).next;
    const int last = next.empty() ? None : lanes[next[0]].last;
    return last != None && cars[last].speed < 1 && cars[last].at - cars[last].form.length / 2 < 7;
}

// Whether the whole car fits onto the lane after the junction, behind those that are there or on their way to it.
bool Junctions::HasRoomBehind(int number, int way) const
{
    const Driver& driver = cars[number];
    const Lane& lane = LaneOf(way);
    if (lane.next.empty()) return false;
    const int out = lane.next[0];
    float room = facts.Length(out);
    bool isEmpty = true;
    if (const int last = lanes[out].last; last != None)
    {
        const Driver& its = cars[last];
        const bool goesOn = its.speed > 1 && its.next[0] != None && std::ranges::count(its.ways, its.next[0]);
        if (!goesOn) room = std::min(room, its.at - its.form.length / 2 + its.speed * its.speed / 8);
        isEmpty = false;
    }
    constexpr float ToTurnOut = 5; // metres before a car that it then drives around
    constexpr float Stays = 2;     // seconds
    const bool getsPast = sirenRules.GetsPastPlayer(driver, out);
    for (const Guest& guest : guests)
        if (guest.place.lane == out && LeavesNoRoom(guest, driver.form) && !driver.bow.IsThere() &&
            (guest.isThing || !getsPast))
        {
            room = std::min(room, guest.place.distance - guest.form.length / 2 + guest.speed * guest.speed / 8 -
                                      (guest.isInTheWay ? ToTurnOut : 0));
            isEmpty &= !guest.isInTheWay;
        }
    for (const Claim& claim : claims[out])
    {
        const Driver& its = cars[claim.car];
        const bool waitsLess =
            !its.bow.IsThere() && its.stood < driver.stood; // it only asks, and lets this one go first
        if (claim.car != number && !waitsLess) room = std::min(room, claim.from - 1), isEmpty = false;
    }
    for (const Use& use : junctions[lane.junction].uses)
    {
        if (use.car == number) break; // later ones wait for this car
        if (use.car == None || LaneOf(use.way).next != lane.next || cars[use.car].lane == out) continue;
        const Driver& its = cars[use.car]; // it may have its way through the next junction already
        const auto leadsOn = [&](int next) { return next != None && LaneOf(next).before[0] == out; };
        if (its.speed > 1 && std::ranges::any_of(its.ways, leadsOn)) continue;
        const bool isStuck = its.stood > Stays && use.until == Never && use.rear + use.length > 0;
        if (isStuck) return false; // the next one would block the junction, too
        room -= use.length + 2;
        isEmpty = false;
    }
    // A car that has missed a green, since others were always there first, finds room the next time.
    for (const Approach& other : junctions[lane.junction].approaches)
    {
        if (other.car == None || LaneOf(other.way).next != lane.next) continue;
        const Driver& its = cars[other.car];
        if (its.ahead != None || its.stood < std::max(driver.stood + Tick, Cycle)) continue;
        room -= its.form.length + 2;
        isEmpty = false;
    }
    return room > driver.form.length + 1.5f || (isEmpty && room > 0);
}

}
