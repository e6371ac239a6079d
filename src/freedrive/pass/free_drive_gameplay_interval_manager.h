// How long a free drive lasts before a screen asks whether it shall go on. Never while a passenger waits for an answer, rides
// along or pays.
#pragma once

#include "engine/ui/image.h"
#include "framework/dialogs/dialog_instance.h"
#include "play/hud/ui_manager.h"

#include <string>

namespace KRVGameConstants
{
inline bool OpenWorlDIntervalStarted = false; // the player has come in from the free drive's menu, or drives on
}

class FreeDriveGameplayIntervalManager : public Newest<FreeDriveGameplayIntervalManager>
{
    COMPONENT(FreeDriveGameplayIntervalManager)

public:
    float countDownTimer = 0; // seconds that are driven: OpenWorldInterstitialTimer, unless a scene says otherwise
    Event<> timeUp;

    void StartTimer(); // anew
    bool IsTimerActive = false;

    // ---- For scenes that show the time, or a notice of a reward; players take a countdown for a deadline

    Ref<Object> CountDownTimerObject, RewardPanel; // the first one shows while the time runs
    Ref<Text> timerText, RewardText;
    Ref<Image> CharacterImage; // the instructor, who is happy
    Ref<Sprite> teamoneHappy, teamtwoHappy;
    Ref<UIManager> uIManager;
    Ref<DialogInstance> reviveDialog, pauseDialog;

    void SetupTimerUI() const;
    void DelayStartFuelBar(); // begins the time soon, for whoever knows the controls
    void StartInterstitial(); // the notice goes soon

    // A clock text: seconds in one of the layouts of free_drive_gameplay_interval_manager.cpp, such as "0:00.00". "error" for
    // any other.
    static std::string FloatToTime(float toConvert, std::string_view format);

private:
    void OnCreate() override;
    void OnFrame() override;
    Routine StartSoon();
    Routine HideReward();

    float driven = 0;
};
