// The screen of a running level, for code that has to tell the driver something. None in menus.
// play/ derives the UIManager from it.
//
//     if (const auto hud = DrivingHud::Instance()) hud->ShowNotificationPanel(Mood::Calm, Notice::Of(text));
#pragma once

#include "engine/core/event.h"
#include "framework/game/newest.h"
#include "vehicle/drive/notice.h"

class DrivingHud : public Newest<DrivingHud>
{
public:
    Ref<Object> onScreenUIPanel; // the root of all controls
    // The belt is off: the reason of the fine, and the reminder of the first lesson.
    LocalisableText SeatBeltIndicatorText, SeatBeltNotificationText;
    Event<> UpdateBrakeButton; // the driver has chosen other controls, or has learnt to use them
    bool winLevelPressed = false, LoseLevelPressed = false; // developers end a drive so

    virtual float WheelAngle() const = 0; // -1..1
    virtual void UpdateSpeed(float value) = 0;

    // Who is heard when stands in play/hud/speech.cpp.
    virtual void ShowNotificationPanel(Mood mood, const Notice& notice) = 0;
    // Above 0 the instructor is happy and names the coins, else stern. No coins move.
    virtual void ShowRewardPenaltyNotification(int reward, const Notice& reason) = 0;
    virtual void ShowBlinkersNotification(const Notice& hint) = 0;
    virtual void HideNotices() = 0;  // those that wait too: the level has ended
    virtual void UpdateDamage() = 0; // after a change of LevelController::currentDamage

    virtual void ShowOnScreenUI() = 0; // only in a level that is being driven
    virtual void HideOnScreenUI() = 0;
    // Whether a lost drive goes on: the driver answers later. False where there is no way to.
    virtual bool OfferRevive(std::function<void(bool goesOn)> answered) = 0;
    virtual void HidePedals() = 0; // the driver can only steer, to the end of the level
    // The panel that explains the controls in the very first drive; ends it when it shows.
    virtual void EndFirstDriveTutorial() = 0;
    virtual bool IsInFirstDriveTutorial() const = 0;
};
