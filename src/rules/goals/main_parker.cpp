#include "rules/goals/main_parker.h"

#include "core/state/drive_result.h"
#include "core/state/progress.h"
#include "core/state/settings.h"
#include "engine/core/time.h"
#include "engine/physics/collider.h"
#include "rules/goals/tight_bay.h"
#include "rules/player_car.h"
#include "rules/zones/judge.h"
#include "vehicle/controls/way_back.h"
#include "vehicle/drive/driving_hud.h"
#include "vehicle/drive/level_controller.h"

SCENE_FIELDS(ParkCheck)
SCENE_FIELDS(MainParker, _checkpoint, isEndSpot, reach, reverseDirection, mostAskew, eitherWay, NotificationMessage,
             LastMessage, CrookedMessage, VehicleParked, refrence_for_compass, showReversePointer)

void MainParker::OnCreate()
{
    myCheckPoint = Owner().Find("CheckPoint");
    if (myCheckPoint) flag.SetUp();
}

bool MainParker::ComesLater() const
{
    const auto level = LevelController::Instance();
    return myParkingNumber > 0 && level && level->currentParkingspot && level->currentParkingspot.Get() != &Owner();
}

// Two flags to stop at would be one too many.
void MainParker::ShowIfNext() const
{
    const bool comesLater = ComesLater();
    for (Object* mark : {Owner().Find("Ground"), myCheckPoint.Get()})
        if (mark && mark->IsActive() == comesLater) mark->SetActive(!comesLater);
}

void MainParker::OnFrame()
{
    ShowIfNext();
    rests = PlayerCar() && PlayerVelocity() < RestingSpeed ? rests + time::Delta() : 0;
    constexpr float Again = 8; // seconds: who still stands there hasn't read it, or has forgotten
    if (std::fmod(rests, Again) < time::Delta() && rests > Turning) hasAsked = false;
    _checkpoint ? flag.TurnToPlayer() : bay.Guide();
}

// Once for each time that the car comes in. It's over once the car stands well, too: then the level switches the goal off.
void MainParker::Ask(const Notice& notice, std::function<bool(const Object& car)> isSo)
{
    const auto hud = DrivingHud::Instance();
    if (!hud || ComesLater() || std::exchange(hasAsked, true)) return;
    const auto isWanted = [this, isSo = std::move(isSo)] {
        return IsRunning() && PlayerCar() && (isSo ? isSo(*PlayerCar()) : checks > 0);
    };
    hud->ShowNotificationPanel(Mood::Calm, notice.While(this, isWanted).Important());
}

Notice MainParker::BackUp(const LocalisableText& text)
{
    if (hasToldWayBack) return Notice::Of(text);
    const Notice notice = WithWayBack(text);
    return notice.tellsWayBack ? notice.Then([this] { hasToldWayBack = true; }) : notice;
}

void MainParker::SingleColliderPark() { bay.Judge(); }
Routine MainParker::fullParked() { return flag.Judge(); }

void MainParker::CarLeft()
{
    if (--checks == 0) hasAsked = false;
}

void MainParker::Report()
{
    if (!IsEnabled() || ComesLater()) return; // it is done, or another one comes first
    VehicleParked();
    hasAsked = false;
    const auto level = LevelController::Instance();
    if (!level) return;
    const bool isLast = myParkingNumber == level->numberOfParkings - 1 && !LastMessage.Data.empty();
    const bool isHalfOut = !isLast && bay.HasWheelOutside();
    if (isHalfOut) drive::HasFlaw("Rules.Park.HalfOut");
    if (reverseDirection)
        judge::NameFirst(Notice::Of("Rules.Park.BackedIn"));
    else if (Get<TightBay>() && !isHalfOut)
        judge::NameFirst(Notice::Of(NotificationMessage));
    const LocalisableText told = isLast      ? LastMessage
                                 : isHalfOut ? LocalisableText::CreateLocalised("Rules.Park.HalfOut")
                                             : NotificationMessage;
    level->Parked(myParkingNumber, Notice::InCapitals(told), true);
}

void MainParker::AskAgain()
{
    const auto level = LevelController::Instance();
    for (MainParker* goal : FindComponents<MainParker>(true))
    {
        if (goal->myParkingNumber != level->currentParkingNumber) continue;
        if (level->currentParkingspot) level->currentParkingspot->SetActive(false);
        level->currentParkingspot = goal->Owner();
        goal->SetEnabled(true);
        goal->Owner().SetActive(true);
    }
}

void ParkCheck::OnCreate()
{
    mp = Owner().GetInParents<MainParker>();
    if (mp) ++mp->zones;
}

void ParkCheck::OnTriggerEnter(Collider& other)
{
    if (!IsPlayerCar(other) || ++touched != 1 || ++mp->checks != 1) return;
    if (mp->_checkpoint)
    {
        StopRoutines();
        StartRoutine(mp->fullParked());
    }
    else if (EndsARace())
        drive::PlayerArrived();
}

void ParkCheck::OnTriggerStay(Collider& other)
{
    if (IsPlayerCar(other) && !mp->_checkpoint) mp->SingleColliderPark();
}

void ParkCheck::OnTriggerExit(Collider& other)
{
    if (IsPlayerCar(other) && touched > 0 && --touched == 0) mp->CarLeft();
}

// Whoever stands in a zone that goes away doesn't drive out of it.
void ParkCheck::OnDisable()
{
    if (std::exchange(touched, 0) > 0 && mp) mp->CarLeft();
}

bool ParkCheck::EndsARace() const
{
    const auto level = LevelController::Instance();
    return level && drive::IsRace() && mp->myParkingNumber == level->numberOfParkings - 1;
}
