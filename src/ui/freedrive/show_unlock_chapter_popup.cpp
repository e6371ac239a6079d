#include "ui/freedrive/show_unlock_chapter_popup.h"

#include "core/state/progress.h"
#include "core/state/room_settings.h"
#include "core/state/run.h"
#include "economy/currency.h"
#include "economy/not_enough.h"
#include "engine/core/field_types.h"
#include "framework/dialogs/dialog_manager.h"
#include "levels/level_data_manager.h"
#include "services/ad_helper.h"
#include "services/firebase_events_manager.h"
#include "services/rewarded_ad_placements.h"
#include "services/video_countdown.h"
#include "ui/menu/menu_bottom_toggle.h"

using namespace KRVGameConstants;
using KRVFirebaseEventsManager::Item;

SCENE_FIELDS(ShowUnlockChapterPopUp, lockedPanel, unlockedPanel, BuyCoinButton, WatchVideoButton, bought)
SCENE_NEEDS(ShowUnlockChapterPopUp, lockedPanel, unlockedPanel, BuyCoinButton, WatchVideoButton)
SCENE_OPERATIONS(ShowUnlockChapterPopUp, UnlockWithCoins, WatchVideoToUnlockChapter, KeepPlaying, OpenShopMenu)

namespace
{

constexpr const char* ChapterVideo = RewardedAdPlacements::Chapter_Video_FreeDrive_Home;
constexpr const char* ChapterName = "freedrive"; // in statistics

YVBChapter& FreeDrive()
{
    World* chapter = WorldOf(ChapterMode::FreeDrive);
    if (!chapter) throw std::runtime_error("the game has no free drive");
    return dynamic_cast<YVBChapter&>(*chapter);
}

Item Chapter(const char* source, int count)
{
    return {.source = source, .itemType = "chapter", .itemName = ChapterName, .unlockType = source, .count = count};
}

AnalyticsEvent PopupEvent(const char* action)
{
    return std::move(AnalyticsEvent("chapter_unlock_screen_popup").With("action", action));
}

AnalyticsEvent ChapterUnlock(const char* action)
{
    return std::move(AnalyticsEvent("chapter_unlock")
                         .With("content_name", ChapterPlayed())
                         .With("level", LastPlayedLevelNo)
                         .With("source", "home_screen")
                         .With("chapter_unlocked", ChapterName)
                         .With("action", action));
}

int VideosWatched() { return CurrentChapterUnlockVideoCount - CurrentChapterUnlockVideoCounter; }

}

void ShowUnlockChapterPopUp::OnCreate()
{
    const YVBChapter& chapter = FreeDrive();
    const bool wasUnlocked = chapter.IsUnlocked;
    counted::Limit(CurrentChapterUnlockVideoCounter, CurrentChapterUnlockVideoCount);
    levels::CheckForChapterUnlock();
    if (chapter.IsUnlocked && !wasUnlocked)
    {
        Item item = Chapter("home", chapter.LevelNumberToUnlock());
        item.unlockType = "chapter_levels";
        KRVFirebaseEventsManager::UnlockItemEvent(item);
    }
    ShowPanels(chapter.IsUnlocked || OpenWorldVariables::Force_Unlock == 1);
}

void ShowUnlockChapterPopUp::ShowPanels(bool isUnlocked) const
{
    lockedPanel->SetActive(!isUnlocked);
    unlockedPanel->SetActive(isUnlocked);
}

void ShowUnlockChapterPopUp::Apply()
{
    BuyCoinButton->SetText(FreeDrive().ValueToUnlock);
    WatchVideoButton->SetText(
        counted::Text(CurrentChapterUnlockVideoCounter, "ChapterUnlockPopup.FreeDriveWatchAdText"));
}

void ShowUnlockChapterPopUp::Unlock() const
{
    YVBChapter& chapter = FreeDrive();
    chapter.IsUnlocked = true;
    chapter.UpdatePreferences();
    IsChapterUnlocked(ChapterMode::FreeDrive) = true;
    KRVFirebaseHelper::UserProperty("unlock_FreeDrive", "1");
}

