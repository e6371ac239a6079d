#include "rules/zones/right_of_way.h"

#include "core/state/economy.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "rules/player_car.h"
#include "rules/zones/judge.h"
#include "vehicle/drive/speed.h"

using namespace traffic;

SCENE_FIELDS(RightOfWay)

static constexpr float Over = 1; // metres behind a line in which a car that brakes may still come to a stop

void RightOfWay::OnFixedStep()
{
    CityDrivers& city = CityDrivers::Get();
    const auto* drivers = city.Drivers();
    if (!drivers || std::exchange(steps, city.Steps()) == city.Steps()) return;
    const Guest* player = drivers->Player();
    const int now = player ? player->place.lane : city::None;
    const bool isNew = std::exchange(lane, now) != now;
    if (isNew) hasToWait = hasWaited = hasToldToGo = hasTurned = cutsIn = false, takenFor = behindFor = 0;
    if (now == city::None) return;
    if (drivers->facts.roads.lanes[now].junction != city::None)
        JudgeInside(*drivers);
    else
    {
        from = now;
        if (isNew && hasEarned) Praise();
    }

    const float reach = player->place.distance + player->form.length / 2;
    const city::Lane& on = drivers->facts.roads.lanes[now];
    const bool isBeforeLine = on.junction == city::None && reach < on.stopLine;
    if (isBeforeLine || player->stood > 0) goesFirst = HasOthersStopped(drivers->facts.roads, on);
    const float before = std::exchange(front, reach);
    if (isNew) return;
    JudgeBehind(*drivers, reach - player->form.length);
    const auto isLetIn = [this] {
        const auto* drivers = CityDrivers::Get().Drivers();
        return drivers && drivers->Player() && drivers->Player()->place && drivers->Player()->stood > 0 &&
               IsLetIn(*drivers);
    };
    if (!hasToldToGo && isLetIn())
    {
        hasToldToGo = true;
        judge::Instruct(Mood::Happy, Notice::Of("Rules.LetIn").While(this, isLetIn));
    }
    const Line line = Next(*drivers, lane, before);
    JudgeLine(*drivers, line, line.at - reach);
}

// It is green, and those from the front still have red: whoever turns left now is through before them.
bool RightOfWay::HasOthersStopped(const city::RoadGraph& roads, const city::Lane& before)
{
    const auto shown = [&](int way) {
        return roads.SignalAt(roads.lanes[way].junction, roads.lanes[way].signal, time::Now());
    };
    const auto mayCome = [&](int way) { // at yellow, some still do
        return shown(way) == city::Signal::Green || shown(way) == city::Signal::Yellow;
    };
    return before.rule == city::Rule::Lights && std::ranges::none_of(before.next, [&](int way) {
               return roads.lanes[way].turn == city::Turn::Left &&
                      (shown(way) != city::Signal::Green || std::ranges::any_of(roads.lanes[way].yieldsTo, mayCome));
           });
}

// Metres into a junction: before, a car may still stop, and one sees which way it takes.
static constexpr float Crosses = 3;

// Whoever turns left lets those from the front go first on a main road and at a green light, too: there he may drive in, and
// waits where their ways meet.
void RightOfWay::JudgeTurn(const Drivers& drivers)
{
    constexpr float Close = 2, Drives = 1.5f; // seconds; metres per second
    constexpr float Firmly = 3;               // metres per second squared: more than before a light
    const RoadFacts& facts = drivers.facts;
    const city::Lane& way = facts.roads.lanes[lane];
    if (!std::ranges::count(way.before, from)) return; // where it ends, another one is as near
    const city::Rule rule = facts.roads.lanes[from].rule;
    const bool isJudgedBefore = rule != city::Rule::Free && rule != city::Rule::Lights;
    if (isJudgedBefore || way.turn != city::Turn::Left) return;
    if (!hasTurned)
    {
        float meets = std::numeric_limits<float>::infinity(); // metres along the way
        for (const int other : way.yieldsTo)
            if (const LaneStretch& there = facts.MeetingOf(lane, other).stretch; there.IsThere())
                meets = std::min(meets, there.from);
        const Guest& player = *drivers.Player();
        if (player.speed < Drives || player.place.distance + player.form.length / 2 < meets) return;
        hasTurned = true;
        // Whoever comes later sees a car that is there already.
        cutsIn = !goesFirst && IsCarComing(drivers, lane, Close);
    }
    if (cutsIn && HoldsUp(drivers, lane, Firmly)) cutsIn = false, Blame(drivers, {lane});
}

