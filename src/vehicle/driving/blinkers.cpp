#include "vehicle/driving/blinkers.h"

#include "city/road_graph.h"
#include "core/state/progress.h"
#include "engine/core/time.h"
#include "services/firebase_helper.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/looks/cars.h"

SCENE_FIELDS(Blinkers, myType, otherBlinker, myChild)
SCENE_NEEDS(Blinkers, myChild)
SCENE_OPERATIONS(Blinkers, StartBlinker, StopBlinker)

namespace
{

// Who signals in time still signals when he turns: until the corner lies behind him, the indicator stays on.
bool IsTurnAhead(const VehicleControl& car)
{
    constexpr float Turned = 0.1f, Before = 40; // parts of the lock; metres
    if (std::abs(car.steer) > Turned) return true;
    const city::RoadGraph* roads = city::RoadGraph::Current();
    const Object& place = car.Owner();
    const auto here = roads ? roads->NearestLane(place.Position(), place.Forward()) : city::LanePlace();
    if (!here) return false;
    const city::Lane& lane = roads->lanes[here.lane];
    return lane.junction != city::None || (!lane.next.empty() && lane.line.Length() - here.distance < Before);
}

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
}

void Blinkers::StopBlinker() { Signal(false); }

void Blinkers::OnFrame()
{
    if (!myChild->IsSwitchedOn() || IsTurnAhead(*LevelController::Instance()->myCar)) return;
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
