#include "rules/zones/speed_all_along.h"

#include "city/road_graph.h"
#include "core/state/progress.h"
#include "engine/core/field_types.h"
#include "rules/player_car.h"
#include "rules/zones/judge.h"

SCENE_FIELDS(SpeedAllAlong)

void SpeedAllAlong::OnFixedStep()
{
    constexpr float Forgiven = 1.1f; // times what is allowed
    constexpr float Late = 2;        // seconds without braking: the limit changes 12 m before its sign
    const float pause = judge::latest.rule == judge::Rule::Speed ? 5 : 2; // seconds after that, or another mistake
    const city::RoadGraph* roads = city::RoadGraph::Current();
    const Object* car = PlayerCar();
    if (!roads || !car || drive::IsFree()) return;
    const VehicleControl& driven = *LevelController::Instance()->myCar;
    const int limit = judge::SpeedLimitHere(); // as it stands at the speedometer; a situation may have one of its own
    const auto isOnStreet = [&] {
        const city::LanePlace place = roads->NearestLane(car->Position(), car->Forward());
        return place && roads->lanes[place.lane].junction == city::None;
    };
    const bool isTooFast = limit > 0 && driven.speed > static_cast<float>(limit) * Forgiven;
    if (!isTooFast || !driven.activeControl || judge::HasErred(pause)) // its brakes may have failed
        toBrake = {};
    else if (toBrake.IsOver(driven.speed, Late) && isOnStreet())
        judge::Blame(judge::Rule::Speed, Notice::Of("Rules.Speed.Exceeded"));
}