void RightOfWay::JudgeInside(const Drivers& drivers)
{
    JudgeTurn(drivers);
    if (mayHoldUp && drivers.Player()->place.distance > Crosses)
    {
        mayHoldUp = false;
        if (IsCarComing(drivers, lane) || HoldsUp(drivers, lane)) Blame(drivers, {lane});
    }
    if (hasEarned) hasEarned = !HoldsUp(drivers, lane);
    constexpr float OutAgain = 6; // seconds: whoever comes later has nobody in his way
    const Guest& player = *drivers.Player();
    if (hasEarned && player.place.distance > Crosses && player.letIn == 0 && !IsCarComing(drivers, lane, OutAgain))
        Praise();
}

void RightOfWay::Praise()
{
    hasEarned = false;
    judge::Reward(KRVGameConstants::RoadSignsCoinsReward, 0, Notice::Of("Rules.RightOfWay.Followed"));
}

// Before a junction somebody stops for the player. In there, two wait for each other.
bool RightOfWay::IsLetIn(const Drivers& drivers) const
{
    constexpr float Patience = 3; // seconds
    const Guest& player = *drivers.Player();
    constexpr float Across = 6; // seconds, to see it and to get out of the way
    if (!PlayerCar() || CityDrivers::Get().HasCarAhead(*PlayerCar())) return false; // where to?
    const city::Lane& on = drivers.facts.roads.lanes[player.place.lane];
    if (on.junction == city::None)
        return player.HasTimeToGo() && IsSomebodyStopping(drivers) && !IsTaken(drivers, {}) &&
               std::ranges::none_of(on.next, [&](int way) { return IsCarComing(drivers, way, Across); });
    return player.stood > Patience && player.letsWalk == 0 && HoldsUp(drivers, player.place.lane) &&
           !IsCarComing(drivers, player.place.lane);
}

// `left`: metres to the line.
void RightOfWay::JudgeLine(const Drivers& drivers, const Line& line, float left)
{
    constexpr float Reaction = 1, Brakes = 4; // seconds, metres per second squared
    constexpr float SettingOff = 2;           // seconds: whoever has waited for people looks ahead again
    constexpr float Glance = 0.5f;            // seconds, before a junction, where one looks for cars
    constexpr float Slow = 3, Near = 10;      // metres per second, metres
    constexpr float Sight = 30;               // metres before a line, at least
    const Guest& player = *drivers.Player();
    // Being too fast to stop is no excuse.
    const float speed = std::min(player.speed, drivers.facts.roads.lanes[lane].speedLimit / ShownSpeed(1));
    const float brakes = speed * speed / (2 * Brakes); // metres
    if (left > std::max(Sight, speed * Reaction + brakes)) return;
    const bool isTaken = IsTaken(drivers, line);
    takenFor = isTaken ? takenFor + Drivers::Tick : 0;
    freeFor = isTaken ? 0 : freeFor + Drivers::Tick;
    constexpr float Forgotten = 6; // seconds
    if (freeFor > Forgotten) hasWaited = false;
    if (left > 0)
    {
        // Somebody may come out of a side street, or to the kerb, as one drives on.
        const float sees = !line.crossing ? Glance : hasWaited ? SettingOff : Reaction;
        const bool isTooLate = takenFor < sees || (line.crossing && left < brakes);
        if (!isTaken || !isTooLate) hasToWait = isTaken;
        if (isTaken && left < Near && player.speed < Slow) hasWaited = true;
        if (isTaken && line.crossing && left < Over) hasWaited = false; // they have to walk around its nose
        return;
    }
    // Whoever brakes may still come to a stop, and whoever hasn't signalled may take a way that is free.
    mayHoldUp = isTaken && hasToWait && !line.crossing &&
                (brakes < Crosses - Over || (player.indicates == 0 && IsAnyWayFree(drivers)));
    if (isTaken && hasToWait && !mayHoldUp)
        line.crossing ? judge::Blame(judge::Rule::People, Notice::Of("Rules.People.Broken"))
                      : Blame(drivers, drivers.facts.roads.lanes[lane].next);
    else if (hasWaited && line.crossing)
        judge::Reward(KRVGameConstants::RoadSignsCoinsReward, 0, Notice::Of("Rules.People.Followed"));
    else
        hasEarned = hasWaited;
    hasToWait = hasWaited = false;
}

