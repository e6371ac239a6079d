// The way that a driver of the tests takes: from its car by all goals of the level into the bay, how fast it may be at each point of
// it, and where it may have to wait. It is planned once.
#pragma once

#include "city/along_road.h"
#include "city/on_road.h"
#include "city/road_graph.h"
#include "city/terrain.h"
#include "play/level/game_play_manager.h"
#include "rules/goals/tight_bay.h"
#include "rules/hazards/brake_failure.h"
#include "rules/zones/speed_limits.h"
#include "rules/zones/stretch.h"
#include "support/driving_habits.h"
#include "support/eyes.h"
#include "support/newcomer.h"
#include "support/parking.h"
#include "traffic/driving/city_drivers.h"

#include <numbers>

// Of the player's car, in metres from its middle.
struct CarSize
{
    float nose = 2.4f, side = 0.9f; // a little is added to the nose

    CarSize()
    {
        if (const auto* drivers = CityDrivers::Get().Drivers(); drivers && drivers->Player())
            nose = drivers->Player()->form.length / 2 + 0.2f, side = drivers->Player()->form.width / 2;
    }
    float Longer() const { return std::max(nose - 3, 0.0f); } // than a usual car's nose
};

class LessonWay
{
public:
    static constexpr float Step = 1.5f; // metres between two points

    struct Line // where it may have to wait
    {
        size_t at;
        city::Rule rule = city::Rule::Free;
        int way = city::None;      // through the junction
        int crossing = city::None; // else, for people
        Ref<MainParker> goal{};    // else, to come to rest there
        Ref<Object> situation{};   // else, for as long as this line of it is there
        int into = city::None;     // else, until a car lets it into that lane
        float rests = 0;           // else, for so many seconds
        bool isInside = false;     // in the middle of that junction, for those from the front
        bool hasStopped = false, waits = false;
        float rolled = 0, waited = 0; // seconds
    };
    struct Sight // of what happens on the way
    {
        Eyes eyes;
        size_t at;
        float waited = 0; // seconds
    };
    struct Turning
    {
        size_t from, to;
        bool left;
        bool isJudged = true; // a change of lane isn't
    };

    LessonWay(VehicleControl& car, const DrivingHabits& habits) : car(car), habits(habits) { Plan(); }

    std::vector<Newcomer::Point> points;
    std::vector<float> allowed; // by the signs, at each point
    std::vector<Line> lines;
    std::vector<Sight> sights;
    std::vector<Turning> turnings;
    size_t bayAt = 0, shortcutEnd = 0; // points
    std::optional<Parking> parking;

    // Before something that stands there, or for the one beside it.
    bool LeavesLane(size_t point) const
    {
        constexpr size_t Ramp = 9; // points
        const auto isBefore = [&](const auto& one) { return point + Ramp > one.first && point < one.first; };
        const auto isWithin = [&](const auto& one) { return point >= one.first && point < one.second; };
        return std::ranges::any_of(around, isBefore) || std::ranges::any_of(changes, isWithin);
    }

    bool IsInCorner(size_t point) const
    {
        constexpr size_t Behind = 4; // points, until it is back in its lane
        return std::ranges::any_of(
            turnings, [&](const Turning& one) { return one.isJudged && point >= one.from && point < one.to + Behind; });
    }

    // The street itself: who looks too far ahead there cuts it, over the middle line.
    bool IsBent(size_t at) const
    {
        constexpr size_t Reach = 6;       // points of the way
        constexpr float Straight = 0.94f; // the cosine of 20 degrees
        const auto wayAt = [&](size_t point) { return glm::normalize(points[point + 1].place - points[point].place); };
        return at + Reach + 1 < points.size() && glm::dot(wayAt(at), wayAt(at + Reach)) < Straight;
    }

    // Where it has to follow its way closely.
    bool IsInBend(size_t at) const
    {
        const auto isThere = [&](size_t from, size_t to) { return at + 4 > from && at < to + 4; };
        return at + (habits.bay ? 24 : 12) > bayAt ||
               std::ranges::any_of(turnings, [&](const Turning& one) { return isThere(one.from, one.to); }) ||
               std::ranges::any_of(around, [&](const auto& one) { return isThere(one.first, one.second); }) ||
               IsBent(at);
    }

private:
    static constexpr float Beside = 5; // metres to the other lane of an avenue, and a little
    static constexpr int Beyond = 40;  // points behind where it ends

