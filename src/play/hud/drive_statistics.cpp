// Statistics of a drive: what the player starts it with, and what becomes of one that is lost or left.

#include "core/once.h"
#include "core/state/cars.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "core/state/settings.h"
#include "economy/score_manager.h"
#include "engine/core/text.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "play/hud/in_game_hud.h"
#include "play/hud/pause_window.h"
#include "play/hud/revive_popup.h"
#include "play/kinds/drive_kind.h"
#include "play/level/end_level_event.h"
#include "play/level/game_play_manager.h"
#include "play/results/car_offer_panel.h"
#include "services/statistics.h"
#include "vehicle/driving/vehicle_control.h"

using namespace KRVGameConstants;
using namespace KRVFirebaseEventsManager;

namespace
{

// ---- It begins

// A step of a new player, told once for each installation.
void TellFirst(const char* key, const char* step, const char* event, const char* parameter, void (*tell)(std::string))
{
    if (!Once(key)) return;
    AnalyticsEvent("ftue").With(step, "tap").Send();
    AnalyticsEvent(event).With(parameter, parameter).Send();
    tell("career");
}

void TellIntro(const char* action)
{
    LevelEvent("display_level_intro_screen").With("source", levelFromSource).With("action", action).Send();
}

void TellStart()
{
    const auto record = CarDynamicData::Find(CurrentCar);
    AnalyticsEvent event("start_level");
    event.With("content_name", ChapterPlayed())
        .With("content_type", text::ToLower(EnumName(gameMode.Get())))
        .With("opening_coin_balance", ScoreManager::GetCoinBalance())
        .With("opening_bp_balance", ScoreManager::GetBluePrintsBalance())
        .With("opening_key_balance", ScoreManager::GetKeysBalance())
        .With("opening_xp_balance", static_cast<float>(totalXPCount) + previousXPFloat);
    if (isTestDriving && GamePlayManager::Instance()->LoanedVehicleName.empty())
        event.With("type", "test_drive").With("test_drive_source", testDriveSource);
    event.With("item_name", CurrentCar.Get())
        .With("item_no", record ? record->CarNumbInGarage : 0)
        .With("item_category", std::string(EnumName(record ? record->CarCategory : VehicleCategory::Economy)))
        .WithAny("decal_no", AppliedDecalNumber)
        .WithAny("neonlight_no", AppliedNeonNumber)
        .WithAny("rim_no", AppliedRimNumber)
        .WithAny("spoiler_no", AppliedSpoilerNumber);
    ThisDrive().Describe(event);
    event.With("color_no", AppliedColorNumber)
        .With("session_count", SessionCounter.Get())
        .With("controls", text::ToLower(EnumName(CurrentControlType.Get())))
        .With("source", levelFromSource)
        .Send();
}

LISTENS(InGameHUD::shown, [] {
    TellIntro("shown");
    if (gameMode == GameMode::Campus && CurrentLevelNumber() == 1)
        TellFirst("FTUE_start_level_1", "start_level_1", "ftue_start_level_1", "shown", FTUEStartLevel1);
})

LISTENS(InGameHUD::read, [] {
    TellFirst("FTUE_tap_level_info", "tap_level_info", "ftue_tap_level_info", "tap", FTUETapLevel1);
    TellIntro("tap");
    TellStart();
})

// ---- On the way

LISTENS(VehicleControl::beamChosen, [](VehicleControl::Beam beam) {
    constexpr const char* Names[] = {"headlight_off", "headlight_low", "headlight_high"};
    AnalyticsEvent("tap_screen_button")
        .With("button_name", Names[static_cast<int>(beam)])
        .With("source", "ingame")
        .Send();
})

// ---- It may go on after all

// A ride has an event of its own.
void TellRide(const ShowRevivePopup& popup, const char* action, const char* button = "")
{
    const auto ride = CurrentMission();
    if (!popup.isForRides || !ride) return;
    RideEvent("display_mission_revive_popup", *ride)
        .With("reason", LossReason())
        .WithAny("button_tap", button)
        .With("action", action)
        .Send();
}

LISTENS(ShowRevivePopup::shown, [](const ShowRevivePopup& popup) {
    const auto* offer = popup.Owner().GetInChildren<CarOfferPanel>();
    RevivePopupShown("shown", LossReason(), offer ? offer->OfferedCar() : "");
    TellRide(popup, "shown");
})

LISTENS(ShowRevivePopup::wantsVideo, [](const ShowRevivePopup& popup) { TellRide(popup, "tap", "watch_a_video"); })

LISTENS(ShowRevivePopup::skipped, [](const ShowRevivePopup& popup) {
    RevivePopupShown("skip", LossReason());
    TellRide(popup, "tap", "skip");
    CountAbandonedRide("revive_screen_quit_button");
})

LISTENS(ShowRevivePopup::revived, [] {
    RevivePopupShown("watch_a_video", LossReason());
    const Item revive{.source = "ingame",
                      .itemType = "revive",
                      .itemName = "revive_fix_now",
                      .unlockType = "revive_video",
                      .count = 1,
                      .action = "video"};
    UnlockItemAttemptEvent(revive);
    UnlockItemEvent(revive);
    GetVideoWatchedEvent();
})

LISTENS(ShowRevivePopup::restarted, [] {
    GetEndLevelControls("revive_popup_testdrive");
    CountAbandonedLevel("abandoned_revive_testdrive");
})

// ---- It is left

void TellLeft(const char* way)
{
    CountAbandonedLevel(way);
    GetEndLevelControls(way);
}
LISTENS(YVBPauseWindow::restarted, [] { TellLeft("abandoned_pause_restart"); })
LISTENS(YVBPauseWindow::leaving, [] { TellLeft("abandoned_pause_level_select"); })

}
