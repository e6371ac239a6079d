#include "ui/freedrive/free_drive_interval_manager.h"

#include "core/open_screens.h"
#include "core/state/economy.h"
#include "core/state/progress.h"
#include "core/state/room_settings.h"
#include "core/state/run.h"
#include "economy/currency.h"
#include "economy/not_enough.h"
#include "engine/core/field_types.h"
#include "freedrive/pass/entry_pass.h"
#include "freedrive/pass/free_drive_gameplay_interval_manager.h"
#include "services/ad_helper.h"
#include "services/rewarded_ad_placements.h"
#include "services/video_countdown.h"

SCENE_FIELDS(FreeDriveIntervalManager, lockedPanel, TimerPanel, coinsButton, timerText, videosCountText,
             coinsUnlockText, whyText, DriveButton, pass, levels)
SCENE_NEEDS(FreeDriveIntervalManager, lockedPanel, TimerPanel, coinsButton, timerText, videosCountText, coinsUnlockText,
            whyText, DriveButton, pass, levels)
SCENE_OPERATIONS(FreeDriveIntervalManager, SHowUnlockScreen, WatchRewardedVideo, PlayWithCoins, Enter)

namespace
{

constexpr const char* EntryVideo = RewardedAdPlacements::OpenWorld_Entrypass_reward;

bool HasWait() { return OpenWorldVariables::OpenWorldentry_first_timer > 0; }
bool HasPrice() { return OpenWorldVariables::OpenWorldentry_coins_count > 0; }

}

void FreeDriveIntervalManager::OnCreate()
{
    OpenScreens::Add(GameScreen::FreeDriveInterval, *this);
    entry_pass::ReadPrices();
    if (HasPrice()) OpenWorldVariables::IsTimerActive = false; // a pass that can be paid for needs no wait
}

void FreeDriveIntervalManager::OnStart()
{
    FollowsLanguage::OnStart();
    KRVGameConstants::chapterMode = ChapterMode::FreeDrive;
    KRVGameConstants::gameMode = GameMode::Open_World;
    if (const auto clock = RewardSystem::Instance()) clock->StartUpdateTimer();
    entry_pass::EndIfOver();
    TimerPanel->SetActive(HasWait());
    coinsButton->SetActive(HasPrice());
    coinsUnlockText->SetText(OpenWorldVariables::OpenWorldentry_coins_count);
    ShowWait();
    if (OpenWorldVariables::Force_Unlock == 1 || entry_pass::IsOpen()) Enter();
}

void FreeDriveIntervalManager::Apply()
{
    const int left = OpenWorldVariables::VideosToPlayOpenWordCounter;
    videosCountText->SetText(left < 2 ? GlobalLocalisation::GetTextOrKey("Button.DriveNow") : counted::Text(left));
    whyText->SetText(GlobalLocalisation::FormatText("EntryPass.Why", {entry_pass::Minutes()}));
}

// Without a wait only videos and coins lead in.
void FreeDriveIntervalManager::ShowWait()
{
    const bool isOpen = HasWait() && !OpenWorldVariables::IsTimerActive;
    lockedPanel->SetActive(!isOpen);
    DriveButton->SetActive(isOpen);
    if (!isOpen) timerText->SetText(dates::WaitText(entry_pass::Remaining()));
}

void FreeDriveIntervalManager::OnFrame()
{
    if (!HasWait() || !OpenWorldVariables::IsTimerActive) return;
    if (entry_pass::EndIfOver()) waited();
    ShowWait();
}

void FreeDriveIntervalManager::SHowUnlockScreen()
{
    const preferences::Together entry;
    entry_pass::StartTimer();
    Enter();
}

void FreeDriveIntervalManager::Enter()
{
    entry_pass::Open();
    KRVGameConstants::OpenWorlDIntervalStarted = true;
    pass->SetActive(false);
    levels->SetActive(true);
}

void FreeDriveIntervalManager::Pay(const char* source)
{
    KRVGameConstants::OpenworldGamePlayCount = KRVGameConstants::OpenworldGamePlayCount + 1;
    KRVGameConstants::levelFromSource = source;
    Enter();
}

void FreeDriveIntervalManager::WatchRewardedVideo()
{
    KRVAdHelper::AskForRewardedVideo(this, {.placement = EntryVideo, .rewarded = [this] { VideoCompleted(); }});
}

void FreeDriveIntervalManager::VideoCompleted()
{
    const preferences::Together video;
    const int needed = OpenWorldVariables::OpenWorldentry_videos_count;
    bool isLast = false;
    if (!counted::Video(OpenWorldVariables::VideosToPlayOpenWordCounter, [&] { isLast = true; })) return;
    videoCounted(needed - OpenWorldVariables::VideosToPlayOpenWordCounter, isLast);
    if (isLast)
    {
        OpenWorldVariables::VideosToPlayOpenWordCounter.Reset(); // for the next time
        Pay("entry_pass_video");
    }
    Apply();
}

void FreeDriveIntervalManager::PlayWithCoins()
{
    const preferences::Together purchase;
    const Amount price{PriceOptions::COINS, OpenWorldVariables::OpenWorldentry_coins_count};
    const auto origin = Spend(price, SpentOn::Chapters);
    if (!origin)
        return ShowNotEnoughCurrencyPopUp(
            price, {.type = "not_enough_coins_popup_chapter", .itemName = "open_world", .itemCategory = "chapter"});
    paid(price.count, *origin);
    Pay("entry_pass_coins");
}
