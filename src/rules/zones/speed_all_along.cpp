#include "rules/zones/speed_all_along.h"

#include "city/road_graph.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "rules/player_car.h"
#include "rules/zones/judge.h"

SCENE_FIELDS(SpeedAllAlong)

void SpeedAllAlong::OnFixedStep()
{
    constexpr float Tolerated = 1.06f;          // times what is allowed
    constexpr float Forgiven = 1.5f, Pause = 5; // seconds until speeding is judged again
    const city::RoadGraph* roads = city::RoadGraph::Current();
    const Object* car = PlayerCar();
    if (!roads || !car) return;
    const city::LanePlace place = roads->NearestLane(car->Position(), car->Forward());
    const bool isOnStreet = place && roads->lanes[place.lane].junction == city::None;
    const float speed = LevelController::Instance()->myCar->speed;
    if (!isOnStreet || speed < roads->lanes[place.lane].speedLimit * Tolerated || judge::HasErred(Pause))
        return void(tooFast = 0);
    if ((tooFast += time::Delta()) > Forgiven) judge::Blame(judge::Rule::Speed, Notice::Of("Rules.Speed.Exceeded"));
}
