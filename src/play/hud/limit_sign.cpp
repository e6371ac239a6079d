#include "play/hud/limit_sign.h"

#include "city/road_graph.h"
#include "engine/core/time.h"
#include "rules/zones/judge.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/driving/vehicle_control.h"

SCENE_FIELDS(LimitSign, number, speedRing, tooFast)
SCENE_NEEDS(LimitSign, number, speedRing)

void LimitSign::OnCreate() { usual = speedRing->color; }

// The streets' own stand a little behind their beginning. Until then the limit of the street before goes on, also through
// the junction, where the nearest way may be one that comes from the side.
static bool IsBeforeSign(const Object& car)
{
    constexpr float ToSign = 12; // metres
    const auto* roads = city::RoadGraph::Current();
    const city::LanePlace place = roads ? roads->NearestLane(car.Position(), car.Forward()) : city::LanePlace();
    return place && (place.distance < ToSign || roads->lanes[place.lane].junction != city::None);
}

void LimitSign::OnFrame()
{
    const auto level = LevelController::Instance();
    constexpr float Sure = 0.4f; // seconds: beside a road the nearest lane changes with each turn of the wheel
    const int here = level && level->myCar ? judge::SpeedLimitHere() : 0;
    changed = here == limit || IsBeforeSign(level->myCar->Owner()) ? 0 : changed + time::Delta();
    if (limit == 0 || changed > Sure) limit = here;
    Owner().Get<engine::Group>()->SetShown(limit > 0);
    const bool speeds = limit > 0 && level && level->myCar &&
                        level->myCar->speed >= static_cast<float>(limit + 1); // the speedometer rounds down
    speedRing->color = speeds ? tooFast : usual;
    if (limit > 0) number->SetText(limit);
}
