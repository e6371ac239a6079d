#include "vehicle/driving/blinkers.h"

#include "core/state/progress.h"
#include "services/firebase_helper.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/looks/cars.h"

SCENE_FIELDS(Blinkers, myType, otherBlinker, myChild)
SCENE_NEEDS(Blinkers, myChild)
SCENE_OPERATIONS(Blinkers, StartBlinker, StopBlinker)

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
    CallLater("StopBlinker", 4);
}

void Blinkers::StopBlinker()
{
    CancelCall("StopBlinker");
    Signal(false);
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
