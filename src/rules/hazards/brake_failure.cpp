#include "rules/hazards/brake_failure.h"

#include "core/open_screens.h"
#include "core/state/settings.h"
#include "engine/core/runtime.h"
#include "engine/core/time.h"
#include "engine/storage/stored.h"
#include "rules/hazards/hazard_dialog.h"
#include "rules/player_car.h"
#include "vehicle/drive/driving_hud.h"

SCENE_FIELDS(BrakeFail_Trigger, SlowTimeScale, PopUpDelay)
SCENE_OPERATIONS(BrakeFail_Trigger, ShowPopUp)
SCENE_FIELDS(BrakeFailEndZone, StopSpeedThreshold, isStopped)
SCENE_FIELDS(SafePopup)

namespace
{

// The player's own setting is off meanwhile. He gets it back, also when the game ended in the level.
const Stored<bool> hasTakenABS{"ABSTaken", false};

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
    if (!IsPlayerCar(other) || !PlayerCar()) return;
    if (KRVGameConstants::ABSOn)
    {
        hasTakenABS = true;
        KRVGameConstants::ABSOn = false;
    }
    time::SetScale(SlowTimeScale);
    CallLater("ShowPopUp", PopUpDelay);
}

void BrakeFail_Trigger::OnDestroy() { GiveBackABS(); }
void BrakeFail_Trigger::ShowPopUp()
{
    Explain(*this, "BrakeFailPopup", "BrakeFailPopup.Text", &BrakeFail_Trigger::TakeControls);
}

void BrakeFail_Trigger::TakeControls()
{
    time::SetScale(1);
    if (const auto hud = DrivingHud::Instance()) hud->HideOnScreenUI();
}

void BrakeFailEndZone::OnTriggerStay(Collider& other)
{
    if (!IsPlayerCar(other) || !PlayerCar() || isStopped || CarOf(other)->speed > StopSpeedThreshold) return;
    isStopped = true;
    Explain(*this, "YouAreSafePopup", "Situation.BrakesFail.Kept", &BrakeFailEndZone::Won);
}

void BrakeFailEndZone::Won() { LevelController::Instance()->WinTheGame(); }
void SafePopup::OnCreate() { OpenScreens::Add(GameScreen::SafePopup, *this); }