    void Plan()
    {
        const Object& object = car.Owner();
        city::LanePlace here = roads.NearestLane(object.Position(), object.Forward());
        if (!habits.shortcut.empty()) here = TakeShortcut();
        if (habits.bay)
        {
            const auto& [middle, turn] = *habits.bay;
            DriveTo(here, roads.NearestLane(middle, turn * Forward));
            TurnInto(city::Flat(middle), city::Flat(turn * Forward));
        }
        else
            PlanWayToGoals(here);
        HeedLimits();
        HeedSituations();
        for (const Newcomer::Point& point : points) allowed.push_back(point.speed);
        SlowDownAhead();
        for (const DrivingHabits::Swerve& one : swerves) Swerve(one);
        for (const DrivingHabits::Rest& rest : habits.rests) StandAt(rest);
        for (const auto& goal : GamePlayManager::Instance()->allParkings)
            if (habits.waits > 0 && goal->isEndSpot && !goal->Get<OnRoad>()) PullIn(goal->Owner());
    }

    void DriveTo(const city::LanePlace& here, const city::LanePlace& there)
    {
        const bool isFirst = points.empty() && habits.via;
        auto route = RouteTo(isFirst ? habits.via : here, there);
        if (!route) throw std::runtime_error("no way leads there");
        if (isFirst)
        {
            const auto before = roads.FindRoute(here, habits.via).value().lanes;
            route->lanes.insert(route->lanes.begin(), before.begin(), before.end() - 1);
        }
        Follow(*route, here.distance, there.distance);
    }

    std::optional<city::Route> RouteTo(const city::LanePlace& here, const city::LanePlace& there) const
    {
        return roads.FindRoute(here, there, [&](const city::Lane& lane) {
            const auto number = static_cast<int>(&lane - roads.lanes.data());
            return std::ranges::count(habits.closed, number) ? -1 : lane.Seconds();
        });
    }

    void PlanWayToGoals(city::LanePlace here)
    {
        const auto& goals = GamePlayManager::Instance()->allParkings;
        for (size_t i = 0; i < goals.size(); ++i)
        {
            const auto& goal = goals[i];
            if (!goal->IsEnabled()) continue; // it was there
            const Object& spot = goal->Owner();
            if (goal->reverseDirection || goal->Get<TightBay>())
            {
                DriveBeside(here, *goal);
                return; // always the last one
            }
            const city::LanePlace there = PlaceOf(*goal);
            const bool isSeen = !goal->_checkpoint || goal->Owner().Find("CheckPoint");
            if (!isSeen && i + 1 < goals.size() && IsOnWay(there, here, PlaceOf(*goals[i + 1]))) continue;
            if (!habits.closed.empty() && !RouteTo(here, there)) continue;
            DriveTo(here, there);
            here = there;
            if (!goal->_checkpoint)
                TurnInto(city::Flat(spot.Position()), city::Flat(spot.Right()));
            else if (habits.waits > 0 && spot.Parent() && spot.Parent()->GetInChildren<BrakeFailEndZone>(true))
                RollOn(spot);
            if (goal->isEndSpot)
                lines.push_back({.at = goal->reach > 0 ? points.size() - 1 : points.size() + 1, .goal = goal});
        }
        if (bayAt == 0) DriveOn(here);
    }

    // Of a goal, in the lane that leads to it.
    city::LanePlace PlaceOf(const MainParker& goal) const
    {
        const bool isOfSituation = goal.Get<TightBay>(); // which stands in the lane
        const Object& asked = isOfSituation ? goal.Owner().Root() : goal.Owner();
        return roads.NearestLane(asked.Position(), isOfSituation || goal._checkpoint ? asked.Forward() : asked.Right());
    }

    // Whether the way from one place to the other leads past that one, in whatever lane.
    bool IsOnWay(const city::LanePlace& place, const city::LanePlace& from, const city::LanePlace& to) const
    {
        const auto route = RouteTo(from, to);
        const city::Lane& lane = roads.lanes[place.lane];
        return route && from.lane != place.lane && to.lane != place.lane &&
               std::ranges::any_of(route->lanes, [&](int each) {
                   return each == place.lane || (each != city::None && (each == lane.left || each == lane.right));
               });
    }