// Whoever backs up over a crossing lets people go first, too. `tail`: where the car ends, along the lane.
void RightOfWay::JudgeBehind(const Drivers& drivers, float tail)
{
    constexpr float Sees = 1.5f, Rolls = 0.5f; // seconds, until he has stopped; metres per second
    const float before = std::exchange(rear, tail);
    Line line{-std::numeric_limits<float>::infinity()};
    for (const CrossingAhead& one : drivers.facts.crossings[lane])
    {
        const city::Crossing& crossing = drivers.facts.roads.crossings[one.crossing];
        const float at = one.stripes.to - Over;
        if (crossing.hasStripes && crossing.junction == city::None && at < before && at > line.at) line = {at, &one};
    }
    behindFor = line.crossing && IsTaken(drivers, line) ? behindFor + Drivers::Tick : 0;
    if (tail <= line.at && behindFor > Sees && drivers.Player()->backs > Rolls)
        judge::Blame(judge::Rule::People, Notice::Of("Rules.People.Broken"));
}

RightOfWay::Line RightOfWay::Next(const Drivers& drivers, int lane, float from)
{
    Line next;
    const city::RoadGraph& roads = drivers.facts.roads;
    for (const CrossingAhead& ahead : drivers.facts.crossings[lane])
    {
        const city::Crossing& crossing = roads.crossings[ahead.crossing];
        const float at = ahead.stripes.from + Over;
        if (crossing.hasStripes && crossing.junction == city::None && at > from && at < next.at) next = {at, &ahead};
    }
    const city::Lane& on = roads.lanes[lane];
    const bool isJudged = on.junction == city::None && on.rule != city::Rule::Free && on.rule != city::Rule::Lights;
    if (const float end = drivers.facts.Length(lane) + Over; isJudged && end > from && end < next.at) next = {end};
    return next;
}

bool RightOfWay::IsTaken(const Drivers& drivers, const Line& line)
{
    if (line.crossing)
        return CrossingsInUse()[line.crossing->crossing].HasPeople(line.crossing->metres.from,
                                                                   line.crossing->metres.to);
    const Guest& player = *drivers.Player();
    const std::vector<int>& ways = drivers.facts.roads.lanes[player.place.lane].next;
    // Without a signal a car drives straight on, where the road does. One of the ways of a fork may lead straight on, too.
    const auto differs = [&](int way) {
        const city::Turn turn = drivers.facts.roads.lanes[way].turn;
        const int side = turn == city::Turn::Straight ? 0 : turn == city::Turn::Right ? 1 : -1;
        return std::abs(side - player.indicates);
    };
    int least = 2;
    for (int way : ways) least = std::min(least, differs(way));
    return std::ranges::any_of(ways, [&](int way) { return differs(way) == least && IsCarComing(drivers, way); });
}

bool RightOfWay::IsAnyWayFree(const Drivers& drivers)
{
    const std::vector<int>& ways = drivers.facts.roads.lanes[drivers.Player()->place.lane].next;
    return std::ranges::any_of(ways, [&](int way) { return !IsCarComing(drivers, way); });
}

// Says from where they came, and without a sign how one knows that they go first.
void RightOfWay::Blame(const Drivers& drivers, const std::vector<int>& ways)
{
    constexpr float Opposite = -0.7f; // cosine
    const city::RoadGraph& roads = drivers.facts.roads;
    const char *said = "Rules.RightOfWay.Broken", *advice = nullptr;
    for (int way : ways)
    {
        const std::optional<int> its = WayOfCarThatComes(drivers, way);
        if (!its) continue;
        const Vector3 own = roads.lanes[way].line.WayAt(0), other = roads.lanes[*its].line.WayAt(0);
        const bool isFromFront = glm::dot(own, other) < Opposite, isFromRight = glm::dot(city::RightOf(own), other) < 0;
        said = isFromFront   ? "Rules.RightOfWay.Front"
               : isFromRight ? "Rules.RightOfWay.Right"
                             : "Rules.RightOfWay.Left";
        if (isFromFront)
            advice = "Advice.Yield.Front";
        else if (roads.lanes[roads.lanes[way].before[0]].rule == city::Rule::RightFirst)
            advice = "Advice.Yield.Right";
        break;
    }
    judge::Blame(judge::Rule::Yield, Notice::Of(said), nullptr, advice);
}

