#include "play/hud/revive_popup.h"

#include "core/state/economy.h"
#include "core/state/neighbours.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "core/state/settings.h"
#include "engine/core/random.h"
#include "engine/core/scene.h"
#include "engine/core/time.h"
#include "engine/ui/image.h"
#include "garage/car_turn.h"
#include "levels/level_data_manager.h"
#include "play/hud/ui_manager.h"
#include "play/level/end_level_event.h"
#include "play/level/game_play_manager.h"
#include "play/level/level_sound.h"
#include "services/ad_helper.h"
#include "services/firebase_events_manager.h"
#include "services/rewarded_ad_placements.h"

using namespace KRVGameConstants;

SCENE_FIELDS(ShowRevivePopup, reviveTitle, reviveMessage, reviveNowButtonText, genericReviveTitle, pedestrianHitTitle,
             genericReviveNowButtonText, pedestrianHitButtonText, genericReviveMessages, pedestrianHitReviveMessage)
SCENE_NEEDS(ShowRevivePopup, reviveTitle, reviveMessage, reviveNowButtonText)
SCENE_OPERATIONS(ShowRevivePopup, WatchVideoToReviveNow, Skip, Replay)
SCENE_FIELDS(RevivePopUp, ReviveDuration, CounterText, RingFill)
SCENE_NEEDS(RevivePopUp, CounterText, RingFill)

void ShowRevivePopup::GameSetup() { popup = Get<DialogInstance>(); }

void ShowRevivePopup::Show()
{
    if (chapterMode == ChapterMode::FreeDrive) car_turn::End(CarTurn::Tried);
    level_sound::muteEffects(true);
    const bool isPedestrian = driveResult.gameOverByPedestrian;
    reviveTitle->SetText((isPedestrian ? pedestrianHitTitle : genericReviveTitle).GetValue());
    reviveNowButtonText->SetText((isPedestrian ? pedestrianHitButtonText : genericReviveNowButtonText).GetValue());
    if (const auto& messages = isPedestrian ? pedestrianHitReviveMessage : genericReviveMessages; !messages.empty())
        reviveMessage->SetText(random::Pick(messages).GetValue());
    KRVFirebaseEventsManager::RevivePopupShown("shown", UIManager::LossReason());
    popup->Show();
}

void ShowRevivePopup::WatchVideoToReviveNow()
{
    const char* placement = neighbours.IsMissionActive() ? RewardedAdPlacements::Passenger_Mission_Revive
                                                         : RewardedAdPlacements::Revive_Video;
    driveResult.isWatchReviveVideo = true;
    NoOFAdsWatched = NoOFAdsWatched + 1;
    const auto notWatched = [] { driveResult.isWatchReviveVideo = false; };
    KRVAdHelper::AskForRewardedVideo(this, {.placement = placement,
                                            .rewarded = [this] { ReviveNow(); },
                                            .closed = [this] { Skip(); },
                                            .noAds = notWatched,
                                            .noInternet = notWatched});
}

void ShowRevivePopup::ReviveNow()
{
    level_sound::muteEffects(false);
    if (const auto hud = UIManager::Instance()) hud->ReviveVehicle();
    popup->DoneFinished();
}

void ShowRevivePopup::Skip()
{
    if (!popup->IsShown) return;
    driveResult.isWatchReviveVideo = driveResult.Level_win_lose = false;
    level_sound::muteEffects(false);
    KRVFirebaseEventsManager::RevivePopupShown("skip", UIManager::LossReason());
    popup->DoneFinished();
    if (const auto level = GamePlayManager::Instance()) level->GiveUp();
}

void ShowRevivePopup::Replay()
{
    level_sound::muteEffects(false);
    popup->DoneFinished();
    CountAbandonedLevel("abandoned_revive_testdrive");
    levelFromSource = "revive_popup";
    levels::Restart();
}

// ------------------------------------------------------------------------------------------------------------------

void RevivePopUp::OnEnable()
{
    startTime = time::RealNow();
    isCounting = true;
}

void RevivePopUp::OnFrame()
{
    if (!isCounting) return;
    const int remaining = static_cast<int>(std::ceil(startTime + ReviveDuration - time::RealNow()));
    isCounting = remaining > 0;
    CounterText->SetText(std::max(remaining, 0));
    RingFill->fillAmount =
        1 - static_cast<float>(std::max(remaining, 0)) / static_cast<float>(std::max(ReviveDuration, 1));
}