    // Straight on, off the road, until something else stops the car.
    void RollOn(const Object& spot)
    {
        constexpr int Points = 50;
        const float speed = points.back().speed;
        for (int i = 1; i <= Points; ++i) points.push_back({city::Flat(spot.ToWorld({0, 0, Step * float(i)})), speed});
        bayAt = points.size() + Points;
    }

    // Past the last checkpoint.
    void DriveOn(const city::LanePlace& from)
    {
        const float speed = points.empty() ? roads.lanes[from.lane].speedLimit * habits.hurry : points.back().speed;
        for (int i = 1; i <= Beyond; ++i)
            points.push_back({city::Flat(roads.PositionOf(roads.Ahead(from, Step * static_cast<float>(i)))), speed});
        bayAt = points.size() + Beyond; // nothing to stop for
    }

    city::LanePlace TakeShortcut()
    {
        Vector2 from = city::Flat(car.Owner().Position());
        for (const Vector2& to : habits.shortcut)
        {
            const float length = glm::distance(from, to);
            for (float along = 0; along < length; along += Step) points.push_back({Lerp(from, to, along / length), 25});
            from = to;
        }
        shortcutEnd = points.size();
        const Vector2 last = points.back().place - points[points.size() - 2].place;
        return roads.NearestLane({from.x, 0, from.y}, {last.x, 0, last.y});
    }

    // Round a tight corner a long car drives on for a moment, swings out, and comes back to its lane behind it, all of that
    // slowly: else its tail would cut the corner, or its nose the pavement behind it.
    void Follow(const city::Route& route, float from, float to)
    {
        constexpr float Walking = 9; // as the speedometer shows it
        Vector3 beyond(0);
        for (size_t i = 0; i < route.lanes.size(); ++i)
        {
            const int number = route.lanes[i];
            const city::Lane& lane = roads.lanes[number];
            const bool isLast = i + 1 == route.lanes.size();
            const int next = isLast ? city::None : route.lanes[i + 1];
            const float end = isLast ? to : lane.line.Length();
            if (next != city::None && (next == lane.left || next == lane.right))
            {
                const float last = std::min(from + 30, end);
                if (i == 0 && !points.empty()) // behind a goal
                {
                    turnings.push_back({points.size(), points.size() + 16, next == lane.left, false});
                    lines.push_back({.at = points.size(), .into = next});
                }
                AddCrossings(number, from, last);
                changes.emplace_back(points.size(), points.size() + static_cast<size_t>((last - from) / Step));
                for (float along = from; along < last; along += Step)
                    Add(Lerp(lane.line.At(along), roads.lanes[next].line.At(along), (along - from) / (last - from)),
                        lane);
                from = last;
                continue;
            }
            if (lane.turn == city::Turn::Left || lane.turn == city::Turn::Right)
                turnings.push_back({points.size(), points.size() + static_cast<size_t>(lane.line.Length() / Step),
                                    lane.turn == city::Turn::Left});
            if (lane.junction == city::None && next != city::None) AddLine(lane.stopLine, from, {0, lane.rule, next});
            if (lane.turn == city::Turn::Left) WaitInTheMiddle(number);
            AddCrossings(number, from, end);
            // To the left there is more room, but others wait at the line beside its tail.
            const float swing = lane.turn == city::Turn::Right                      ? size.Longer()
                                : lane.turn == city::Turn::Left && habits.swingsOut ? 0.8f * size.Longer()
                                                                                    : 0,
                        outwards = lane.turn == city::Turn::Left ? -1 : 1;
            // A driver that cheats is where it wants to be by the next line.
            const bool isStreet = lane.junction == city::None && end - from > 20;
            for (float along = from; along < end; along += Step)
            {
                const float there = isStreet ? Clamp01(std::min(along - from, isLast ? end - along - 15 : 15) / 15) : 0;
                const Vector3 way = lane.line.WayAt(along);
                const float late = swing * std::sin(along / end * std::numbers::pi_v<float>);
                const Vector3 on = lane.line.WayAt(0);
                beyond = swing > 0 ? on * (swing * 0.4f * along / end) : beyond * 0.7f;
                Add(lane.line.At(along) + on * (1.2f * late) + beyond -
                        Vector3(way.z, 0, -way.x) * (habits.aside * there + outwards * 0.6f * late),
                    lane);
                if (swing > 1 || glm::length(beyond) > 0.3f) points.back().speed = Walking;
            }
            from = 0;
        }
    }

