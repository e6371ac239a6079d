#include "rules/hazards/speed_camera.h"

#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "engine/core/time.h"
#include "rules/hazards/hazard_dialog.h"
#include "rules/player_car.h"
#include "rules/zones/judge.h"
#include "services/firebase_helper.h"

SCENE_FIELDS(PhotoEnforced_Trigger, allowedSpeedLimit, isSpeedMaintained, ReasonMessage, FollowedMessage, SpeedCam,
             Capturedelay, SlowTimeScale)
SCENE_NEEDS(PhotoEnforced_Trigger, SpeedCam)
SCENE_OPERATIONS(PhotoEnforced_Trigger, ScreenshotEffect)
SCENE_FIELDS(ShowPhotoEnforcedPopup, SpeedCam, delay, reach, FollowedMessage)
SCENE_NEEDS(ShowPhotoEnforcedPopup, SpeedCam)
SCENE_OPERATIONS(ShowPhotoEnforcedPopup, ScreenshotEffect, ShowPopUp)

void PhotoEnforced_Trigger::OnStart() { SpeedCam->SetActive(false); }

void PhotoEnforced_Trigger::OnTriggerEnter(Collider& other)
{
    if (!IsPlayerCar(other) || !PlayerCar() || isCaught) return;
    isCaught = judge::IsTooFast(CarOf(other)->speed, allowedSpeedLimit);
    isSpeedMaintained = !isCaught && ComesForward(Owner()); // whoever backs in has had his praise
    if (!isCaught) return;
    time::Hold(*this, SlowTimeScale);
    CallLater("ScreenshotEffect", Capturedelay);
}

void PhotoEnforced_Trigger::OnTriggerStay(Collider& other)
{
    if (IsPlayerCar(other) && judge::IsTooFast(CarOf(other)->speed, allowedSpeedLimit)) isSpeedMaintained = false;
}

void PhotoEnforced_Trigger::ScreenshotEffect()
{
    const int speed = PlayerCar() ? static_cast<int>(LevelController::Instance()->myCar->speed) : 0;
    SpeedCam->SetActive(true);
    time::Hold(*this, 0);
    Explain(*this, "PhotoEnforcedPopup", "Rules.SpeedCamera.Photo", &PhotoEnforced_Trigger::Seen, {speed});
}

void PhotoEnforced_Trigger::Seen()
{
    SpeedCam->SetActive(false);
    time::Release(*this);
    judge::Blame(judge::Rule::Speed, Notice::InCapitals(ReasonMessage), &Owner());
    AnalyticsEvent("speed_limit_violation_popup_shown")
        .With("content_name", KRVGameConstants::ChapterPlayed())
        .With("level", KRVGameConstants::CurrentLevelNumber())
        .With("Action", "continue")
        .Send();
}

void PhotoEnforced_Trigger::OnTriggerExit(Collider& other)
{
    if (!IsPlayerCar(other) || !std::exchange(isSpeedMaintained, false) || !ComesForward(Owner())) return;
    judge::Reward(0, KRVGameConstants::RoadSignsPoints, Notice::InCapitals(FollowedMessage));
}

void ShowPhotoEnforcedPopup::OnStart()
{
    SpeedCam->SetActive(false);
    for (SignalLine* line : FindComponents<SignalLine>())
        if (glm::distance(line->Owner().Position(), Owner().Position()) < reach &&
            glm::dot(line->Owner().Forward(), Owner().Forward()) > 0.7f)
        {
            red = line->red;
            red->waitsForPhoto = !drive::IsFree();
            red->SignalDone.Add(this, [this] { ScreenshotEffect(); });
            if (!FollowedMessage.Data.empty()) line->green->SignalMessage = FollowedMessage;
        }
}

void ShowPhotoEnforcedPopup::ShowPopUp()
{
    if (drive::IsFree()) return;
    SpeedCam->SetActive(true);
    time::Hold(*this, 0);
    Explain(*this, "PhotoEnforcedPopup_Signal", "Rules.Signal.Photo", &ShowPhotoEnforcedPopup::Seen);
}

void ShowPhotoEnforcedPopup::Seen()
{
    SpeedCam->SetActive(false);
    time::Release(*this);
    if (red) red->Blame();
}
