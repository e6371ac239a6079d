// Drives a level of the city from its start by all goals into the bay, with the keys of the keyboard. Keeps the rules, but for
// those that its habits break.
//
//     LessonDriver driver({.stops = false});
//     while (driver.Drive()) Frames(1);
#pragma once

#include "city/city.h"
#include "core/state/run.h"
#include "engine/core/time.h"
#include "engine/render/light.h"
#include "framework/dialogs/dialog_manager.h"
#include "play/hud/ui_manager.h"
#include "rules/zones/headlights.h"
#include "rules/zones/judge.h"
#include "rules/zones/stop_line.h"
#include "support/lesson_way.h"
#include "traffic/people/smart_pedestrian.h"
#include "vehicle/driving/road_grip.h"

#include <map>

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
    explicit LessonDriver(DrivingHabits habits = {}) : habits(ForThisRoad(std::move(habits)))
    {
        listener = judge::ruleBroken.Add(&car, [this](const judge::Deed& deed, const Object*) {
            broken += fmt::format(" {} at {:.0f},{:.0f}", EnumName(deed.rule), place.x, place.y);
        });
        if (!car.Get<TouchedThings>()) car.Owner().Add<TouchedThings>();
        TouchedThings::hit.clear();
        newcomer.delay = this->habits.fumbles ? 8 : 3;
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
        for (size_t i = at; i < std::min(at + 12, way.points.size()); ++i)
            if (glm::distance(way.points[i].place, here) < glm::distance(way.points[at].place, here)) at = i;
        newcomer.most = MostSpeed();
        MakeWay();
        newcomer.nearest =
            way.IsInBend(at) ? 4 + 1.4f * size.Longer() : 7; // else a long car would sway out of its bend
        if (stands > 3 && (at + 3 > way.bayAt || (habits.parksAskew && !TouchedThings::hit.empty()))) return false;
        if (!Parks() && (!habits.rollsBack || !RollsBack()) && !newcomer.Drive()) return false;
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
    std::optional<bool> TurnsLeftNext() const // else right; none: straight on to the end
    {
        const auto next = std::ranges::find_if(
            way.turnings, [&](const LessonWay::Turning& one) { return one.isJudged && one.to > at; });
        return next == way.turnings.end() ? std::nullopt : std::optional(next->left);
    }
    // A spot beside the lane in which its way ends: until there the street may bend.
    bool ComesOnRight(const Vector3& spot) const
    {
        constexpr size_t Before = 14; // points: still in that lane
        const size_t from = std::min(way.bayAt, way.points.size() - 1) - std::min(way.bayAt, Before);
        const Vector2 ahead = way.points[from + 1].place - way.points[from].place;
        const city::LanePlace lane = roads.NearestLane(spot, Vector3(ahead.x, 0, ahead.y));
        return glm::dot(spot - roads.PositionOf(lane), glm::cross(Up, roads.WayOf(lane))) > 0;
    }
    bool TurnsUnsignalled() const { return turnsUnsignalled; } // at least once
    float Length() const { return static_cast<float>(way.points.size()) * Step; }
    float Apart() const // from its way
    {
        return glm::distance(way.points[at].place, city::Flat(car.Owner().Position()));
    }

private:
    static constexpr float Step = LessonWay::Step;
    static constexpr float Stuck = 60;    // seconds
    static constexpr float Patience = 25; // seconds, until it goes although others may come
    static constexpr float Lets = 4;      // seconds, until it goes past people who let it

    static DrivingHabits ForThisRoad(DrivingHabits habits)
    {
        habits.braking *= 0.5f + 0.5f * RoadGrip::Current(); // on snow it is careful
        return habits;
    }

    // ---- The pedals

    float DistanceTo(size_t point) const { return (static_cast<float>(point) - static_cast<float>(at)) * Step; }

    // Metres by which the car is past its point of the way.
    float PastPoint() const
    {
        const Vector2 ahead = at + 1 < way.points.size() ? way.points[at + 1].place - way.points[at].place : Vector2(0);
        return glm::length(ahead) > 0 ? glm::dot(place - way.points[at].place, glm::normalize(ahead)) : 0;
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
        if (at < way.shortcutEnd) return limit.speed;
        limit.Heed(habits.SpeedBefore(0.5f * DistanceTo(way.bayAt)), "the end");
        limit.Heed(way.allowed[at], "a sign"); // up to where it ends, however far ahead it looks

        constexpr float Long = 4, Slow = 12; // metres; as the speedometer shows it: a long car swings from side to side
        if (size.nose > Long && (way.IsInCorner(at) || way.IsBent(at))) limit.Heed(Slow, "a bend");
        HeedOthers();
        for (LessonWay::Sight& sight : way.sights)
            if (const float speed = SpeedBySight(sight); speed < limit.speed) limit.Heed(speed, sight.eyes.waitsFor);
        for (LessonWay::Line& line : way.lines)
        {
            const bool isMiddle = line.goal && line.goal->reach > 0; // else its nose stops there
            const float distance = DistanceTo(line.at) - (isMiddle ? 0 : size.nose);
            const bool hidesLine = line.rule != city::Rule::Free || (line.situation && line.situation->Get<StopLine>());
            const float late = hidesLine ? habits.late : 0;
            // With the nose on it, too, and so is a light by whoever had to stop there.
            const bool isSeen =
                line.goal || line.crossing != city::None || (line.rule == city::Rule::Lights && stands > 0);
            if (distance < (isSeen ? -3 : -1 - 2 * late) || distance > 60) continue;
            if (distance < 2.5f && stands > 0.3f) line.hasStopped = true;
            const bool looks = line.rule == city::Rule::Yield || line.rule == city::Rule::RightFirst;
            if (looks && habits.givesWay) limit.Heed(habits.SpeedBefore(distance - 6, 15), "a junction");
            line.waits = MustWait(line, distance);
            const bool isDone = line.goal && !line.goal->IsEnabled();
            if (isDone || (!line.goal && line.waits && car.speed < 1)) line.waited += time::Delta();
            const float gap = line.situation                ? 4.0f
                              : line.crossing == city::None ? 0.5f
                                                            : 2.5f; // metres: people need more room
            if (line.waits) limit.Heed(habits.SpeedBefore(distance + late - PastPoint() - gap), NameOf(line));
        }
        constexpr float Hesitates = 1.5f; // seconds
        if (limit.speed < 1) stoppedAt = driven;
        return habits.fumbles && driven - stoppedAt < Hesitates ? 0 : limit.speed;
    }

    static std::string NameOf(const LessonWay::Line& line)
    {
        if (line.goal) return "a goal";
        if (line.rests > 0) return "a rest";
        if (line.situation) return line.situation->Parent()->name;
        if (line.into != city::None) return "a gap";
        if (line.crossing != city::None) return "people who cross";
        return line.rule == city::Rule::Lights ? "a light" : "a junction";
    }

    // Before the first place of its way that isn't free, or won't be soon.
    float SpeedBySight(LessonWay::Sight& sight)
    {
        constexpr float Far = 60, Near = 30, Careful = 12; // metres, and as the speedometer shows it
        const float away = DistanceTo(sight.at);
        if (std::abs(away) > Far || sight.waited > habits.waits) return 1000;
        sight.eyes.room = size.side + (stands > Lets ? Eyes::Tight : Eyes::Room);
        sight.eyes.Look();
        for (size_t point = at + 1; point + 1 < std::min(at + 55, way.points.size()); ++point)
        {
            const Vector2 ahead = glm::normalize(way.points[point + 1].place - way.points[point].place);
            const std::optional<float> speed = sight.eyes.WhoIsAt(newcomer.Place(point), ahead);
            if (!speed) continue;
            float before = 0; // the last free piece between two points
            while (before < 0.9f &&
                   !sight.eyes.WhoIsAt(Lerp(newcomer.Place(point - 1), newcomer.Place(point), before), ahead))
                before += 0.25f;
            const float room = DistanceTo(point - 1) - PastPoint() + before * Step + sight.eyes.away - size.nose -
                               (habits.gap > 0 ? habits.gap : 2);
            const float gap = *speed < 1 ? std::min(room, RoomBeforeJunction(point)) : room - 1 - *speed * 0.4f;
            if (gap < Near && car.speed < 1) sight.waited += time::Delta();
            const bool leadsOn = *speed >= 1; // ducks waddle
            return gap < 0 && !leadsOn ? 0 : habits.SpeedBefore(gap, leadsOn ? ShownSpeed(*speed) : 0);
        }
        return sight.eyes.IsAstir() && away > 0 ? habits.SpeedBefore(away - size.nose, Careful) : 1000;
    }

    // A car that would have to stop on a crossing stays before it.
    float RoomBeforeJunction(size_t blocked) const
    {
        constexpr float LineToCrossing = 6; // metres, from where it waits to where the junction begins
        float room = 1000;
        for (const LessonWay::Line& line : way.lines)
        {
            if (line.way == city::None || line.isInside || line.at > blocked || DistanceTo(line.at) < size.nose - 1)
                continue;
            const float behind = LineToCrossing + roads.lanes[line.way].line.Length() + 2 * size.nose;
            if (DistanceTo(blocked) - DistanceTo(line.at) < behind)
                room = std::min(room, DistanceTo(line.at) - size.nose - 0.5f);
        }
        return room;
    }

    // Presses the brake again where it should drive off, and so reverses for a while.
    bool RollsBack()
    {
        constexpr float Seconds = 5; // without a foot on any pedal
        for (LessonWay::Line& line : way.lines)
        {
            if (!line.goal || line.goal->IsEnabled() || (line.rolled += time::Delta()) > Seconds) continue;
            for (const char* pedal : {"Up", "Down"}) input::SendKey(pedal, false);
            return true;
        }
        return false;
    }

    // Once it is beside the place and slow, and has stopped where it was to.
    bool Parks()
    {
        const auto isAhead = [](const LessonWay::Line& line) { return line.goal && line.goal->IsEnabled(); };
        if (!way.parking || (!isParking && (at + 2 < way.bayAt || car.speed > 4))) return false;
        if (!isParking && std::ranges::any_of(way.lines, isAhead)) return false;
        isParking = true;
        way.parking->Drive();
        return true;
    }

    bool MustWait(const LessonWay::Line& line, float distance) const
    {
        if (line.rests > 0) return line.waited < line.rests;
        if (line.goal) return line.goal->IsEnabled() || line.waited < habits.lingers;
        if (line.situation) return line.situation->IsActive() && line.waited < habits.waits;
        if (line.into != city::None) return habits.waits > 0 && IsBeside(line.into);
        if (line.crossing != city::None)
            return habits.givesWay && traffic::CrossingsInUse()[line.crossing].HasPeople(0, 60);
        const bool canStop = line.waits || car.speed < habits.SpeedBefore(distance * 1.2f) + 3;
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
        const float soon = (car.speed < 5 ? 4 : 3 + untilThere) + 0.7f * size.Longer(); // which it is across the street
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
        constexpr float Near = 6, SettingOff = 3; // metres, metres per second
        const traffic::Drivers* drivers = CityDrivers::Get().Drivers();
        const city::RoadGraph& roads = *city::RoadGraph::Current();
        const auto& lanes = roads.lanes;
        const bool hasGreen =
            lanes[other].signal != city::None &&
            roads.SignalAt(lanes[other].junction, lanes[other].signal, time::Now()) == city::Signal::Green;
        return drivers && std::ranges::any_of(drivers->cars, [&](const traffic::Driver& driver) {
                   // Whoever waited at a light that is green now, also as the second one there, or let somebody with a siren
                   // pass, is about to come.
                   using enum traffic::Reason;
                   constexpr float Second = 12; // metres before the junction
                   const bool isFirst = driver.reason == None || driver.reason == Light ||
                                        (driver.reason == Front && driver.lane != city::None &&
                                         lanes[driver.lane].line.Length() - driver.at < Second);
                   const bool setsOff = hasGreen && driver.speed < SettingOff && (driver.stood == 0 || isFirst);
                   if (driver.lane == city::None || (driver.speed < 0.5f && driver.stood > 1 && !setsOff)) return false;
                   if (driver.lane == other) return true;
                   const float speed = setsOff ? SettingOff : driver.speed;
                   float away = lanes[driver.lane].line.Length() - driver.at;
                   for (const int next : driver.next)
                   {
                       if (next == city::None || away > speed * soon + Near) return false;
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
                for (size_t point = at + 1; point < std::min({at + 14, way.bayAt, way.points.size()}); ++point)
                    if (glm::distance(newcomer.Place(point), place) < room)
                        limit.Heed(habits.SpeedBefore(DistanceTo(point) - size.nose - 2), "people");
            }
        for (const traffic::Guest& thing : drivers->guests)
            if (thing.isThing)
                for (size_t point = at + 2; point < std::min(at + 30, way.points.size()); ++point)
                    if (glm::distance(newcomer.Place(point), city::Flat(thing.position)) < thing.form.width / 2 + 0.9f)
                    {
                        const float apart = habits.tailgates ? 1 : 2 + thing.speed * 0.6f; // metres
                        const float gap = DistanceTo(point) - size.nose - thing.form.length / 2 - apart;
                        limit.Heed(gap < 0 ? 0 : habits.SpeedBefore(gap, ShownSpeed(thing.speed)), "a thing");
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
            const float side =
                newcomer.right > 0 ? std::max(size.side, 0.9f) : 0.9f; // at the edge it squeezes past nobody
            const float near =
                (isAlong ? side : size.side + 0.3f) + cars[i].form.width / 2; // metres: a tail swings out
            const float late = std::min(car.speed * 0.03f, 1.1f); // by which it lags on its way to the other lane
            // A long car that swings out in a corner doesn't squeeze past who waits in the street behind it.
            const auto swing = [&](size_t point) {
                const Vector2 ahead = way.points[point].place - way.points[point - 1].place;
                const bool goesThere = glm::dot(city::Flat(turn * Forward), ahead) > 0.7f * glm::length(ahead);
                constexpr float Cuts = 0.3f; // metres, towards whoever turns there, too
                return !way.IsInCorner(point) ? 0 : goesThere ? 0.6f * size.Longer() : isAlong ? 0 : Cuts;
            };
            for (size_t point = at + 2; point < std::min(at + 30, way.points.size()); ++point)
                if (apart(newcomer.Place(point)) < near + swing(point) + (way.LeavesLane(point) ? late : 0))
                {
                    const float gap = DistanceTo(point) - size.nose - 3 - cars[i].speed * 0.4f;
                    limit.Heed(gap < 0 ? 0 : habits.SpeedBefore(gap, ShownSpeed(cars[i].speed)), "a car");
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
            const bool goesAlong = glm::dot(ahead, car.Owner().Forward()) > 0.5f; // two lanes may become one there
            if (goesAlong && car.Owner().ToLocal(line.At(other.at)).z < 0) continue;
            const float near = goesAlong ? size.side + other.form.width / 2 + 0.3f : Near;
            for (size_t point = at + 2; point < std::min(at + 30, way.points.size()); ++point)
                if (glm::distance(newcomer.Place(point), city::Flat(line.At(soon))) < near)
                {
                    const float speed = goesAlong ? ShownSpeed(other.speed) : 0;
                    limit.Heed(habits.SpeedBefore(DistanceTo(point) - size.nose - 3, speed), "a car that turns");
                    break;
                }
        }
    }

    // For a siren from behind: into the lane on the right, or else to the edge of its own, and slowly.
    void MakeWay()
    {
        constexpr float Aside = 1.1f, Nearly = 0.3f; // metres
        constexpr float Pace = 2, Slow = 20;         // metres per second, as the speedometer shows it
        hearsSiren = habits.waits > 0 && HearsSiren();
        float right = 0;
        if (hearsSiren && !way.IsInBend(at)) // in a corner it would be on the pavement
        {
            const Vector3 here(way.points[at].place.x, car.Owner().Position().y, way.points[at].place.y);
            const city::LanePlace place = roads.NearestLane(here, car.Owner().Forward());
            const int beside = place ? roads.lanes[place.lane].right : city::None;
            const bool isBlocked = beside != city::None && IsBlocked(beside);
            const bool canChange = beside != city::None && !isBlocked && (newcomer.right > Aside || !IsBeside(beside));
            right = canChange ? roads.lanes[beside].width : isBlocked ? 0 : Aside;
            if (!canChange) newcomer.most = std::min(newcomer.most, Slow);
            if (habits.atEdge && !isBlocked)
            {
                const float edge = (roads.lanes[place.lane].width - 2 * size.side) / 2;
                right = canChange ? right + edge : edge;
                if (RightOfWay() > right - Nearly && MayStand())
                    newcomer.most = std::min(newcomer.most, *habits.atEdge);
            }
        }
        newcomer.right = engine::MoveToward(newcomer.right, right, Pace * time::Delta());
    }

    // Metres, from the middle of the lane that it wants to drive in.
    float RightOfWay() const
    {
        const Vector2 ahead = glm::normalize(way.points[at + 1].place - way.points[at].place);
        return glm::dot(place - way.points[at].place, Vector2(ahead.y, -ahead.x));
    }

    // Neither in a junction nor on a crossing.
    bool MayStand() const
    {
        constexpr float Half = 2; // metres, of a crossing
        const auto isInJunction = [&](float along) {
            const city::LanePlace there = roads.NearestLane(car.Owner().ToWorld({0, 0, along}), car.Owner().Forward());
            return there && roads.lanes[there.lane].junction != city::None;
        };
        const auto isOnCrossing = [&](const LessonWay::Line& line) {
            return line.crossing != city::None && std::abs(DistanceTo(line.at) + Half) < size.nose + Half;
        };
        return std::ranges::none_of(std::array{-size.nose, 0.0f, size.nose}, isInJunction) &&
               std::ranges::none_of(way.lines, isOnCrossing);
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
        constexpr float Near = 70;             // metres
        const float passed = size.nose + 3.6f; // its tail, too
        const traffic::Drivers* drivers = CityDrivers::Get().Drivers();
        if (!drivers) return false;
        for (int i = 0; i < std::ssize(drivers->cars); ++i)
        {
            if (drivers->cars[i].lane == city::None || !drivers->cars[i].isUrgent) continue;
            const auto [position, rotation, steer] = drivers->PlaceOf(i);
            const Vector3 to = position - car.Owner().Position();
            const float ahead = glm::dot(to, car.Owner().Forward());
            const bool comesAlong = glm::dot(rotation * Forward, car.Owner().Forward()) > 0.5f;
            if (comesAlong && glm::length(to) < Near && ahead < passed) return true;
        }
        return false;
    }

    // ---- The blinkers

    void Signal()
    {
        constexpr size_t Ahead = 18, Early = 100; // points of the way: the game forgives 80
        const size_t ahead = habits.signalsEarly ? Early : Ahead;
        const auto turning = std::ranges::find_if(way.turnings, [&](const LessonWay::Turning& one) {
            return at + ahead > one.from && at < one.to + 2 && habits.signals;
        });
        const bool turns = turning != way.turnings.end();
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
    const DrivingHabits habits;
    const bool hasDarkPlaces = !FindComponents<DippedHeadlights>().empty(); // on its way, such as a tunnel
    const bool hasDarkRoads = !FindComponents<HighBeamReminder>().empty();  // without lamps
    const city::RoadGraph& roads = *city::RoadGraph::Current();
    VehicleControl& car = *GamePlayManager::Instance()->myCar;
    const CarSize size;
    LessonWay way{car, habits};
    Newcomer newcomer{car, way.points};
    size_t at = 0; // point of the way
    bool isParking = false;
    std::map<char, int> waits; // frames, by the key
    size_t signalled = 0;      // for the turning that begins there
    bool turnsUnsignalled = false, hearsSiren = false;
    float stands = 0, driven = 0; // seconds
    Limit limit;                  // of this frame
    std::vector<Stop> stops;
    float paidAt = -1000;    // or answered another dialog
    float stoppedAt = -1000; // or had to stand still
    Vector2 place{0};
    int health = 0;
    std::string broken; // rules, and where
};