    // Where no sign has told it to wait before the junction, it lets those from the front go first in there. A long car has
    // looked further ahead: in there it would be in the way.
    void WaitInTheMiddle(int way)
    {
        const traffic::Drivers* drivers = CityDrivers::Get().Drivers();
        const city::Lane& lane = roads.lanes[way];
        const city::Rule rule = roads.lanes[lane.before[0]].rule;
        if (!drivers || size.Longer() > 0 || (rule != city::Rule::Free && rule != city::Rule::Lights)) return;
        float meets = lane.line.Length();
        for (const int other : lane.yieldsTo)
            if (const traffic::LaneStretch& there = drivers->facts.MeetingOf(way, other).stretch; there.IsThere())
                meets = std::min(meets, there.from);
        if (meets < lane.line.Length()) AddLine(meets, 0, {.way = way, .isInside = true});
    }

    void AddCrossings(int lane, float from, float to)
    {
        for (int crossing = 0; crossing < std::ssize(roads.crossings); ++crossing)
            for (const city::LanePlace& stop : roads.crossings[crossing].stops)
                if (stop.lane == lane && stop.distance >= from && stop.distance <= to)
                    AddLine(stop.distance, from, {.crossing = crossing});
    }

    // `from` is where the way has come to: past the line where a change of lanes takes all of a short street.
    void AddLine(float distance, float from, Line line)
    {
        const float at = static_cast<float>(points.size()) + (distance - from) / Step;
        line.at = static_cast<size_t>(std::max(at, 0.0f));
        lines.push_back(line);
    }

    void Add(Vector3 place, const city::Lane& lane)
    {
        points.push_back({city::Flat(place), lane.speedLimit * habits.hurry});
    }

    // From the lane into the bay beside it, and on as far as one looks ahead.
    void TurnInto(Vector2 middle, Vector2 ahead)
    {
        const auto before = static_cast<size_t>(8 + 3 * size.Longer()); // points: a long car turns in flatter
        points.resize(points.size() - std::min(points.size(), before));
        const Vector2 from = points.empty() ? city::Flat(car.Owner().Position()) : points.back().place;
        const float length = std::max(glm::dot(middle - from, ahead), 3.0f);
        const Vector2 aside = middle - from - ahead * length;
        for (float along = Step; along < length + 12; along += Step)
        {
            const float share = Clamp01(along / (length - 2));
            points.push_back({from + ahead * along + aside * city::Smooth(share), 14});
            if (along <= length) bayAt = points.size();
        }
    }

    // To where it begins to park.
    void DriveBeside(const city::LanePlace& here, MainParker& goal)
    {
        constexpr float Before = 9; // metres, from where it leaves its lane to the first corner
        const city::LanePlace lane = PlaceOf(goal);
        const Vector2 street = city::Flat(roads.WayOf(lane)), from = city::Flat(roads.PositionOf(lane));
        parking.emplace(car, goal, from, street, habits.parksTurned);
        std::vector<Vector2> corners = parking->corners;
        const Vector2 last = city::Flat(roads.PositionOf(here)); // there a flag may stand beside the car in front
        if (glm::distance(last, corners[0]) < Before) corners[0] = last;
        if (habits.parksAskew) corners.back() = city::Flat(goal.Owner().Position()), parking.reset();
        DriveTo(here, roads.Ahead(lane, glm::dot(corners[0] - from, street) - Before));
        turnings.push_back({points.size(), points.size() + 8, false, false});
        for (size_t i = 0; i < corners.size(); ++i)
            DriveRound(corners[i], corners[std::min(i + 1, corners.size() - 1)]);
        bayAt = points.size();
        const Vector2 ahead = glm::normalize(points.back().place - points[bayAt - 2].place);
        for (int i = 1; i < 12; ++i) points.push_back({points[bayAt - 1].place + ahead * (Step * float(i)), 12});
        bayAt += static_cast<std::ptrdiff_t>(std::round(habits.misjudges / Step));
    }

    // Towards a corner, and round it towards the next one.
    void DriveRound(Vector2 corner, Vector2 next)
    {
        constexpr float Radius = 5.5f;
        const float bend = next == corner ? 0 : Radius;
        const Vector2 from = points.back().place, ahead = glm::normalize(corner - from);
        for (float at = Step; at < glm::distance(from, corner) - bend; at += Step)
            points.push_back({from + ahead * at, 12});
        if (bend > 0) Bend(points.back().place, corner, corner + glm::normalize(next - corner) * bend);
    }

