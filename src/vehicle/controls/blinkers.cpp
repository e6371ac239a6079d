#include "vehicle/controls/blinkers.h"

#include "city/road_graph.h"
#include "core/state/progress.h"
#include "engine/core/time.h"
#include "services/firebase_helper.h"
#include "vehicle/drive/led_way.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/looks/cars.h"

#include <algorithm>
#include <ranges>

SCENE_FIELDS(Blinkers, myType, otherBlinker, myChild)
SCENE_NEEDS(Blinkers, myChild)
SCENE_OPERATIONS(Blinkers, StartBlinker, StopBlinker)

// An indicator that was set in time, or early, stays on until that corner lies behind the car, or the lane that it was for is reached.
// The next corner needs a signal of its own, unless the arrows lead to the same side there.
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
    if (turns || isInJunction || (isNear && !hasTurned)) return true;
    return (isNear || !hasTurned) && IsLedToTurn();
}

bool Blinkers::IsLedToTurn() const
{
    constexpr int Far = 200;     // points
    constexpr float Near = 2.5f; // metres
    const city::RoadGraph* roads = city::RoadGraph::Current();
    if (!roads || at == city::None) return false;
    const auto isOnWay = [&](Vector3 place) {
        return std::ranges::any_of(ledWay | std::views::take(Far),
                                   [&](Vector3 point) { return glm::distance(point, place) < Near; });
    };
    return std::ranges::any_of(roads->lanes[at].next, [&](int next) {
        const city::Lane& way = roads->lanes[next];
        const float length = way.line.Length();
        return way.turn == (myType == BlinkerType::Left ? city::Turn::Left : city::Turn::Right) &&
               isOnWay(way.line.At(length / 2)) && isOnWay(way.line.At(length));
    });
}

void Blinkers::StartBlinker()
{
    AnalyticsEvent("tap_screen_button")
        .With("content_name", KRVGameConstants::ChapterPlayed())
        .With("level", KRVGameConstants::LastPlayedLevelNo.Get())
        .With("source", "ingame_screen")
        .With("button_name", myType == BlinkerType::Left ? "indicator_left" : "indicator_right")
        .Send();
    const bool isForNext = hasTurned && IsLedToTurn(); // and not to switch off what is still on
    if (myChild->IsSwitchedOn() && !isForNext) return StopBlinker();
    if (otherBlinker) otherBlinker->StopBlinker();
    if (!myChild->IsSwitchedOn()) Signal(true);
    secondsLeft = 4;
    hasTurned = false;
    at = -1;
}

// One that is off would silence the other: both tick alike.
void Blinkers::StopBlinker()
{
    if (myChild->IsSwitchedOn()) Signal(false);
}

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
