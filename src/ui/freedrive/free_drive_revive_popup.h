// The time of a free drive is up. It goes on for a video or for coins, or in the car that is on offer; and a video may pay
// once more for what was picked up.
#pragma once

#include "engine/ui/text.h"
#include "framework/dialogs/dialog_instance.h"

class AnalyticsEvent;

class FreeDriveRevivePopup : public Component
{
    COMPONENT(FreeDriveRevivePopup)

public:
    Ref<Object> LeftPanel;                // stands in the middle where nothing was picked up
    Ref<Object> found, coins, bluePrints; // what was picked up
    Ref<Text> coinsEarnedText, bpEarnedText;
    Ref<Object> timerPanel, bottomsButtonsPanel; // the wait, or the ways on
    Ref<Text> timerText, videosCountText, coinsCountText, dearText;
    std::vector<Ref<Object>> whoCanPay, whoCannot; // what each of them is shown

    Ref<Object> CarSetup; // one of them beside it, where something was picked up
    Ref<Object> CoinsMultiplierPanel;
    Ref<Text> times, double_coins_display, Double_BP_text;
    Ref<Object> watch_vide_button;

    void Show();

    // Its buttons.
    void WatchReplayVideo();
    void PlayWithCoins();
    void WatchVideoToMultiplyCoin();
    void Replay(); // in the car that was offered
    void Skip();
    void AskToSkip();

private:
    void OnStart() override;
    void OnFrame() override;

    void SetupWays();
    void SetupOffer();
    void MakeRoom() const;
    void CountOffer(const char* action) const;
    void CountCar(const std::string& action);
    void VideoCompleted();
    void GiveMultipledCoins();
    void ResumePlay();
    void CountEntry() const;
    void Close();
    AnalyticsEvent PanelEvent(const char* action) const;
    bool HasPickedUp() const;

    int multiplierType = 2;
};
