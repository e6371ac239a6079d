// Drives a level of the city from its start by all goals into the bay, with the keys of the keyboard. Keeps the rules, but for
// those that its habits break.
//
//     LessonDriver driver({.stops = false});
//     while (driver.Drive()) Frames(1);
#pragma once

#include "city/along_road.h"
#include "city/city.h"
#include "city/on_road.h"
#include "city/road_graph.h"
#include "city/terrain.h"
#include "core/state/run.h"
#include "engine/core/time.h"
#include "engine/render/light.h"
#include "framework/dialogs/dialog_manager.h"
#include "play/hud/ui_manager.h"
#include "play/level/game_play_manager.h"
#include "rules/goals/tight_bay.h"
#include "rules/hazards/brake_failure.h"
#include "rules/zones/headlights.h"
#include "rules/zones/judge.h"
#include "rules/zones/speed_limits.h"
#include "rules/zones/stretch.h"
#include "support/eyes.h"
#include "support/newcomer.h"
#include "support/parking.h"
#include "traffic/driving/city_drivers.h"
#include "traffic/people/smart_pedestrian.h"
#include "vehicle/driving/road_grip.h"
#include "vehicle/driving/vehicle_control.h"

#include <memory>
#include <numbers>

struct DrivingHabits
{
    bool stops = true;         // at stop signs
    bool givesWay = true;      // slows down at yield signs, and looks for others
    bool waitsForGreen = true; // at lights; else for red
    bool signals = true;       // before turns
    bool signalsEarly = false; // with one press, long before them
    bool dipsLights = true;    // at night
    bool rollsBack = false;    // on hills, once it has stopped at a goal
    bool parksAskew = false;   // straight at the middle of a tight place
    bool parksTurned = false;  // the other way round than it asks for
    float misjudges = 0;       // metres that it drives on too far before it parks
    float hurry = 0.85f;       // of what the signs allow
    float cornering = 1.9f;    // metres per second squared to the side that it likes
    float braking = 2.5f;      // the same, before stops and bends
    float aside = 0;           // metres to the left of its lane, on streets: 4 is the opposite one, -4 the pavement
    float waits = 1000;        // seconds at most, before what happens on the way; 0: it sees nothing of that
    float lingers = 0;         // seconds at a place to stop at on the way
    bool tailgates = false;    // behind slower cars
    bool swingsOut = true;     // before left turns too, with a long car
    float gap = 0; // metres behind what it waits for, of which it knows only what can be seen. 0: it knows the zones
    // Metres to the left of its way, from one place of it to another: around something.
    struct Swerve
    {
        engine::Vector2 from, to;
        float left;
    };
    std::vector<Swerve> swerves;
    struct Rest // a place where it stands for a while
    {
        engine::Vector2 at;
        float seconds;
    };
    std::vector<Rest> rests;
    city::LanePlace via;     // a place on its way to the first goal
    std::vector<int> closed; // lanes that it doesn't take; goals that no other lane leads to are left out
    // Places that it drives to in a straight line, one after the other, before it looks for the right way.
    std::vector<engine::Vector2> shortcut;
    // A bay at the kerb, and how a car stands in it: it drives there, and not to the level's goals.
    std::optional<std::pair<engine::Vector3, engine::Quaternion>> bay;
};

// What the car has touched.
class TouchedThings : public Component
{
    COMPONENT(TouchedThings)

public:
    static inline std::string hit; // outlives the car

private:
    void OnCollisionEnter(const Collision& collision) override
    {
        const Object& other = collision.other->Owner();
        if (!other.HasTag("street") && !other.HasTag("grass"))
            hit += fmt::format(" {} at {:.0f},{:.0f}", other.name, other.Position().x, other.Position().z);
    }
};

class LessonDriver
{
public:
    // For a level whose car is there.
    explicit LessonDriver(DrivingHabits habits = {})
        : habits(std::move(habits)), roads(*city::RoadGraph::Current()), car(*GamePlayManager::Instance()->myCar)
    {
        listener = judge::ruleBroken.Add(&car, [this](const judge::Deed& deed, const Object*) {
            broken += fmt::format(" {} at {:.0f},{:.0f}", EnumName(deed.rule), place.x, place.y);
        });
        if (const auto* drivers = CityDrivers::Get().Drivers(); drivers && drivers->Player())
            nose = drivers->Player()->form.length / 2 + 0.2f, side = drivers->Player()->form.width / 2;
        if (!car.Get<TouchedThings>()) car.Owner().Add<TouchedThings>();
        TouchedThings::hit.clear();
        this->habits.braking *= 0.5f + 0.5f * RoadGrip::Current(); // on snow it is careful
        PlanWay();
        newcomer = std::make_unique<Newcomer>(car, way);
        newcomer->delay = 3;
    }
    ~LessonDriver() { judge::ruleBroken.Remove(listener); }

