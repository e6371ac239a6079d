#include "ui/freedrive/free_drive_revive_popup.h"

#include "core/state/cars.h"
#include "core/state/drive_result.h"
#include "core/state/economy.h"
#include "core/state/progress.h"
#include "core/state/room_settings.h"
#include "core/state/run.h"
#include "economy/currency.h"
#include "economy/not_enough.h"
#include "economy/score_manager.h"
#include "engine/app/screen.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/ui/box.h"
#include "framework/dialogs/dialog_manager.h"
#include "freedrive/pass/entry_pass.h"
#include "freedrive/pass/free_drive_gameplay_interval_manager.h"
#include "guidance/minimap/minimap_ui_handler.h"
#include "play/hud/revive_popup.h"
#include "play/hud/ui_manager.h"
#include "play/level/game_play_manager.h"
#include "play/results/coin_multiplier.h"
#include "services/ad_helper.h"
#include "services/rewarded_ad_placements.h"
#include "services/video_countdown.h"
#include "vehicle/drive/level_sound.h"

using namespace KRVGameConstants;

SCENE_FIELDS(FreeDriveRevivePopup, LeftPanel, found, coins, bluePrints, coinsEarnedText, bpEarnedText, timerPanel,
             bottomsButtonsPanel, timerText, videosCountText, coinsCountText, CarSetup, CoinsMultiplierPanel, times,
             double_coins_display, Double_BP_text, watch_vide_button, dearText, whoCanPay, whoCannot)
SCENE_NEEDS(FreeDriveRevivePopup, LeftPanel, found, coins, bluePrints, coinsEarnedText, bpEarnedText, timerPanel,
            bottomsButtonsPanel, timerText, videosCountText, coinsCountText, CarSetup, CoinsMultiplierPanel, times,
            double_coins_display, Double_BP_text, watch_vide_button, dearText)
SCENE_OPERATIONS(FreeDriveRevivePopup, Show, WatchReplayVideo, PlayWithCoins, WatchVideoToMultiplyCoin, Replay, Skip,
                 AskToSkip)

namespace
{

constexpr int CarsOfACollector = 79; // with so many, none is offered
}

bool FreeDriveRevivePopup::HasPickedUp() const { return coinsEarned_OpenWorld > 0 || bluePrintsEarned_Openworld > 0; }

const char* FreeDriveRevivePopup::Panel() const
{
    return HasPickedUp() ? "time_up_left_panel" : "time_up_middle_panel";
}

void FreeDriveRevivePopup::Show()
{
    ++openWorldTimerOverPopupCounter;
    time::Hold(*this, 0);
    level_sound::muteEffects(true);
    if (const auto hud = UIManager::Instance()) hud->HideOnScreenUI();
    if (const auto map = MinimapUIHandler::Instance()) map->HideMap();
    if (const auto clock = RewardSystem::Instance()) clock->StartUpdateTimer();

    found->SetActive(HasPickedUp());
    coins->SetActive(coinsEarned_OpenWorld > 0);
    bluePrints->SetActive(bluePrintsEarned_Openworld > 0);
    coinsEarnedText->SetText(coinsEarned_OpenWorld);
    bpEarnedText->SetText(bluePrintsEarned_Openworld);
    entry_pass::EndIfOver();
    SetupWays();
    SetupOffer();
    Get<DialogInstance>()->Show();
    shown(*this);
}

void FreeDriveRevivePopup::SetupWays()
{
    const bool mustWait = OpenWorldVariables::IsTimerActive;
    timerPanel->SetActive(mustWait);
    bottomsButtonsPanel->SetActive(!mustWait);
    if (mustWait) timerText->SetText(dates::WaitText(entry_pass::Remaining()));
    const int videos = KRVGameConstants::VideosToPlayOpenWordCounter;
    videosCountText->SetText(videos < 2 ? GlobalLocalisation::GetTextOrKey("Text.Free") : counted::Text(videos));
    for (const auto& price : {coinsCountText, dearText}) price->SetText(CoinsToPlayOpenWord);
    const bool canPay = mustWait || ScoreManager::GetCoinBalance() >= CoinsToPlayOpenWord;
    for (const auto& each : whoCanPay) each->SetActive(canPay);
    for (const auto& each : whoCannot) each->SetActive(!canPay);
}

void FreeDriveRevivePopup::OnFrame()
{
    if (!Get<DialogInstance>()->IsShown) return;
    MakeRoom();
    if (!timerPanel->IsActive()) return;
    entry_pass::EndIfOver();
    SetupWays();
}

// For the offer, which stands beside the panel, or below it where the window is upright.
void FreeDriveRevivePopup::MakeRoom() const
{
    const Vector2 aside = screen::IsUpright() ? Vector2(0, 350) : Vector2(-300, 0); // units
    LeftPanel->Get<engine::Box>()->position = HasPickedUp() ? aside : Vector2(0);
}

