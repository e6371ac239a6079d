// A prize of coins that comes from time to time: a pause, a countdown, then the player may open it.
#pragma once

#include "engine/audio/audio.h"
#include "framework/dialogs/dialog_instance.h"
#include "framework/game/singleton.h"
#include "framework/utilities/min_max.h"

#include <chrono>

namespace framework
{

class FreePrizeManager : public SingletonPersistant<FreePrizeManager>
{
    COMPONENT(FreePrizeManager)

public:
    using Time = std::chrono::system_clock::time_point;
    using Duration = std::chrono::seconds;

    MinMax DelayRangeToNextCountdown;       // seconds of the pause
    MinMax TimeRangeToNextPrize{600, 1800}; // seconds of the countdown
    bool SaveAcrossRestarts = false;        // else every start begins with a pause
    MinMax ValueRange{10, 20};              // coins; the upper one is never drawn
    Ref<Sound> PrizeDialogClosedAudioClip;
    Ref<Object> ContentPrefab; // goes into the dialog
    Ref<AnimatorController> ContentAnimatorController;
    bool ContentShowsButtons = false; // in place of the dialog's own

    Time NextCountdownStart, NextFreePrizeAvailable;
    int CurrentPrizeAmount = 0; // coins
    bool IsShowingFreePrizeDialog() const { return dialog && dialog->IsShown; }

    void StartNewCountdown(); // with its pause
    void MakePrizeAvailable();
    void SetCurrentPrizeAmount();

    bool IsPrizeAvailable() const { return GetTimeToPrize() <= Duration::zero(); }
    bool IsCountingDown() const { return !IsPrizeAvailable() && GetTimeToCountdown() <= Duration::zero(); }
    Duration GetTimeToPrize() const; // below 0 once it is due
    Duration GetTimeToCountdown() const;

    // Only when the prize is due. However the dialog is closed, the prize is paid.
    void ShowFreePrizeDialog();
    virtual void ShowFreePrizeDone(DialogInstance& dialog);

protected:
    void GameSetup() override;
    void SaveState() override;

private:
    Ref<DialogInstance> dialog; // goes with its scene, the manager stays
};

}