    // To be called before each frame; false once the level or the way is over, or the car stands for good.
    bool Drive()
    {
        const auto level = GamePlayManager::Instance();
        if (!level || level->currentGameState != AllGameStates::INGAME) return false;
        const Vector2 here = place = city::Flat(car.Owner().Position());
        health = level->currentDamage;
        driven += time::Delta();
        for (size_t i = at; i < std::min(at + 12, way.size()); ++i)
            if (glm::distance(way[i].place, here) < glm::distance(way[at].place, here)) at = i;
        newcomer->most = MostSpeed();
        MakeWay();
        newcomer->nearest = IsInBend() ? 4 + 1.4f * Longer() : 7; // else a long car would sway out of its bend
        if (stands > 3 && (at + 3 > bayAt || (habits.parksAskew && !TouchedThings::hit.empty()))) return false;
        if (!Parks() && (!habits.rollsBack || !RollsBack()) && !newcomer->Drive()) return false;
        // Keys that go down behind a dialog don't count: the foot comes off, and presses again.
        constexpr float Pays = 1.5f; // seconds
        if (framework::DialogManager::Count() > 0) paidAt = driven;
        if (driven - paidAt < Pays) input::SendKey("Up", false);
        Signal();
        const bool needsLights = habits.dipsLights && (Daylight::IsNight() || hasDarkPlaces);
        Press("L", needsLights && car.isUpperHeadlight != WantedBeam());
        stands = car.speed < 1 ? stands + time::Delta() : 0;
        if (stands > 0) CountStop();
        return !IsStuck();
    }

    // Where the car has come to, and in which state.
    std::string Tell() const
    {
        std::string stood;
        for (const Stop& stop : stops)
            if (stop.seconds > 3)
                stood += fmt::format(" {:.0f} s for {} at {:.0f},{:.0f}", stop.seconds, stop.why, stop.place.x,
                                     stop.place.y);
        return fmt::format("at {:.0f},{:.0f} after {:.0f} s, health {}; hit:{}; broken:{}; stood:{}", place.x, place.y,
                           driven, health, TouchedThings::hit, broken, stood);
    }
    struct Stop // where it stood still
    {
        std::string why;
        Vector2 place;
        float seconds;
    };
    const std::vector<Stop>& Stops() const { return stops; }
    bool IsStuck() const { return stands > Stuck; }
    bool TurnsUnsignalled() const { return turnsUnsignalled; } // at least once
    float Length() const { return static_cast<float>(way.size()) * Step; }
    float Apart() const { return glm::distance(way[at].place, city::Flat(car.Owner().Position())); } // from its way

private:
    static constexpr float Step = 1.5f;   // metres between two points of the way
    static constexpr float Stuck = 60;    // seconds
    static constexpr float Beside = 5;    // metres to the other lane of an avenue, and a little
    static constexpr float Patience = 25; // seconds, until it goes although others may come
    static constexpr float Lets = 4;      // seconds, until it goes past people who let it
    static constexpr int Beyond = 40;     // points of the way, behind where it ends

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

    float Longer() const { return std::max(nose - 3, 0.0f); } // metres of its nose, than a car's

    // ---- The way

