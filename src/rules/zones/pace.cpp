#include "rules/zones/pace.h"

#include "core/state/progress.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "rules/player_car.h"
#include "rules/zones/judge.h"
#include "traffic/driving/city_drivers.h"
#include "vehicle/drive/parking_goal.h"

SCENE_FIELDS(Pace)

static bool IsFollowed(const city::LanePlace& place)
{
    constexpr float Near = 20; // metres
    const traffic::Drivers* drivers = CityDrivers::Get().Drivers();
    return drivers && std::ranges::any_of(drivers->cars, [&](const traffic::Driver& car) {
               return car.lane == place.lane && car.at < place.distance && car.at > place.distance - Near;
           });
}

void Pace::OnFixedStep()
{
    constexpr float Creeping = 0.25f, InTown = 50; // of the limit; on faster roads, of this one
    constexpr float Noticed = 40, Longer = 80;     // metres
    const city::RoadGraph* roads = city::RoadGraph::Current();
    const Object* car = PlayerCar();
    if (!roads || !car || drive::IsFree()) return;
    const city::LanePlace place = roads->NearestLane(car->Position(), car->Forward());
    if (!place || !IsFree(*roads, place)) return;
    const float speed = LevelController::Instance()->myCar->speed;
    if (speed > std::min(roads->lanes[place.lane].speedLimit, InTown) * Creeping)
    {
        crept = 0;
        isWarned = false;
        return;
    }
    crept += PlayerVelocity() * time::Delta();
    if (crept < (isWarned && !IsFollowed(place) ? Longer : Noticed)) return;
    crept = 0;
    const Notice said = Notice::Of("Rules.Speed.TooSlow").While(this, [this] { return isWarned; });
    if (std::exchange(isWarned, true))
        judge::Blame(judge::Rule::MinimumSpeed, said);
    else
        judge::Warn(said);
}

// Nothing is a reason to be slow: no junction ahead, no car in front, no siren, and no place to park that the player looks for.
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
    return !IsClosed(roads, place) && !judge::IsMakingWay(judge::Rule::MinimumSpeed) && !judge::IsHeldUp();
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