// Of one that goes first, and would have to brake for a car that enters the way now.
std::optional<int> RightOfWay::WayOfCarThatComes(const Drivers& drivers, int way, float within)
{
    constexpr float Near = 5;       // metres before the junction: there it may have slowed down for the player
    constexpr float SettingOff = 3; // metres per second, after a second and a half
    constexpr float Push = 3;       // metres per second squared, at most
    const RoadFacts& facts = drivers.facts;
    const int junction = facts.roads.lanes[way].junction;
    for (const Driver& other : drivers.cars)
    {
        if (other.lane == city::None || other.reason == Reason::Light) continue; // it is about to stop there
        const bool isInside = facts.roads.lanes[other.lane].junction == junction;
        // A car that stood in a queue, and only sets off, lets one go.
        const bool setsOff = !isInside && (other.reason == Reason::None || other.reason == Reason::Front);
        const bool waitsForOthers = other.reason == Reason::People || (other.reason == Reason::Front && isInside);
        // So does one that stops although it goes first, and those behind it.
        const bool isLetIn = drivers.Player()->letIn > 0;
        if (isLetIn && (other.reason == Reason::Sign || (other.reason == Reason::Front && !isInside))) continue;
        if (setsOff ? other.speed < SettingOff : waitsForOthers ? other.speed < 0.5f : other.stood > 1) continue;
        const float reach = other.speed * within;
        for (const auto [its, before, away] : drivers.Ahead(other, std::max(reach, Near)))
        {
            if (its == way || facts.roads.lanes[its].junction != junction) continue;
            const Meeting &own = facts.MeetingOf(way, its), &there = facts.MeetingOf(its, way);
            const bool isBefore = away + there.stretch.to > 0 && (away + there.stretch.from < reach || away < Near);
            if (!own.yields || !own.stretch.IsThere() || !isBefore) continue;
            // A car that turns may be gone before the player gets there.
            const float arrives = SecondsFor(own.stretch.from, drivers.Player()->speed, Push, facts.LimitAt(way, 0));
            if (!isInside || (away + other.form.length + there.stretch.to) / other.speed > arrives) return its;
        }
    }
    return {};
}

// For a player who has waited for long, though it goes first.
bool RightOfWay::IsSomebodyStopping(const Drivers& drivers)
{
    constexpr float Near = 12; // metres before the junction
    const RoadFacts& facts = drivers.facts;
    const std::vector<int>& ways = facts.roads.lanes[drivers.Player()->place.lane].next;
    for (const Driver& other : drivers.cars)
    {
        if (other.lane == city::None || other.reason != Reason::Sign || other.stood == 0) continue;
        for (const auto [its, before, away] : drivers.Ahead(other, Near))
            for (int way : ways)
                if (const int junction = facts.roads.lanes[way].junction; junction != city::None &&
                                                                          facts.roads.lanes[its].junction == junction &&
                                                                          facts.MeetingOf(way, its).yields)
                    return true;
    }
    return false;
}

// One that goes first has to brake for the player, who is in its way.
bool RightOfWay::HoldsUp(const Drivers& drivers, int way, float brakes)
{
    constexpr float Near = 15; // metres
    const RoadFacts& facts = drivers.facts;
    return std::ranges::any_of(drivers.cars, [&](const Driver& other) {
        if (other.lane == city::None || other.reason != Reason::Player || !other.IsBraking() ||
            (brakes > 0 && -other.push < brakes))
            return false;
        for (const auto [its, before, away] : drivers.Ahead(other, Near))
            if (its != way && facts.roads.lanes[its].junction == facts.roads.lanes[way].junction &&
                facts.MeetingOf(way, its).yields)
                return true;
        return false;
    });
}
