#include "play/hud/revive_popup.h"

#include "core/state/drive_result.h"
#include "core/state/economy.h"
#include "core/state/neighbours.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "core/state/room_settings.h"
#include "core/state/run.h"
#include "core/state/settings.h"
#include "engine/core/random.h"
#include "engine/core/scene.h"
#include "framework/dialogs/pause_window.h"
#include "garage/car_turn.h"
#include "levels/level_data_manager.h"
#include "play/hud/ui_manager.h"
#include "play/kinds/drive_kind.h"
#include "services/ad_helper.h"
#include "services/rewarded_ad_placements.h"
#include "vehicle/drive/level_sound.h"

using namespace KRVGameConstants;

SCENE_FIELDS(ShowRevivePopup, reviveTitle, reviveMessage, reviveNowButtonText, cost, genericReviveTitle,
             pedestrianHitTitle, genericReviveNowButtonText, pedestrianHitButtonText, genericReviveMessages,
             pedestrianHitReviveMessage, isForRides, MiddlePanel, Character_Middle, Group_one, Group_two,
             reviveTitle_middle, reviveMessage_middle, reviveNowButtonText_middle)
SCENE_NEEDS(ShowRevivePopup, reviveTitle, reviveMessage, reviveNowButtonText)
SCENE_OPERATIONS(ShowRevivePopup, Show, SetupMiddlePanel, WatchVideoToReviveNow, Skip, Replay, DriveOn)

void ShowRevivePopup::OnCreate()
{
    Newest::OnCreate();
    popup = Get<DialogInstance>();
}

Ref<ShowRevivePopup> ShowRevivePopup::ForThisDrive()
{
    const bool isRide = neighbours.IsMissionActive();
    const auto found =
        std::ranges::find_if(alive, [&](const Ref<ShowRevivePopup>& one) { return one && one->isForRides == isRide; });
    const bool mayGoOn = isRide || KRVAdHelper::IsRewardedVideoAvailable();
    return found != alive.end() && mayGoOn ? *found : nullptr;
}

void ShowRevivePopup::Show()
{
    if (ThisDrive().isEndless) car_turn::End(CarTurn::Tried);
    level_sound::muteEffects(true);
    Write(reviveTitle, reviveMessage, reviveNowButtonText);
    if (MiddlePanel) SetupMiddlePanel();
    if (cost) cost->SetText(GlobalLocalisation::FormatText("RideLost.Cost", {neighbours.FareAfterRepair()}));
    SelectedInstructorMood = Mood::Calm; // nobody is blamed here
    Open();
    shown(*this);
}

void ShowRevivePopup::Write(const Ref<Text>& title, const Ref<Text>& message, const Ref<Text>& button) const
{
    const bool isPedestrian = driveResult.gameOverByPedestrian;
    const auto& messages = isPedestrian ? pedestrianHitReviveMessage : genericReviveMessages;
    if (title) title->SetText((isPedestrian ? pedestrianHitTitle : genericReviveTitle).GetValue());
    if (message && !messages.empty()) message->SetText(random::Pick(messages).GetValue());
    if (button) button->SetText((isPedestrian ? pedestrianHitButtonText : genericReviveNowButtonText).GetValue());
}

void ShowRevivePopup::SetupMiddlePanel()
{
    if (MiddlePanel) MiddlePanel->SetActive(true);
    if (Character_Middle) Character_Middle->sprite = SelectedInstructorGroup == 0 ? Group_one : Group_two;
    Write(reviveTitle_middle, reviveMessage_middle, reviveNowButtonText_middle);
}

const char* ShowRevivePopup::Video() const
{
    return neighbours.IsMissionActive() ? RewardedAdPlacements::Passenger_Mission_Revive
                                        : RewardedAdPlacements::Revive_Video;
}

void ShowRevivePopup::WatchVideoToReviveNow()
{
    wantsVideo(*this);
    drive::ShowsReviveVideo(true);
    const auto notWatched = [] { drive::ShowsReviveVideo(false); };
    KRVAdHelper::AskForRewardedVideo(this, {.placement = Video(),
                                            .rewarded = [this] { ReviveNow(); },
                                            .closed = [this, notWatched] { isForRides ? notWatched() : Skip(); },
                                            .noAds = notWatched,
                                            .noInternet = notWatched});
}

void ShowRevivePopup::Close()
{
    level_sound::muteEffects(false);
    popup->DoneFinished();
}

void ShowRevivePopup::ReviveNow()
{
    NoOFAdsWatched = NoOFAdsWatched + 1;
    if (isForRides) MissionVariables::ActualFareAmount = neighbours.FareAfterRepair(); // else crashing would pay
    if (const auto hud = UIManager::Instance()) hud->ReviveVehicle();
    Close();
}

void ShowRevivePopup::DriveOn()
{
    if (const auto hud = UIManager::Instance()) hud->reviveAnswered(true), hud->ShowOnScreenUI(), hud->UpdateDamage();
    Close();
}

void ShowRevivePopup::Skip()
{
    if (!IsOpen()) return;
    drive::ShowsReviveVideo(false);
    drive::Ended(false);
    skipped(*this);
    Close();
    if (const auto hud = UIManager::Instance()) hud->reviveAnswered(false);
}

void ShowRevivePopup::Replay()
{
    if (RestartInOfferedCar()) Close();
}

bool ShowRevivePopup::RestartInOfferedCar()
{
    if (!levels::Restart()) return false;
    restarted();
    levelFromSource = "revive_popup";
    return true;
}

// ---- The display offers it, and then shows the controls again

bool UIManager::OfferRevive(std::function<void(bool goesOn)> answered)
{
    reviveAnswered = std::move(answered);
    const auto popup = ShowRevivePopup::ForThisDrive();
    if (popup) popup->Show();
    return popup;
}

void UIManager::ReviveVehicle()
{
    drive::WatchedReviveVideo();
    ShowRevivePopup::revived();
    const auto pause = PauseWindow::Instance();
    if (pause && pause->DialogInstance && pause->DialogInstance->IsShown) pause->Resume();
    reviveAnswered(true);
    ShowOnScreenUI();
    UpdateDamage();
    if (IsInGameBannerOn() == 1) KRVAdHelper::ToggleBanner(true);
    Layout().steering->wheelBeingHeld = false;
}