    void Bend(Vector2 from, Vector2 corner, Vector2 to)
    {
        const float steps = std::round((glm::distance(from, corner) + glm::distance(corner, to)) * 0.8f / Step);
        for (float i = 1; i <= steps; ++i)
            points.push_back({Lerp(Lerp(from, corner, i / steps), Lerp(corner, to, i / steps), i / steps), 10});
    }

    // The point of the way that lies at a place, the first time that it comes there; none where it leads past it.
    auto PointAt(Vector2 place, float reach = 1.5f)
    {
        const auto apart = [&](const Newcomer::Point& point) { return glm::distance(point.place, place); };
        constexpr float Later = 0.02f; // metres for each point: up a ramp it comes there again
        const auto point = std::ranges::min_element(points, {}, [&](const Newcomer::Point& point) {
            return apart(point) + Later * static_cast<float>(&point - points.data());
        });
        return apart(*point) < reach ? point : points.end();
    }

    // The same for a situation, which may stand in the other lane of an avenue.
    auto PointBeside(const Object& situation)
    {
        const auto point = PointAt(city::Flat(situation.Position()), Beside);
        const bool leadsThere = point != points.end() && point != points.begin() &&
                                glm::dot(point->place - (point - 1)->place, city::Flat(situation.Forward())) >= 0;
        return leadsThere ? point : points.end();
    }

    void HeedSituations()
    {
        if (habits.waits == 0) return;
        for (OnRoad* root : FindComponents<OnRoad>())
        {
            const auto point = PointBeside(root->Owner());
            if (point == points.end()) continue;
            if (Object* line = root->Owner().Find("Line"), *comes = root->Owner().Find("Comes"); line && comes)
                WaitOrPass(*line, static_cast<size_t>(point - points.begin()));
            for (const RoadObstacle* thing : root->Owner().GetAllInChildren<RoadObstacle>(true))
                if (thing->Owner().name == "Obstacle") PassLater(thing->Owner());
            constexpr std::ptrdiff_t Behind = 24;                  // points
            if (const Object* limit = root->Owner().Find("Limit")) // 30
                for (auto each = PointAt(city::Flat(limit->Position()), Beside); each < point + Behind; ++each)
                    each->speed = std::min(each->speed, 30 * habits.hurry);
        }
    }

    // What leaves room in the lane is passed with a little more.
    void WaitOrPass(Object& line, size_t at)
    {
        constexpr float Door = 0.9f, HalfCar = 2, Usual = 0.95f;   // metres
        const bool sees = habits.gap > 0 || line.Get<AlongRoad>(); // such as a car that pulls out
        if (const Object* bay = line.Parent()->Find("Bay"))
        {
            const Vector2 middle = city::Flat(bay->Position()), half = city::Flat(bay->Right()) * (HalfCar + size.nose);
            const float aside = Door + std::max(size.side - Usual, 0.0f);
            constexpr float Slow =
                25; // as the speedometer shows it: faster, it would hardly notice a step aside that small
            const auto last = PointAt(middle + half, Beside);
            for (auto each = PointAt(middle - half * 2.0f, Beside); each < last; ++each)
                each->speed = std::min(each->speed, Slow);
            return swerves.push_back({middle - half * 2.0f, middle + half, aside});
        }
        if (sees && line.Parent()->Find("Comes")) return sights.push_back({Eyes(*line.Parent()), at});
        if (line.Get<AlongRoad>()) return; // something slow, behind which it stays
        lines.push_back({.at = at, .situation = line});
    }

    // What stays in the lane: on the one to the left, and early where that leads the same way.
    void PassLater(const Object& thing)
    {
        constexpr float Aside = 3.3f, Early = 10; // metres
        const Vector2 middle = city::Flat(thing.Position()), ahead = city::Flat(thing.Forward());
        if (PointAt(middle) == points.end()) return;
        const Vector2 half = ahead * (CityDrivers::FormOf(thing).length / 2 + size.nose);
        const city::LanePlace lane = roads.NearestLane(thing.Position(), thing.Forward());
        const float early = roads.lanes[lane.lane].left == city::None ? 0 : Early;
        swerves.push_back({middle - half - ahead * early, middle + half, Aside});
    }