// ---- Coins

void ShowUnlockChapterPopUp::UnlockWithCoins()
{
    const YVBChapter& chapter = FreeDrive();
    const Amount price{PriceOptions::COINS, chapter.ValueToUnlock};
    if (!CanSpend(price))
        return ShowNotEnoughCurrencyPopUp(price,
                                          {.type = "chapter", .itemName = "open_world", .itemCategory = "chapter"});
    const auto answered = [this](DialogInstance& dialog) {
        if (dialog.DialogResult == DialogResultType::Yes) Pay();
    };
    DialogManager::Show("", {.TitleKey = "World.Unlock.Title",
                             .Text = GlobalLocalisation::FormatText("World.Unlock.Confirm.Text1",
                                                                    {chapter.Name(), "", chapter.ValueToUnlock}),
                             .DoneCallback = {this, answered},
                             .Buttons = DialogButtonsType::YesNo});
}

void ShowUnlockChapterPopUp::Pay()
{
    const int price = FreeDrive().ValueToUnlock;
    std::optional<std::string> origin;
    {
        const preferences::Together purchase;
        origin = Spend({PriceOptions::COINS, price}, SpentOn::Chapters);
        if (!origin) return;
        Unlock();
    }
    PopupEvent("unlock").Send();
    KRVFirebaseEventsManager::SpendVirtualCurrency({.itemName = std::string("chapter_") + ChapterName,
                                                    .currencyName = "coins",
                                                    .currencyValue = price,
                                                    .currencySourceType = *origin});
    ChapterUnlock("coins").With("coins", price).Send();
    Item item = Chapter("chapter_coins", price);
    item.currency = "coins";
    KRVFirebaseEventsManager::UnlockItemEvent(item);
    levelFromSource = "chapter_coins";
    ShowPanels(true);
    bought();
}

// ---- Videos

void ShowUnlockChapterPopUp::WatchVideoToUnlockChapter()
{
    PopupEvent("watch_video").Send();
    const auto tellWhyNot = [](const char* popup) {
        AnalyticsEvent("chapter_unlock_video_watched")
            .With("content_name", ChapterName)
            .With("video_watched", VideosWatched())
            .With("popup", popup)
            .Send();
    };
    KRVAdHelper::AskForRewardedVideo(this, {.placement = ChapterVideo,
                                            .rewarded = [this] { VideoCompleted(); },
                                            .noAds = [=] { tellWhyNot("no_ads"); },
                                            .noInternet = [=] { tellWhyNot("no_internet"); }});
}

void ShowUnlockChapterPopUp::VideoCompleted()
{
    bool isLast = false;
    const auto open = [&] {
        isLast = true;
        Unlock();
    };
    if (!counted::Video(CurrentChapterUnlockVideoCounter, open)) return;
    AnalyticsEvent("chapter_unlock_video_watched")
        .With("content_name", ChapterName)
        .With("video", VideosWatched())
        .Send();
    Item item = Chapter("chapter_video", VideosWatched());
    item.unlockType = ChapterVideo;
    item.action = "video";
    KRVFirebaseEventsManager::UnlockItemAttemptEvent(item);
    Apply();
    if (!isLast) return;
    ChapterUnlock("video").With("video_count", VideosWatched()).Send();
    KRVFirebaseEventsManager::GetVideoWatchedEvent();
    ShowPanels(true);
    bought();
}

// ---- Elsewhere

void ShowUnlockChapterPopUp::KeepPlaying()
{
    levelFromSource = "fd_locked_popup";
    AnalyticsEvent("tap_screen_button").With("button_name", "keep_playing").With("source", levelFromSource).Send();
    MainMenuState = MENUSTATE::Campus_Menu;
    levels::Load(LevelDataManager::Instance()->GetLastUnlockedLevelRelative(ChapterMode::Career), ChapterMode::Career);
}

void ShowUnlockChapterPopUp::OpenShopMenu()
{
    PopupEvent("buy_coins").Send();
    storepreference = StorePreference::COINS;
    MenuBottomToggle::Instance()->Shop_Menu();
}
