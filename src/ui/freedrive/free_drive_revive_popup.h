// The time of a free drive is up. It goes on for a video or for coins, or in the car that is on offer; and a video may pay
// once more for what was picked up.
#pragma once

#include "engine/ui/text.h"
#include "framework/dialogs/dialog_instance.h"
#include "services/firebase_events_manager.h"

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

    bool HasPickedUp() const;
    const char* Panel() const; // that asks, for statistics
    int Multiplier() const { return multiplierType; }

    static inline Event<const FreeDriveRevivePopup&> shown, wantsVideo, multiplied; // what was picked up
    static inline Event<const FreeDriveRevivePopup&, int, bool> videoCounted;       // so many; the last one
    static inline Event<const FreeDriveRevivePopup&, int, const std::string&> paid; // coins, and their origin
    static inline Event<> skipped;

private:
    void OnFrame() override;

    void SetupWays();
    void SetupOffer();
    void MakeRoom() const;
    void VideoCompleted();
    void GiveMultipledCoins();
    void ResumePlay();
    void CountEntry() const;
    void Close();
    KRVFirebaseEventsManager::NotEnough Wish() const; // for the dialog that says so

    int multiplierType = 2;
};