    void PlanWay()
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
        for (const Newcomer::Point& point : way) allowed.push_back(point.speed);
        SlowDownAhead();
        for (const DrivingHabits::Swerve& one : habits.swerves) Swerve(one);
        for (const DrivingHabits::Rest& rest : habits.rests) StandAt(rest);
        for (const auto& goal : GamePlayManager::Instance()->allParkings)
            if (habits.waits > 0 && goal->isEndSpot && !goal->Get<OnRoad>()) PullIn(goal->Owner());
    }

    void DriveTo(const city::LanePlace& here, const city::LanePlace& there)
    {
        const bool isFirst = way.empty() && habits.via;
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
            if (goal->isEndSpot) lines.push_back({.at = way.size() + 1, .goal = goal});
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
        const float speed = way.back().speed;
        for (int i = 1; i <= Points; ++i) way.push_back({city::Flat(spot.ToWorld({0, 0, Step * float(i)})), speed});
        bayAt = way.size() + Points;
    }

    // Past the last checkpoint.
    void DriveOn(const city::LanePlace& from)
    {
        const float speed = way.empty() ? roads.lanes[from.lane].speedLimit * habits.hurry : way.back().speed;
        for (int i = 1; i <= Beyond; ++i)
            way.push_back({city::Flat(roads.PositionOf(roads.Ahead(from, Step * static_cast<float>(i)))), speed});
        bayAt = way.size() + Beyond; // nothing to stop for
    }

    city::LanePlace TakeShortcut()
    {
        Vector2 from = city::Flat(car.Owner().Position());
        for (const Vector2& to : habits.shortcut)
        {
            const float length = glm::distance(from, to);
            for (float along = 0; along < length; along += Step) way.push_back({Lerp(from, to, along / length), 25});
            from = to;
        }
        shortcutEnd = way.size();
        const Vector2 last = way.back().place - way[way.size() - 2].place;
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
                if (i == 0 && !way.empty()) // behind a goal
                {
                    turnings.push_back({way.size(), way.size() + 16, next == lane.left, false});
                    lines.push_back({.at = way.size(), .into = next});
                }
                AddCrossings(number, from, last);
                changes.emplace_back(way.size(), way.size() + static_cast<size_t>((last - from) / Step));
                for (float along = from; along < last; along += Step)
                    Add(Lerp(lane.line.At(along), roads.lanes[next].line.At(along), (along - from) / (last - from)),
                        lane);
                from = last;
                continue;
            }
            if (lane.turn == city::Turn::Left || lane.turn == city::Turn::Right)
                turnings.push_back({way.size(), way.size() + static_cast<size_t>(lane.line.Length() / Step),
                                    lane.turn == city::Turn::Left});
            if (lane.junction == city::None && next != city::None) AddLine(lane.stopLine, from, {0, lane.rule, next});
            AddCrossings(number, from, end);
            // To the left there is more room, but others wait at the line beside its tail.
            const float swing = lane.turn == city::Turn::Right                      ? Longer()
                                : lane.turn == city::Turn::Left && habits.swingsOut ? 0.8f * Longer()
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
                if (swing > 1 || glm::length(beyond) > 0.3f) this->way.back().speed = Walking;
            }
            from = 0;
        }
    }

    void AddCrossings(int lane, float from, float to)
    {
        for (int crossing = 0; crossing < std::ssize(roads.crossings); ++crossing)
            for (const city::LanePlace& stop : roads.crossings[crossing].stops)
                if (stop.lane == lane && stop.distance >= from && stop.distance <= to)
                    AddLine(stop.distance, from, {.crossing = crossing});
    }

    void AddLine(float distance, float from, Line line)
    {
        line.at = way.size() + static_cast<size_t>(std::max(distance - from, 0.0f) / Step);
        lines.push_back(line);
    }

    void Add(Vector3 place, const city::Lane& lane)
    {
        way.push_back({city::Flat(place), lane.speedLimit * habits.hurry});
    }

    // From the lane into the bay beside it, and on as far as one looks ahead.
    void TurnInto(Vector2 middle, Vector2 ahead)
    {
        const auto before = static_cast<size_t>(8 + 3 * Longer()); // points: a long car turns in flatter
        way.resize(way.size() - std::min(way.size(), before));
        const Vector2 from = way.empty() ? city::Flat(car.Owner().Position()) : way.back().place;
        const float length = std::max(glm::dot(middle - from, ahead), 3.0f);
        const Vector2 aside = middle - from - ahead * length;
        for (float along = Step; along < length + 12; along += Step)
        {
            const float share = Clamp01(along / (length - 2));
            way.push_back({from + ahead * along + aside * city::Smooth(share), 14});
            if (along <= length) bayAt = way.size();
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
        if (habits.parksAskew) corners.back() = city::Flat(goal.Owner().Position()), parking.reset();
        DriveTo(here, roads.Ahead(lane, glm::dot(corners[0] - from, street) - Before));
        turnings.push_back({way.size(), way.size() + 8, false, false});
        for (size_t i = 0; i < corners.size(); ++i)
            DriveRound(corners[i], corners[std::min(i + 1, corners.size() - 1)]);
        bayAt = way.size();
        const Vector2 ahead = glm::normalize(way.back().place - way[bayAt - 2].place);
        for (int i = 1; i < 12; ++i) way.push_back({way[bayAt - 1].place + ahead * (Step * float(i)), 12});
        bayAt += static_cast<std::ptrdiff_t>(std::round(habits.misjudges / Step));
    }

    // Towards a corner, and round it towards the next one.
    void DriveRound(Vector2 corner, Vector2 next)
    {
        constexpr float Radius = 5.5f;
        const float bend = next == corner ? 0 : Radius;
        const Vector2 from = way.back().place, ahead = glm::normalize(corner - from);
        for (float at = Step; at < glm::distance(from, corner) - bend; at += Step)
            way.push_back({from + ahead * at, 12});
        if (bend > 0) Bend(way.back().place, corner, corner + glm::normalize(next - corner) * bend);
    }

    void Bend(Vector2 from, Vector2 corner, Vector2 to)
    {
        const float steps = std::round((glm::distance(from, corner) + glm::distance(corner, to)) * 0.8f / Step);
        for (float i = 1; i <= steps; ++i)
            way.push_back({Lerp(Lerp(from, corner, i / steps), Lerp(corner, to, i / steps), i / steps), 10});
    }

    // The point of the way that lies at a place, the first time that it comes there; none where it leads past it.
    auto PointAt(Vector2 place, float reach = 1.5f)
    {
        const auto apart = [&](const Newcomer::Point& point) { return glm::distance(point.place, place); };
        constexpr float Later = 0.02f; // metres for each point: up a ramp it comes there again
        const auto point = std::ranges::min_element(way, {}, [&](const Newcomer::Point& point) {
            return apart(point) + Later * static_cast<float>(&point - way.data());
        });
        return apart(*point) < reach ? point : way.end();
    }

    // The same for a situation, which may stand in the other lane of an avenue.
    auto PointBeside(const Object& situation)
    {
        const auto point = PointAt(city::Flat(situation.Position()), Beside);
        const bool leadsThere = point != way.end() && point != way.begin() &&
                                glm::dot(point->place - (point - 1)->place, city::Flat(situation.Forward())) >= 0;
        return leadsThere ? point : way.end();
    }

    void HeedSituations()
    {
        if (habits.waits == 0) return;
        for (OnRoad* root : FindComponents<OnRoad>())
        {
            const auto point = PointBeside(root->Owner());
            if (point == way.end()) continue;
            if (Object* line = root->Owner().Find("Line"), *comes = root->Owner().Find("Comes"); line && comes)
                WaitOrPass(*line, static_cast<size_t>(point - way.begin()));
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
            const Vector2 middle = city::Flat(bay->Position()), half = city::Flat(bay->Right()) * (HalfCar + nose);
            const float aside = Door + std::max(side - Usual, 0.0f);
            constexpr float Slow =
                25; // as the speedometer shows it: faster, it would hardly notice a step aside that small
            const auto last = PointAt(middle + half, Beside);
            for (auto each = PointAt(middle - half * 2.0f, Beside); each < last; ++each)
                each->speed = std::min(each->speed, Slow);
            return habits.swerves.push_back({middle - half * 2.0f, middle + half, aside});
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
        if (PointAt(middle) == way.end()) return;
        const Vector2 half = ahead * (CityDrivers::FormOf(thing).length / 2 + nose);
        const city::LanePlace lane = roads.NearestLane(thing.Position(), thing.Forward());
        const float early = roads.lanes[lane.lane].left == city::None ? 0 : Early;
        habits.swerves.push_back({middle - half - ahead * early, middle + half, Aside});
    }

    void Swerve(const DrivingHabits::Swerve& swerve)
    {
        constexpr float Fast = 70;
        const auto from = PointAt(swerve.from, 5) - way.begin(), to = PointAt(swerve.to, 5) - way.begin();
        const bool isFast = from < std::ssize(way) && way[from].speed > Fast;
        const std::ptrdiff_t Ramp = isFast ? 22 : 9; // points
        constexpr float OtherLane = 2;               // metres
        if (from < std::ssize(way) && swerve.left > OtherLane)
        {
            if (!isFast) around.emplace_back(from, to);
            LookBehind(static_cast<size_t>(std::max<std::ptrdiff_t>(from - Ramp, 1)), static_cast<size_t>(from));
        }
        const auto old = way;
        for (auto i = std::max<std::ptrdiff_t>(from - Ramp, 1); i < std::min(to + Ramp, std::ssize(way) - 1); ++i)
        {
            const Vector2 ahead = glm::normalize(old[i + 1].place - old[i - 1].place);
            const float share = Clamp01(float(std::min(i - from + Ramp, to + Ramp - i)) / Ramp);
            way[i].place += Vector2(-ahead.y, ahead.x) * (swerve.left * city::Smooth(share));
        }
    }

    // Before a change to the lane on the left; others may be in it, and let the car in once it signals.
    void LookBehind(size_t at, size_t over)
    {
        const Vector2 from = way[at - 1].place, ahead = way[at].place - from;
        const city::LanePlace here = roads.NearestLane({from.x, 0, from.y}, {ahead.x, 0, ahead.y});
        if (const int left = here ? roads.lanes[here.lane].left : city::None; left != city::None)
            lines.push_back({.at = at, .into = left}), turnings.push_back({at, over, true, false});
    }

    void StandAt(const DrivingHabits::Rest& rest)
    {
        const auto at = static_cast<size_t>(PointAt(rest.at, Beside) - way.begin());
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
            if (from == way.end() || sign->Owner().name == "MinimumSpeed") continue;
            if (habits.waits == 0 && sign->Owner().Find("Comes")) continue;
            const auto* stretch = sign->Get<Stretch>();
            const auto length = static_cast<std::ptrdiff_t>(((stretch ? stretch->length : 0) + 24) / Step);
            for (auto point = from; point < std::min(from + length, way.end()); ++point)
                point->speed = std::min(point->speed, sign->speed * habits.hurry);
        }
    }

    // Before bends, and before all that is slower.
    void SlowDownAhead()
    {
        for (size_t i = 2; i + 2 < way.size(); ++i)
        {
            const Vector2 in = way[i].place - way[i - 2].place, out = way[i + 2].place - way[i].place;
            const float bend = std::abs(std::atan2(in.x * out.y - in.y * out.x, glm::dot(in, out)));
            if (bend > 0.02f)
                way[i].speed = std::min(
                    way[i].speed, std::max(ShownSpeed(std::sqrt(habits.cornering * glm::length(in) / bend)), 7.0f));
        }
        for (size_t i = way.size() - 1; i-- > 0;)
            way[i].speed = std::min(way[i].speed, SpeedBefore(Step, way[i + 1].speed));
    }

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

    // Where it has to follow its way closely.
    bool IsInBend() const
    {
        const auto isThere = [&](size_t from, size_t to) { return at + 4 > from && at < to + 4; };
        return at + (habits.bay ? 24 : 12) > bayAt ||
               std::ranges::any_of(turnings, [&](const Turning& one) { return isThere(one.from, one.to); }) ||
               std::ranges::any_of(around, [&](const auto& one) { return isThere(one.first, one.second); }) || IsBent();
    }

    // The street itself: who looks too far ahead there cuts it, over the middle line.
    bool IsBent() const
    {
        constexpr size_t Reach = 6;       // points of the way
        constexpr float Straight = 0.94f; // the cosine of 20 degrees
        const auto wayAt = [&](size_t point) { return glm::normalize(way[point + 1].place - way[point].place); };
        return at + Reach + 1 < way.size() && glm::dot(wayAt(at), wayAt(at + Reach)) < Straight;
    }

    // ---- The pedals

    // From which a car comes down to another one over a distance.
    float SpeedBefore(float distance, float then = 0) const
    {
        const float velocity = then / ShownSpeed(1);
        return ShownSpeed(std::sqrt(velocity * velocity + 2 * habits.braking * std::max(distance, 0.0f)));
    }

    float DistanceTo(size_t point) const { return (static_cast<float>(point) - static_cast<float>(at)) * Step; }

    // Metres by which the car is past its point of the way.
    float PastPoint() const
    {
        const Vector2 ahead = at + 1 < way.size() ? way[at + 1].place - way[at].place : Vector2(0);
        return glm::length(ahead) > 0 ? glm::dot(place - way[at].place, glm::normalize(ahead)) : 0;
    }

    // What asks for the lowest speed.
    struct Limit
    {
        float speed = 1000;
        std::string why;

        void Heed(float other, const std::string& reason)
        {
            if (other < speed) speed = other, why = reason;
        }
    };

    void CountStop()
    {
        if (stops.empty() || stops.back().why != limit.why || glm::distance(stops.back().place, place) > 3)
            stops.push_back({limit.why, place, 0});
        stops.back().seconds += time::Delta();
    }

    float MostSpeed()
    {
        limit = {};
        if (at < shortcutEnd) return limit.speed;
        limit.Heed(SpeedBefore(0.5f * DistanceTo(bayAt)), "the end");
        limit.Heed(allowed[at], "a sign"); // up to where it ends, however far ahead it looks

        constexpr float Long = 4, Slow = 12; // metres; as the speedometer shows it: a long car swings from side to side
        if (nose > Long && IsInCorner(at)) limit.Heed(Slow, "a corner");
        HeedOthers();
        for (Sight& sight : sights)
            if (const float speed = SpeedBySight(sight); speed < limit.speed) limit.Heed(speed, sight.eyes.waitsFor);
        for (Line& line : lines)
        {
            const float distance = DistanceTo(line.at) - nose;
            if (distance < (line.goal ? -3 : -1) || distance > 60) continue;
            if (distance < 2.5f && stands > 0.3f) line.hasStopped = true;
            const bool looks = line.rule == city::Rule::Yield || line.rule == city::Rule::RightFirst;
            if (looks && habits.givesWay) limit.Heed(SpeedBefore(distance - 6, 15), "a junction");
            line.waits = MustWait(line, distance);
            const bool isDone = line.goal && !line.goal->IsEnabled();
            if (isDone || (!line.goal && line.waits && car.speed < 1)) line.waited += time::Delta();
            const float gap = line.situation                ? 4.0f
                              : line.crossing == city::None ? 0.5f
                                                            : 2.5f; // metres: people need more room
            if (line.waits) limit.Heed(SpeedBefore(distance - PastPoint() - gap), NameOf(line));
        }
        return limit.speed;
    }

    static std::string NameOf(const Line& line)
    {
        if (line.goal) return "a goal";
        if (line.rests > 0) return "a rest";
        if (line.situation) return line.situation->Parent()->name;
        if (line.into != city::None) return "a gap";
        if (line.crossing != city::None) return "people who cross";
        return line.rule == city::Rule::Lights ? "a light" : "a junction";
    }

    // Before the first place of its way that isn't free, or won't be soon.
    float SpeedBySight(Sight& sight)
    {
        constexpr float Far = 60, Near = 30, Careful = 12; // metres, and as the speedometer shows it
        const float away = DistanceTo(sight.at);
        if (std::abs(away) > Far || sight.waited > habits.waits) return 1000;
        sight.eyes.room = side + (stands > Lets ? Eyes::Tight : Eyes::Room);
        sight.eyes.Look();
        for (size_t point = at + 1; point + 1 < std::min(at + 55, way.size()); ++point)
        {
            const Vector2 ahead = glm::normalize(way[point + 1].place - way[point].place);
            const std::optional<float> speed = sight.eyes.WhoIsAt(newcomer->Place(point), ahead);
            if (!speed) continue;
            float before = 0; // the last free piece between two points
            while (before < 0.9f &&
                   !sight.eyes.WhoIsAt(Lerp(newcomer->Place(point - 1), newcomer->Place(point), before), ahead))
                before += 0.25f;
            const float room = DistanceTo(point - 1) - PastPoint() + before * Step + sight.eyes.away - nose -
                               (habits.gap > 0 ? habits.gap : 2);
            const float gap = *speed < 1 ? std::min(room, RoomBeforeJunction(point)) : room - 1 - *speed * 0.4f;
            if (gap < Near && car.speed < 1) sight.waited += time::Delta();
            const bool leadsOn = *speed >= 1; // ducks waddle
            return gap < 0 && !leadsOn ? 0 : SpeedBefore(gap, leadsOn ? ShownSpeed(*speed) : 0);
        }
        return sight.eyes.IsAstir() && away > 0 ? SpeedBefore(away - nose, Careful) : 1000;
    }

    // A car that would have to stop on a crossing stays before it.
    float RoomBeforeJunction(size_t blocked) const
    {
        constexpr float LineToCrossing = 6; // metres, from where it waits to where the junction begins
        float room = 1000;
        for (const Line& line : lines)
        {
            if (line.way == city::None || line.at > blocked || DistanceTo(line.at) < nose - 1) continue;
            const float behind = LineToCrossing + roads.lanes[line.way].line.Length() + 2 * nose;
            if (DistanceTo(blocked) - DistanceTo(line.at) < behind)
                room = std::min(room, DistanceTo(line.at) - nose - 0.5f);
        }
        return room;
    }

    // Presses the brake again where it should drive off, and so reverses for a while.
    bool RollsBack()
    {
        constexpr float Seconds = 5; // without a foot on any pedal
        for (Line& line : lines)
        {
            if (!line.goal || line.goal->IsEnabled() || (line.rolled += time::Delta()) > Seconds) continue;
            for (const char* pedal : {"Up", "Down"}) input::SendKey(pedal, false);
            return true;
        }
        return false;
    }

    // Once it is beside the place and slow.
    bool Parks()
    {
        if (!parking || (!isParking && (at + 2 < bayAt || car.speed > 4))) return false;
        isParking = true;
        parking->Drive();
        return true;
    }

    bool MustWait(const Line& line, float distance) const
    {
        if (line.rests > 0) return line.waited < line.rests;
        if (line.goal) return line.goal->IsEnabled() || line.waited < habits.lingers;
        if (line.situation) return line.situation->IsActive() && line.waited < habits.waits;
        if (line.into != city::None) return habits.waits > 0 && IsBeside(line.into);
        if (line.crossing != city::None)
            return habits.givesWay && traffic::CrossingsInUse()[line.crossing].HasPeople(0, 60);
        const bool canStop = line.waits || car.speed < SpeedBefore(distance * 1.2f) + 3;
        const city::Lane& through = roads.lanes[line.way];
        if (line.rule == city::Rule::Stop && habits.stops && !line.hasStopped) return true;
        const city::Signal wanted = habits.waitsForGreen ? city::Signal::Green : city::Signal::Red;
        if (line.rule == city::Rule::Lights && canStop &&
            roads.SignalAt(through.junction, through.signal, time::Now()) != wanted)
        {
            if (!habits.waitsForGreen && stands > 3) // it would stay green until somebody else wants to go
                city::City::ChangeLights(through.junction, city::OthersThan(through.signal), city::Signal::Green);
            return true;
        }
        const float untilThere = Clamp01(distance / std::max(car.speed / ShownSpeed(1), 1.0f)); // seconds
        const float soon = (car.speed < 5 ? 4 : 3 + untilThere) + 0.7f * Longer(); // which it is across the street
        return habits.givesWay && canStop && distance < 20 && stands < Patience &&
               std::ranges::any_of(through.yieldsTo, [&](int other) { return IsComing(other, soon); });
    }

    // A car in that lane, or soon: it comes from behind, or is slower.
    bool IsBeside(int lane) const
    {
        constexpr float Near = 6, LetIn = 5, Soon = 1.5f; // metres, seconds
        const traffic::Drivers* drivers = CityDrivers::Get().Drivers();
        const float speed = car.speed / ShownSpeed(1);
        for (int i = 0; drivers && i < std::ssize(drivers->cars); ++i)
        {
            const traffic::Driver& other = drivers->cars[i];
            if (other.lane != lane) continue;
            const Vector3 away = drivers->PlaceOf(i).position - car.Owner().Position();
            const float ahead = glm::dot(away, car.Owner().Forward());
            if (ahead < -LetIn && other.speed < 0.5f) continue; // it lets this one in
            if (ahead > -Near - other.speed * Soon && ahead < Near + std::max(speed - other.speed, 0.0f) * Soon)
                return true;
        }
        return false;
    }

    // A car that will be on that way through a junction in so many seconds.
    static bool IsComing(int other, float soon)
    {
        constexpr float Near = 6; // metres
        const traffic::Drivers* drivers = CityDrivers::Get().Drivers();
        const auto& lanes = city::RoadGraph::Current()->lanes;
        return drivers && std::ranges::any_of(drivers->cars, [&](const traffic::Driver& driver) {
                   if (driver.lane == city::None || (driver.speed < 0.5f && driver.stood > 1)) return false;
                   if (driver.lane == other) return true;
                   float away = lanes[driver.lane].line.Length() - driver.at;
                   for (const int next : driver.next)
                   {
                       if (next == city::None || away > driver.speed * soon + Near) return false;
                       if (next == other) return true;
                       away += lanes[next].line.Length();
                   }
                   return false;
               });
    }

    void HeedOthers()
    {
        const traffic::Drivers* drivers = CityDrivers::Get().Drivers();
        if (!drivers) return;
        const float beside = stands > Lets ? Eyes::Tight : 0.7f; // metres, from people: they step aside
        const float room = (drivers->Player() ? drivers->Player()->form.width / 2 : 1) + beside;
        if (habits.givesWay)
            for (const SmartPedestrian* person : Crowd::Get().People())
            {
                const Vector2 place = city::Flat(person->Owner().Position());
                for (size_t point = at + 1; point < std::min({at + 14, bayAt, way.size()}); ++point)
                    if (glm::distance(newcomer->Place(point), place) < room)
                        limit.Heed(SpeedBefore(DistanceTo(point) - nose - 2), "people");
            }
        for (const traffic::Guest& thing : drivers->guests)
            if (thing.isThing)
                for (size_t point = at + 2; point < std::min(at + 30, way.size()); ++point)
                    if (glm::distance(newcomer->Place(point), city::Flat(thing.position)) < thing.form.width / 2 + 0.9f)
                    {
                        const float apart = habits.tailgates ? 1 : 2 + thing.speed * 0.6f; // metres
                        const float gap = DistanceTo(point) - nose - thing.form.length / 2 - apart;
                        limit.Heed(gap < 0 ? 0 : SpeedBefore(gap, ShownSpeed(thing.speed)), "a thing");
                        break;
                    }
        HeedTurning(*drivers);
        const auto& cars = drivers->cars;
        const Vector2 here = city::Flat(car.Owner().Position());
        for (int i = 0; i < std::ssize(cars); ++i)
        {
            if (cars[i].lane == city::None) continue;
            const auto [middle, turn, steer] = drivers->PlaceOf(i);
            const Vector2 place = city::Flat(middle);
            if (glm::distance(place, here) > 45) continue;
            // A car that turns off has its tail in the way for longer, and all of its length where it stands across.
            const float half = cars[i].form.length / 2;
            const bool isAlong = std::abs(glm::dot(turn * Forward, car.Owner().Forward())) > 0.9f;
            const Vector2 ends = city::Flat(turn * Forward) * (isAlong ? half - 1 : half);
            constexpr float Over = 2.5f; // metres: a car that signals beside the way comes over, and goes first
            const bool letsGo = drivers->Player()->hasTurn > 0 && cars[i].stood > 1;
            const bool isSeen =
                habits.waits > 0 && isAlong && !letsGo && glm::dot(turn * Forward, car.Owner().Forward()) > 0;
            const float over = isSeen ? Over * float(cars[i].indicates) : 0;
            const Vector2 aside = city::Flat(turn * Right) * over;
            const auto apart = [&](Vector2 from) {
                const float along = Clamp(glm::dot(from - place, ends) / glm::dot(ends, ends), -1.0f, 1.0f);
                const Vector2 there = place + ends * along;
                return std::min(glm::distance(from, there), glm::distance(from, there + aside));
            };
            const float near = (isAlong ? 0.9f : side + 0.3f) + cars[i].form.width / 2; // metres: a tail swings out
            const float late = std::min(car.speed * 0.03f, 1.1f); // by which it lags on its way to the other lane
            // A long car that swings out in a corner doesn't squeeze past who waits in the street behind it.
            const auto swing = [&](size_t point) {
                const Vector2 ahead = way[point].place - way[point - 1].place;
                const bool goesThere = glm::dot(city::Flat(turn * Forward), ahead) > 0.7f * glm::length(ahead);
                return goesThere && IsInCorner(point) ? 0.6f * Longer() : 0;
            };
            for (size_t point = at + 2; point < std::min(at + 30, way.size()); ++point)
                if (apart(newcomer->Place(point)) < near + swing(point) + (LeavesLane(point) ? late : 0))
                {
                    const float gap = DistanceTo(point) - nose - 3 - cars[i].speed * 0.4f;
                    limit.Heed(gap < 0 ? 0 : SpeedBefore(gap, ShownSpeed(cars[i].speed)), "a car");
                    break;
                }
        }
    }

    // Cars that turn off across the way, and will be on it in a moment.
    void HeedTurning(const traffic::Drivers& drivers)
    {
        constexpr float Moment = 1.2f, Near = 1.8f; // seconds, metres
        for (const traffic::Driver& other : drivers.cars)
        {
            if (other.lane == city::None || roads.lanes[other.lane].junction == city::None || other.speed < 1) continue;
            const city::Curve& line = roads.lanes[other.lane].line;
            const float soon = std::min(other.at + other.speed * Moment, line.Length());
            const Vector3 ahead = line.WayAt(soon);
            if (glm::dot(ahead, car.Owner().Forward()) > 0.5f) continue;
            for (size_t point = at + 2; point < std::min(at + 30, way.size()); ++point)
                if (glm::distance(newcomer->Place(point), city::Flat(line.At(soon))) < Near)
                {
                    limit.Heed(SpeedBefore(DistanceTo(point) - nose - 3), "a car that turns");
                    break;
                }
        }
    }

    // For a siren from behind: into the lane on the right, or else to the edge of its own, and slowly.
    void MakeWay()
    {
        constexpr float Aside = 1.1f, Pace = 2, Slow = 20; // metres, metres per second, as the speedometer shows it
        hearsSiren = habits.waits > 0 && HearsSiren();
        float right = 0;
        if (hearsSiren && !IsInBend()) // in a corner it would be on the pavement
        {
            const Vector3 here(way[at].place.x, car.Owner().Position().y, way[at].place.y);
            const city::LanePlace place = roads.NearestLane(here, car.Owner().Forward());
            const int beside = place ? roads.lanes[place.lane].right : city::None;
            const bool isBlocked = beside != city::None && IsBlocked(beside);
            const bool canChange = beside != city::None && !isBlocked && (newcomer->right > Aside || !IsBeside(beside));
            right = canChange ? roads.lanes[beside].width : isBlocked ? 0 : Aside;
            if (!canChange) newcomer->most = std::min(newcomer->most, Slow);
        }
        newcomer->right = engine::MoveToward(newcomer->right, right, Pace * time::Delta());
    }

    // Somebody has broken down there, say.
    bool IsBlocked(int lane) const
    {
        constexpr float Far = 70, Passed = -8; // metres
        return std::ranges::any_of(CityDrivers::Get().Drivers()->guests, [&](const traffic::Guest& thing) {
            const float ahead = glm::dot(thing.position - car.Owner().Position(), car.Owner().Forward());
            return thing.isThing && thing.place.lane == lane && ahead > Passed && ahead < Far;
        });
    }

    bool HearsSiren() const
    {
        constexpr float Near = 70, Passed = 6; // metres
        const traffic::Drivers* drivers = CityDrivers::Get().Drivers();
        if (!drivers) return false;
        for (int i = 0; i < std::ssize(drivers->cars); ++i)
        {
            if (drivers->cars[i].lane == city::None || !drivers->cars[i].isUrgent) continue;
            const auto [position, rotation, steer] = drivers->PlaceOf(i);
            const Vector3 to = position - car.Owner().Position();
            const float ahead = glm::dot(to, car.Owner().Forward());
            const bool comesAlong = glm::dot(rotation * Forward, car.Owner().Forward()) > 0.5f;
            if (comesAlong && glm::length(to) < Near && ahead < Passed) return true;
        }
        return false;
    }

    // ---- The blinkers

    void Signal()
    {
        constexpr size_t Ahead = 18, Early = 100; // points of the way: the game forgives 80
        const size_t ahead = habits.signalsEarly ? Early : Ahead;
        const auto turning = std::ranges::find_if(
            turnings, [&](const Turning& one) { return at + ahead > one.from && at < one.to + 2 && habits.signals; });
        const bool turns = turning != turnings.end();
        turnsUnsignalled |= turns && turning->isJudged && at >= turning->from && at < turning->from + 3 &&
                            !(turning->left ? car.isLeftBlinkerOn : car.isRightBlinkerOn);
        if (habits.signalsEarly && (!turns || std::exchange(signalled, turning->from) == turning->from))
            return Press("Q", false), Press("E", false);
        // One blinker puts out the other.
        const bool left = turns && turning->left, right = turns ? !turning->left : hearsSiren;
        Press("Q", left != car.isLeftBlinkerOn && !right);
        Press("E", right != car.isRightBlinkerOn && !left);
    }

    VehicleControl::Beam WantedBeam() const
    {
        constexpr float Early = 10; // metres before somebody comes in sight
        const auto isNear = [this](const DippedHeadlights* zone) {
            const float ahead = car.Owner().ToLocal(zone->Owner().Position()).z;
            return ahead > 0 && ahead < Early;
        };
        const bool isDark = hasDarkRoads && HighBeamReminder::IsRoadFree() &&
                            std::ranges::none_of(FindComponents<DippedHeadlights>(), isNear);
        return isDark ? VehicleControl::Beam::High : VehicleControl::Beam::Low;
    }

    // Presses a key for one frame, and gives the game a moment to follow.
    void Press(const char* key, bool press)
    {
        int& wait = waits[key[0]];
        if (wait > 0 && --wait == 9) engine::input::SendKey(key, false);
        if (press && wait == 0) engine::input::SendKey(key, true), wait = 11;
    }

    HandlerId listener = 0;
    DrivingHabits habits;
    const bool hasDarkPlaces = !FindComponents<DippedHeadlights>().empty(); // on its way, such as a tunnel
    const bool hasDarkRoads = !FindComponents<HighBeamReminder>().empty();  // without lamps
    const city::RoadGraph& roads;
    VehicleControl& car;
    float nose = 2.4f, side = 0.9f; // metres from the middle of the car to its front, and a little; to its side
    std::vector<Newcomer::Point> way;
    std::vector<float> allowed; // by the signs, at each of its points
    std::vector<Line> lines;
    std::vector<Sight> sights;
    std::vector<Turning> turnings;
    std::vector<std::pair<size_t, size_t>> around;  // something: from one point of the way to another
    std::vector<std::pair<size_t, size_t>> changes; // of lane, likewise
    std::unique_ptr<Newcomer> newcomer;
    size_t at = 0, bayAt = 0, shortcutEnd = 0;
    std::optional<Parking> parking;
    bool isParking = false;
    std::map<char, int> waits; // frames, by the key
    size_t signalled = 0;      // for the turning that begins there
    bool turnsUnsignalled = false, hearsSiren = false;
    float stands = 0, driven = 0; // seconds
    Limit limit;                  // of this frame
    std::vector<Stop> stops;
    float paidAt = -1000; // or answered another dialog
    Vector2 place{0};
    int health = 0;
    std::string broken; // rules, and where
};