    void Swerve(const DrivingHabits::Swerve& swerve)
    {
        constexpr float Fast = 70;
        const auto from = PointAt(swerve.from, 5) - points.begin(), to = PointAt(swerve.to, 5) - points.begin();
        const bool isFast = from < std::ssize(points) && points[from].speed > Fast;
        const std::ptrdiff_t Ramp = isFast ? 22 : 9; // points
        constexpr float OtherLane = 2;               // metres
        if (from < std::ssize(points) && swerve.left > OtherLane)
        {
            if (!isFast) around.emplace_back(from, to);
            LookBehind(static_cast<size_t>(std::max<std::ptrdiff_t>(from - Ramp, 1)), static_cast<size_t>(from));
        }
        const auto old = points;
        for (auto i = std::max<std::ptrdiff_t>(from - Ramp, 1); i < std::min(to + Ramp, std::ssize(points) - 1); ++i)
        {
            const Vector2 ahead = glm::normalize(old[i + 1].place - old[i - 1].place);
            const float share = Clamp01(float(std::min(i - from + Ramp, to + Ramp - i)) / Ramp);
            points[i].place += Vector2(-ahead.y, ahead.x) * (swerve.left * city::Smooth(share));
        }
    }

    // Before a change to the lane on the left; others may be in it, and let the car in once it signals.
    void LookBehind(size_t at, size_t over)
    {
        const Vector2 from = points[at - 1].place, ahead = points[at].place - from;
        const city::LanePlace here = roads.NearestLane({from.x, 0, from.y}, {ahead.x, 0, ahead.y});
        if (const int left = here ? roads.lanes[here.lane].left : city::None; left != city::None)
            lines.push_back({.at = at, .into = left}), turnings.push_back({at, over, true, false});
    }

    void StandAt(const DrivingHabits::Rest& rest)
    {
        const auto at = static_cast<size_t>(PointAt(rest.at, Beside) - points.begin());
        lines.push_back({.at = at, .rests = rest.seconds});
    }

    // To a place to stop at beside its lane, from which it drives on.
    void PullIn(const Object& spot)
    {
        const Vector2 place = city::Flat(spot.Position());
        Swerve({.from = place, .to = place, .left = -glm::distance(PointAt(place, 8)->place, place)});
    }

    // Those of the level, which may be lower than the street's.
    void HeedLimits()
    {
        for (const SpeedCollider* sign : FindComponents<SpeedCollider>())
        {
            const auto from =
                sign->Get<OnRoad>() ? PointBeside(sign->Owner()) : PointAt(city::Flat(sign->Owner().Position()));
            if (from == points.end() || sign->Owner().name == "MinimumSpeed") continue;
            if (habits.waits == 0 && sign->Owner().Find("Comes")) continue;
            const auto* stretch = sign->Get<Stretch>();
            const auto length = static_cast<std::ptrdiff_t>(((stretch ? stretch->length : 0) + 24) / Step);
            for (auto point = from; point < std::min(from + length, points.end()); ++point)
                point->speed = std::min(point->speed, sign->speed * habits.hurry);
        }
    }

    // Before bends, and before all that is slower.
    void SlowDownAhead()
    {
        for (size_t i = 2; i + 2 < points.size(); ++i)
        {
            const Vector2 in = points[i].place - points[i - 2].place, out = points[i + 2].place - points[i].place;
            const float bend = std::abs(std::atan2(in.x * out.y - in.y * out.x, glm::dot(in, out)));
            if (bend > 0.02f)
                points[i].speed = std::min(
                    points[i].speed, std::max(ShownSpeed(std::sqrt(habits.cornering * glm::length(in) / bend)), 7.0f));
        }
        for (size_t i = points.size() - 1; i-- > 0;)
            points[i].speed = std::min(points[i].speed, habits.SpeedBefore(Step, points[i + 1].speed));
    }

    VehicleControl& car;
    const DrivingHabits& habits;
    const city::RoadGraph& roads = *city::RoadGraph::Current();
    const CarSize size;
    std::vector<DrivingHabits::Swerve> swerves = habits.swerves;
    std::vector<std::pair<size_t, size_t>> around;  // something: from one point to another
    std::vector<std::pair<size_t, size_t>> changes; // of lane, likewise
};
