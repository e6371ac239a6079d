// The way into the free drive: the player waits, watches videos or pays, and then chooses between day and night.
#pragma once

#include "engine/core/event.h"
#include "engine/ui/text.h"
#include "ui/helpers/language_layout.h"

class FreeDriveIntervalManager : public FollowsLanguage
{
    COMPONENT(FreeDriveIntervalManager)

public:
    Ref<Object> lockedPanel;             // while the wait lasts
    Ref<Object> TimerPanel, coinsButton; // in it, where the studio has set a wait and a price
    Ref<Text> timerText, videosCountText, coinsUnlockText;
    Ref<Text> whyText;        // what the wait is for
    Ref<Object> DriveButton;  // once the wait is over
    Ref<Object> pass, levels; // all of this; and what it gives way to

    void SHowUnlockScreen(); // the DriveButton: the next wait begins with it
    void WatchRewardedVideo();
    void PlayWithCoins();
    void Enter(); // to the choice of a drive

    static inline Event<> waited;                      // long enough
    static inline Event<int, bool> videoCounted;       // so many; the last one
    static inline Event<int, const std::string&> paid; // coins, and their origin

private:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void Apply() override;

    void ShowWait();
    void VideoCompleted();
    void Pay(const char* source);
};
