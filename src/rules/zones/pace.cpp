#include "rules/zones/pace.h"

#include "core/state/progress.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "rules/player_car.h"
#include "rules/scenery/on_the_way.h"
#include "rules/zones/city_rules.h"
#include "rules/zones/judge.h"
#include "rules/zones/speed_limits.h"
#include "traffic/crossing_use.h"
#include "traffic/driving/city_drivers.h"
#include "vehicle/drive/parking_goal.h"
#include "vehicle/driving/road_grip.h"

SCENE_FIELDS(Pace)

static bool IsFollowed(const city::LanePlace& place)
{
    constexpr float Near = 20; // metres
    const traffic::Drivers* drivers = CityDrivers::Get().Drivers();
    return drivers && std::ranges::any_of(drivers->cars, [&](const traffic::Driver& car) {
               return car.lane == place.lane && car.at < place.distance && car.at > place.distance - Near;
           });
}

// Towards a sign of a lesson or a situation one may slow down as soon as one sees it, and it takes some metres to leave it behind.
static bool IsNearSign(const city::RoadGraph& roads, const city::LanePlace& place)
{
    constexpr float Seen = 60, Left = 20, Step = 5, Beside = 8; // metres
    std::vector<city::LanePlace> road;
    for (float along = -Left; along <= Seen; along += Step) road.push_back(roads.Ahead(place, along));
    const auto isThere = [&](const Component* sign) {
        return std::ranges::any_of(road, [&](const city::LanePlace& here) {
            return glm::distance(roads.PositionOf(here), sign->Owner().Position()) < Beside &&
                   glm::dot(roads.WayOf(here), sign->Owner().Forward()) > 0;
        });
    };
    return std::ranges::any_of(engine::Running<OwnSign>::All(), isThere) ||
           std::ranges::any_of(engine::Running<OwnLimit>::All(), isThere) ||
           std::ranges::any_of(engine::Running<SpeedCollider>::All(), isThere);
}

static bool HasPeopleAhead(const city::RoadGraph& roads, const city::LanePlace& place)
{
    constexpr float Sight = 50; // metres
    const std::vector<traffic::CrossingUse>& uses = traffic::CrossingsInUse();
    const auto isAhead = [&](const city::LanePlace& stop) {
        return stop.lane == place.lane && stop.distance > place.distance && stop.distance < place.distance + Sight;
    };
    for (size_t i = 0; i < uses.size(); ++i)
        if (uses[i].people > 0 && std::ranges::any_of(roads.crossings[i].stops, isAhead)) return true;
    return false;
}

void Pace::OnFixedStep()
{
    constexpr float Creeping = 0.25f, InTown = 50; // of the limit; on faster roads, of this one
    constexpr float Noticed = 40, Longer = 80;     // metres
    const city::RoadGraph* roads = city::RoadGraph::Current();
    const Object* car = PlayerCar();
    if (!roads || !car || drive::IsFree()) return;
    const city::LanePlace place = roads->NearestLane(car->Position(), car->Forward());
    const VehicleControl& driven = *LevelController::Instance()->myCar;
    if (!place || BacksUp(driven) || !IsFree(*roads, place)) return;
    const auto creeps = [&](float limit) {
        return driven.speed <= std::min(limit, InTown) * Creeping * RoadGrip::Current();
    };
    if (!creeps(roads->lanes[place.lane].speedLimit))
    {
        crept = 0;
        isWarned = false;
        return;
    }
    // What he has crept before isn't forgotten.
    if (!creeps(static_cast<float>(judge::SpeedLimitHere())) || IsNearSign(*roads, place)) return;
    crept += PlayerVelocity() * time::Delta();
    if (crept < (isWarned && !IsFollowed(place) ? Longer : Noticed)) return;
    crept = 0;
    const Notice said = Notice::Of("Rules.Speed.TooSlow").While(this, [this] { return isWarned; });
    if (std::exchange(isWarned, true))
        judge::Blame(judge::Rule::MinimumSpeed, said);
    else
        judge::Warn(said);
}

// Nothing is a reason to be slow: no junction ahead, no car in front, no siren, nobody who crosses, and no place to park that the
// player looks for.
bool Pace::IsFree(const city::RoadGraph& roads, const city::LanePlace& place)
{
    constexpr float Sight = 30, Goal = 50; // metres
    const city::Lane& lane = roads.lanes[place.lane];
    if (lane.junction != city::None || place.apart > lane.width / 2 || lane.stopLine - place.distance < Sight)
        return false;
    const auto level = LevelController::Instance();
    const Object* goal = level->currentParkingspot;
    const auto* flag = goal ? goal->Get<ParkingGoal>() : nullptr;
    const bool isSpot = goal && !(flag && flag->IsDrivenThrough());
    if (isSpot && glm::distance(goal->Position(), level->myCar->Owner().Position()) < Goal) return false;
    return !IsClosed(roads, place) && !HasPeopleAhead(roads, place) && !judge::IsMakingWay(judge::Rule::MinimumSpeed) &&
           !judge::IsHeldUp();
}

// By a red light, a rising bridge or children: whoever rolls up to it needn't stop there. What he has crept before isn't forgotten.
bool Pace::IsClosed(const city::RoadGraph& roads, const city::LanePlace& place)
{
    constexpr float Sight = 100, Beside = 10; // metres; the street may bend
    const traffic::Drivers* drivers = CityDrivers::Get().Drivers();
    const auto isAhead = [car = PlayerCar()](const traffic::Guest& closed) {
        const Vector3 there = car->ToLocal(closed.position);
        return there.z > 0 && there.z < Sight && std::abs(there.x) < Beside;
    };
    if (drivers && std::ranges::any_of(drivers->closures, isAhead)) return true;
    const city::Lane& lane = roads.lanes[place.lane];
    if (lane.rule != city::Rule::Lights || lane.stopLine - place.distance > Sight) return false;
    const city::Lane& way = roads.lanes[lane.next[0]];
    return roads.SignalAt(way.junction, way.signal, time::Now()) != city::Signal::Green;
}
