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
#include "services/rewarded_ad_placements.h"
#include "services/video_countdown.h"
#include "ui/menu/menu_bottom_toggle.h"

using namespace KRVGameConstants;

SCENE_FIELDS(ShowUnlockChapterPopUp, lockedPanel, unlockedPanel, BuyCoinButton, WatchVideoButton, bought)
SCENE_NEEDS(ShowUnlockChapterPopUp, lockedPanel, unlockedPanel, BuyCoinButton, WatchVideoButton)
SCENE_OPERATIONS(ShowUnlockChapterPopUp, UnlockWithCoins, WatchVideoToUnlockChapter, KeepPlaying, OpenShopMenu)

namespace
{

YVBChapter& FreeDrive()
{
    World* chapter = WorldOf(ChapterMode::FreeDrive);
    if (!chapter) throw std::runtime_error("the game has no free drive");
    return dynamic_cast<YVBChapter&>(*chapter);
}

}

void ShowUnlockChapterPopUp::OnCreate()
{
    const YVBChapter& chapter = FreeDrive();
    const bool wasUnlocked = chapter.IsUnlocked;
    counted::Limit(CurrentChapterUnlockVideoCounter, CurrentChapterUnlockVideoCount);
    levels::CheckForChapterUnlock();
    if (chapter.IsUnlocked && !wasUnlocked) earned(chapter.LevelNumberToUnlock());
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
    paid(price, *origin);
    levelFromSource = "chapter_coins";
    ShowPanels(true);
    bought();
}

// ---- Videos

void ShowUnlockChapterPopUp::WatchVideoToUnlockChapter()
{
    tapped("watch_video");
    KRVAdHelper::AskForRewardedVideo(this, {.placement = RewardedAdPlacements::Chapter_Video_FreeDrive_Home,
                                            .rewarded = [this] { VideoCompleted(); },
                                            .noAds = [] { hasNoVideo("no_ads"); },
                                            .noInternet = [] { hasNoVideo("no_internet"); }});
}

void ShowUnlockChapterPopUp::VideoCompleted()
{
    bool isLast = false;
    const auto open = [&] {
        isLast = true;
        Unlock();
    };
    if (!counted::Video(CurrentChapterUnlockVideoCounter, open)) return;
    videoCounted(isLast);
    Apply();
    if (!isLast) return;
    ShowPanels(true);
    bought();
}

// ---- Elsewhere

void ShowUnlockChapterPopUp::KeepPlaying()
{
    levelFromSource = "fd_locked_popup";
    tapped("keep_playing");
    MainMenuState = MENUSTATE::Campus_Menu;
    levels::Load(LevelDataManager::Instance()->GetLastUnlockedLevelRelative(ChapterMode::Career), ChapterMode::Career);
}

void ShowUnlockChapterPopUp::OpenShopMenu()
{
    tapped("buy_coins");
    storepreference = StorePreference::COINS;
    MenuBottomToggle::Instance()->Shop_Menu();
}
