#include "vehicle/controls/blinkers.h"

#include "city/road_graph.h"
#include "core/state/progress.h"
#include "engine/core/time.h"
#include "services/firebase_helper.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/looks/cars.h"

SCENE_FIELDS(Blinkers, myType, otherBlinker, myChild)
SCENE_NEEDS(Blinkers, myChild)
SCENE_OPERATIONS(Blinkers, StartBlinker, StopBlinker)

// An indicator that was set in time, or early, stays on until that corner lies behind the car, or the lane that it was for is reached.
// The next corner needs a signal of its own.
bool Blinkers::IsTurnAhead()
{
    constexpr float Turned = 0.1f, Before = 120; // parts of the lock; metres
    const VehicleControl& car = *LevelController::Instance()->myCar;
    const bool turns = std::abs(car.steer) > Turned;
    const city::RoadGraph* roads = city::RoadGraph::Current();
    const Object& place = car.Owner();
    const auto here = roads ? roads->NearestLane(place.Position(), place.Forward()) : city::LanePlace();
    if (!here) return turns;
    const city::Lane& lane = roads->lanes[here.lane];
    const bool isInJunction = lane.junction != city::None;
    hasTurned |= turns && isInJunction && lane.turn != city::Turn::Straight;
    const int before = std::exchange(at, here.lane);
    hasTurned |= before != city::None && (lane.left == before || lane.right == before);
    const bool isNear = !lane.next.empty() && lane.line.Length() - here.distance < Before;
    return turns || isInJunction || (isNear && !hasTurned);
}

void Blinkers::StartBlinker()
{
    AnalyticsEvent("tap_screen_button")
        .With("content_name", KRVGameConstants::ChapterPlayed())
        .With("level", KRVGameConstants::LastPlayedLevelNo.Get())
        .With("source", "ingame_screen")
        .With("button_name", myType == BlinkerType::Left ? "indicator_left" : "indicator_right")
        .Send();
    if (myChild->IsSwitchedOn()) return StopBlinker();
    if (otherBlinker) otherBlinker->StopBlinker();
    Signal(true);
    secondsLeft = 4;
    hasTurned = false;
    at = -1;
}

void Blinkers::StopBlinker() { Signal(false); }

void Blinkers::OnFrame()
{
    if (!myChild->IsSwitchedOn() || IsTurnAhead()) return;
    constexpr float BehindCorner = 1; // seconds
    if (hasTurned) secondsLeft = std::min(secondsLeft, BehindCorner);
    secondsLeft -= time::Delta();
    if (secondsLeft <= 0) StopBlinker();
}

void Blinkers::Signal(bool on)
{
    myChild->SetActive(on);
    VehicleControl& car = *LevelController::Instance()->myCar;
    if (myType == BlinkerType::Left)
        car.StartLeftBlinker(on);
    else
        car.StartRightBlinker(on);
    if (auto* rig = car.Get<Cars>()) on ? rig->StartBlinker() : rig->StopBlinker();
}