void FreeDriveRevivePopup::SetupOffer()
{
    const bool isForCar = HasPickedUp() && !OpenWorldVariables::IsTimerActive && TotalCarsUnlocked < CarsOfACollector;
    const bool isToMultiply = HasPickedUp() && !isForCar;
    CarSetup->SetActive(isForCar);
    CoinsMultiplierPanel->SetActive(isToMultiply);
    MakeRoom();
    if (!isToMultiply) return;
    multiplierType = coin_multiplier::NextOffer();
    times->SetText(fmt::format("x{}", multiplierType));
    double_coins_display->SetText(coinsEarned_OpenWorld * multiplierType);
    Double_BP_text->SetText(bluePrintsEarned_Openworld * multiplierType);
    double_coins_display->Owner().Parent()->SetActive(coinsEarned_OpenWorld > 0);
    Double_BP_text->Owner().Parent()->SetActive(bluePrintsEarned_Openworld > 0);
    watch_vide_button->SetActive(true);
}

// ---- The drive goes on

void FreeDriveRevivePopup::WatchReplayVideo()
{
    wantsVideo(*this);
    KRVAdHelper::AskForRewardedVideo(this, {.placement = RewardedAdPlacements::Chapter_Video_Multiplayer_Home,
                                            .rewarded = [this] { VideoCompleted(); }});
}

void FreeDriveRevivePopup::VideoCompleted()
{
    const preferences::Together video;
    const int needed = std::max(VideosToPlayOpenWord.Get(), 1);
    counted::Limit(KRVGameConstants::VideosToPlayOpenWordCounter, needed);
    bool isLast = false;
    counted::Video(KRVGameConstants::VideosToPlayOpenWordCounter, [&] { isLast = true; });
    videoCounted(*this, needed - KRVGameConstants::VideosToPlayOpenWordCounter, isLast);
    if (!isLast) return SetupWays();
    KRVGameConstants::VideosToPlayOpenWordCounter.Reset(); // for the next time
    ResumePlay();
}

void FreeDriveRevivePopup::PlayWithCoins()
{
    const Amount price{PriceOptions::COINS, CoinsToPlayOpenWord};
    const auto origin = Spend(price, SpentOn::Chapters);
    if (!origin) return ShowNotEnoughCurrencyPopUp(price, Wish());
    drive::Paid(price.count);
    paid(*this, price.count, *origin);
    ResumePlay();
}

KRVFirebaseEventsManager::NotEnough FreeDriveRevivePopup::Wish() const
{
    const bool isNight = KRVGameConstants::freeDriveMode == FreeDriveModes::Night;
    return {.type = std::string(Panel()) + "_coins",
            .itemName = isNight ? "open_world_night" : "open_world_day",
            .itemCategory = "open_world",
            .itemNo = KRVGameConstants::LastPlayedLevelNo};
}

// One more drive of this interval.
void FreeDriveRevivePopup::CountEntry() const
{
    OpenWorlDIntervalStarted = true;
    OpenworldGamePlayCount = OpenworldGamePlayCount + 1;
    if (OpenworldGamePlayCount >= OpenworldGamePlayCountLimit) entry_pass::StartTimer();
}

void FreeDriveRevivePopup::Close()
{
    time::Release(*this);
    level_sound::muteEffects(false);
    Get<DialogInstance>()->DoneFinished();
}

void FreeDriveRevivePopup::ResumePlay()
{
    CountEntry();
    coinsEarned_OpenWorld = bluePrintsEarned_Openworld = 0;
    if (const auto time = FreeDriveGameplayIntervalManager::Instance()) time->StartTimer();
    Close();
    if (const auto hud = UIManager::Instance()) hud->ShowOnScreenUI();
    if (const auto map = MinimapUIHandler::Instance()) map->ShowMap(0);
}

void FreeDriveRevivePopup::Replay()
{
    CountEntry();
    coinsEarned_OpenWorld = bluePrintsEarned_Openworld = 0;
    Close();
    ShowRevivePopup::RestartInOfferedCar();
}

// ---- Or it ends

void FreeDriveRevivePopup::Skip()
{
    skipped();
    Close();
    if (const auto level = GamePlayManager::Instance()) level->EndFreeDrive();
}

void FreeDriveRevivePopup::AskToSkip()
{
    const auto answered = [this](DialogInstance& dialog) {
        if (dialog.DialogResult == DialogResultType::Yes) Skip();
    };
    DialogManager::Show("", {.TitleKey = "TimeUp.End.Title",
                             .TextKey = "TimeUp.End.Text",
                             .DoneCallback = {this, answered},
                             .Buttons = DialogButtonsType::YesNo});
}

// ---- What was picked up, more than once

void FreeDriveRevivePopup::WatchVideoToMultiplyCoin()
{
    KRVAdHelper::AskForRewardedVideo(
        this, {.placement = RewardedAdPlacements::Reward_Video, .rewardedAndClosed = [this] { GiveMultipledCoins(); }});
}

void FreeDriveRevivePopup::GiveMultipledCoins()
{
    {
        const preferences::Together reward; // once it was paid on the road
        PayOut({PriceOptions::COINS, coinsEarned_OpenWorld * (multiplierType - 1)});
        PayOut({PriceOptions::BLUEPRINTS, bluePrintsEarned_Openworld * (multiplierType - 1)});
    }
    SetupWays(); // now he may be able to pay
    watch_vide_button->SetActive(false);
    coinsEarnedText->SetText(coinsEarned_OpenWorld * multiplierType);
    bpEarnedText->SetText(bluePrintsEarned_Openworld * multiplierType);
    multiplied(*this);
}
