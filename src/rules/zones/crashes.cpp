#include "rules/zones/crashes.h"

#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "rules/player_car.h"
#include "rules/scenery/on_the_way.h"
#include "rules/zones/judge.h"
#include "rules/zones/stop_line.h"
#include "traffic/driving/city_drivers.h"
#include "vehicle/drive/speed.h"
#include "vehicle/driving/custom_player_controller.h"

SCENE_FIELDS(Crashes)

void Crashes::OnCreate() { CustomPlayerController::crashed.Add(this, &Crashes::Judge); }

void Crashes::OnFixedStep()
{
    if (const Object* car = PlayerCar()) velocity = car->Get<RigidBody>()->Velocity();
}

void Crashes::Judge(const Collision& collision)
{
    constexpr float Gentle = 0.5f;              // metres per second towards the other
    constexpr double SameCrash = 5, Pushed = 2; // seconds
    const Object* car = PlayerCar();
    if (!car || collision.points.empty()) return;
    Vector3 away{0}; // from the other
    for (const ContactPoint& point : collision.points) away += point.normal / float(collision.points.size());
    const double now = time::Now();
    const bool isPushed = now - pushedAt < Pushed;
    if (glm::dot(collision.relativeVelocity + velocity, away) > Gentle) pushedAt = now;
    Object& other = collision.OtherObject();
    const auto* situation = other.GetInParents<OwnSign>();
    const auto* line = situation ? situation->Owner().GetInChildren<KeepOut>(true) : nullptr;
    if (line && !line->Owner().IsActive()) line = nullptr; // he has waited: now it is a thing like all others
    // A bus that had signaled, say, and moves out into the side of a car that didn't wait.
    constexpr float Slow = 1; // metres per second
    const bool drovePast = line && glm::length(velocity) > Slow;
    if (!drovePast && (isPushed || glm::dot(velocity, away) > -Gentle || HadToWait(other, *car))) return;
    const bool isSame = last.Get() == &other && now - lastTime < SameCrash; // it has bounced off, and drives on
    last = other;
    lastTime = now;
    if (isSame) return;
    const bool isPerson = other.HasTag("Pedestrian"), isCar = other.HasTag("ai");
    // A closed gate stops whoever rolls up to it, a little late.
    const auto* stop = line && !isPerson ? line->Get<StopLine>() : nullptr;
    if (stop && !collision.body && glm::length(velocity) * ShownSpeed(1) < LateStop::Slow)
        return judge::Warn(Notice::Of(stop->late));
    // A car that hits what a situation brings has done there what its own sentence is about.
    const char* what = isPerson ? "Rules.Crash.Person" : isCar ? "Rules.Crash.Car" : "Rules.Crash";
    const LocalisableText reason = line ? line->message : LocalisableText::CreateLocalised(what);
    const judge::Rule rule = isPerson ? judge::Rule::People : judge::Rule::Crash;
    size_t deed = judge::deeds.size();
    judge::Blame(rule, Notice::Of(reason), line ? &line->Owner() : nullptr,
                 isPerson ? "Advice.Crash.Person"
                 : isCar  ? "Advice.Crash.Car"
                          : "Advice.Crash");
    if (judge::HasErredSince(deed)) car->Get<CustomPlayerController>()->deed = deed; // whose words are about it, too
}

// A car that has come over the middle of the street, or out of the side street.
bool Crashes::HadToWait(const Object& other, const Object& car)
{
    constexpr float Towards = -0.7f;
    constexpr float SeenInTime = 2; // seconds for which the player has stood there
    const traffic::Drivers* drivers = CityDrivers::Get().Drivers();
    const traffic::Guest* player = drivers ? drivers->Player() : nullptr;
    if (!player || !player->place) return false;
    const city::RoadGraph& roads = drivers->facts.roads;
    const city::Lane& own = roads.lanes[player->place.lane];
    for (int i = 0; i < std::ssize(drivers->cars); ++i)
    {
        const int lane = drivers->cars[i].lane;
        if (lane == city::None || CityDrivers::Get().CarOf(i) != &other) continue;
        if (drivers->cars[i].stood > SeenInTime) return false;
        if (own.junction != city::None && roads.lanes[lane].junction == own.junction)
            return lane != player->place.lane && drivers->facts.MeetingOf(lane, player->place.lane).yields;
        const city::LanePlace nearest = roads.NearestLane(car.Position());
        return nearest.lane == player->place.lane && glm::dot(other.Forward(), car.Forward()) < Towards;
    }
    return false;
}
