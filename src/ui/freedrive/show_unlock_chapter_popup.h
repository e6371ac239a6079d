// What the free drive's menu shows while the chapter is locked: which level of the career opens it, and how to have it at
// once, for coins or for videos.
#pragma once

#include "engine/core/event.h"
#include "engine/ui/text.h"
#include "levels/chapters.h"
#include "ui/helpers/language_layout.h"

class ShowUnlockChapterPopUp : public FollowsLanguage
{
    COMPONENT(ShowUnlockChapterPopUp)

public:
    Ref<Object> lockedPanel, unlockedPanel;    // one of them is shown
    Ref<Text> BuyCoinButton, WatchVideoButton; // the labels of the two
    Event<> bought;                            // by either

    void UnlockWithCoins(); // asks first
    void WatchVideoToUnlockChapter();
    void KeepPlaying(); // the newest level of the career
    void OpenShopMenu();

    static inline Event<int> earned;                   // by this lesson
    static inline Event<int, const std::string&> paid; // coins, and their origin
    static inline Event<std::string_view> tapped;      // "watch_video", "buy_coins" or "keep_playing"
    static inline Event<const char*> hasNoVideo;       // and why
    static inline Event<bool> videoCounted;            // the last one

private:
    void OnCreate() override;
    void Apply() override;

    void ShowPanels(bool isUnlocked) const;
    void Pay();
    void VideoCompleted();
    void Unlock() const;
};
