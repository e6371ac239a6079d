#include "rules/hazards/brake_failure.h"

#include "core/open_screens.h"
#include "core/state/drive_result.h"
#include "core/state/settings.h"
#include "engine/core/runtime.h"
#include "engine/core/time.h"
#include "engine/storage/stored.h"
#include "guidance/level_navigation.h"
#include "rules/hazards/hazard_dialog.h"
#include "rules/player_car.h"
#include "rules/zones/side_of_road.h"
#include "rules/zones/speed_all_along.h"
#include "vehicle/drive/driving_hud.h"

SCENE_FIELDS(BrakeFail_Trigger, SlowTimeScale, PopUpDelay, canSteer, failed)
SCENE_OPERATIONS(BrakeFail_Trigger, ShowPopUp)
SCENE_FIELDS(BrakeFailEndZone, StopSpeedThreshold, drag, isStopped)
SCENE_FIELDS(SafePopup)

namespace
{

// The player's own setting is off meanwhile. It comes back, also when the game ended in the level.
Stored<bool> hasTakenABS{"ABSTaken", false};

void GiveBackABS()
{
    if (!hasTakenABS) return;
    KRVGameConstants::ABSOn = true;
    hasTakenABS = false;
}
BEFORE_FIRST_SCENE(GiveBackABS)

}

void BrakeFail_Trigger::OnTriggerEnter(Collider& other)
{
    if (!IsPlayerCar(other) || !ComesForward(Owner())) return;
    failed();
    if (KRVGameConstants::ABSOn)
    {
        hasTakenABS = true;
        KRVGameConstants::ABSOn = false;
    }
    time::Hold(*this, SlowTimeScale);
    CallLater("ShowPopUp", PopUpDelay);
}

void BrakeFail_Trigger::OnDestroy() { GiveBackABS(); }

void BrakeFail_Trigger::ShowPopUp()
{
    time::Hold(*this, SlowTimeScale); // until it is read
    Explain(*this, "BrakeFailPopup", "BrakeFailPopup.Text", &BrakeFail_Trigger::TakeControls);
}

void BrakeFail_Trigger::TakeControls()
{
    time::Release(*this);
    isRunning = true;
    drive::LostBy(Loss::Runway); // however it is lost from here on: no video brings the brakes back
    for (SideOfRoad* judge : FindComponents<SideOfRoad>()) judge->SetEnabled(false); // any way out is right
    for (SpeedAllAlong* judge : FindComponents<SpeedAllAlong>()) judge->SetEnabled(false);
    if (const auto guide = LevelNavigation::Instance()) guide->EndNavigation(); // it would follow the road
    if (PlayerCar()) LevelController::Instance()->myCar->carSetting.rollingBrake = 0;
    const auto hud = DrivingHud::Instance();
    if (!hud) return;
    if (canSteer)
        hud->HidePedals();
    else
        hud->HideOnScreenUI();
}

// In the right place the level is won before.
void BrakeFail_Trigger::OnFrame()
{
    constexpr float Resting = 0.2f, Long = 2; // metres per second, seconds
    if (!isRunning || !PlayerCar()) return;
    rests = PlayerVelocity() < Resting ? rests + time::Delta() : 0;
    if (rests < Long || OpenScreens::Has(GameScreen::SafePopup)) return;
    isRunning = false;
    LevelController::Instance()->LoseTheGame();
}

void BrakeFailEndZone::OnTriggerStay(Collider& other)
{
    if (!IsPlayerCar(other) || !PlayerCar() || isStopped) return;
    RigidBody& body = *CarOf(other)->myRigidbody;
    body.SetVelocity(MoveToward(body.Velocity(), Vector3(0), drag * time::Delta()));
    if (CarOf(other)->speed > StopSpeedThreshold) return;
    isStopped = true;
    CarOf(other)->StopVehicle(); // on a slope it would roll back behind the words
    Explain(*this, "YouAreSafePopup", "Situation.BrakesFail.Kept", &BrakeFailEndZone::Won);
}

void BrakeFailEndZone::Won() { LevelController::Instance()->WinTheGame(); }
void SafePopup::OnCreate() { OpenScreens::Add(GameScreen::SafePopup, *this); }
