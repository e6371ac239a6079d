// Statistics of the screens after a drive: how it ended, what they offer, and where the player goes from there.

#include "core/once.h"
#include "core/services/date_master.h"
#include "core/state/cars.h"
#include "core/state/drive_result.h"
#include "core/state/economy.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "core/state/settings.h"
#include "economy/score_manager.h"
#include "engine/core/text.h"
#include "engine/net/http.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "levels/level_data_manager.h"
#include "play/kinds/drive_kind.h"
#include "play/level/end_level_event.h"
#include "play/results/car_offer_panel.h"
#include "play/results/coin_multiplier.h"
#include "play/results/game_over_panel.h"
#include "play/results/interim_screen.h"
#include "play/results/race_end_panel.h"
#include "play/results/race_result_panel.h"
#include "races/challenge_data.h"
#include "races/race_mode.h"
#include "races/race_outcome.h"
#include "services/rewarded_ad_placements.h"
#include "services/statistics.h"

using namespace KRVGameConstants;
using namespace KRVFirebaseEventsManager;

namespace
{

// ---- A lesson that was won

void TellFirstWin()
{
    if (gameMode != GameMode::Campus || LastPlayedLevelNo != 1 || !Once("FTUE_end_level_1")) return;
    AnalyticsEvent("ftue").With("end_level_1", "shown").Send();
    AnalyticsEvent("ftue_end_level_1").With("tap", "tap").Send();
    FTUEEndLevel1("career");
}

// Without a button: that the player is asked.
void TellRating(const std::string& button = "")
{
    const bool isTap = !button.empty();
    LevelEvent(isTap ? "tap_custom_rateus_popup" : "display_custom_rateus_popup")
        .WithAny("button_name", button)
        .With("source", "auto_interim")
        .With("count", AndroidRateUsShownCount.Get())
        .With("action", isTap ? "tap" : "shown")
        .Send();
}

void TellInvitation(int race, const char* action)
{
    static Stored<int> told{"challenge_ftue_interim", 0};
    const char* panel = told.IsSet() ? "challenge_level_{}" : "challenge_ftue_level_{}";
    if (!told.IsSet()) told = 1;

    AnalyticsEvent event = LevelEvent("display_interim_right_panel");
    event.With("count_coins", ChallengeData::PrizeOf(race))
        .With("panel_right", fmt::format(fmt::runtime(panel), race))
        .With("rule_1", "seatbelt");
    if (const Level* level = LevelOf(ChapterMode::Challenge, race))
        for (size_t i = 0; i < std::min<size_t>(level->signNames.size(), 2); ++i)
            event.With(fmt::format("rule_{}", i + 2), level->signNames[i].GetValue("English"));
    event.With("action", action).Send();
}

LISTENS(InterimScreen::opened, [](const InterimScreen& screen) {
    TellFirstWin();
    LevelEvent("interim_and_win_screen").With("action", "shown").Send();
    if (screen.rateUsPanel->IsSwitchedOn()) TellRating();
    if (const int race = screen.Race())
    {
        TellInvitation(race, "shown");
        UnlockItemEvent(
            {.source = "interim", .itemType = "chapter", .itemName = "challenge", .count = race, .action = "level"});
    }
    else
        coin_multiplier::CountOffer(InterimScreen::Multiplier, "shown");
    EndLevelEvent()
        .TestDrive(testDriveSource)
        .Result("win", driveResult.totallevelCoinsEarnedAfterAllBonus)
        .Progress()
        .With("revive_video_watched", std::to_string(driveResult.reviveVideoWatched))
        .With("xp_coins_collected", driveResult.XPLevelBonus)
        .Controls()
        .With("source", levelFromSource)
        .Customisation()
        .With("blueprint_collect", driveResult.BluePrintsEarned)
        .Send();
    GetEndLevelControls("win");
})

LISTENS(InterimScreen::raceAccepted, [](int race) {
    AnalyticsEvent("select_chapter")
        .With("content_name", ChapterPlayed())
        .With("level", race)
        .With("source", "interim")
        .With("button_name", "lets_play")
        .With("action", "tap")
        .Send();
    TellInvitation(race, "tap");
})

LISTENS(InterimScreen::ratingAnswered, [](std::string_view answer) {
    if (answer == "feedback")
    {
        LevelEvent("display_rateus").With("action", "feedback").Send();
        return AnalyticsEvent("display_feedback").With("open", "tap").Send();
    }
    TellRating(std::string(answer));
    if (answer == "rate_now" && !net::IsOnline())
        LevelEvent("display_no_internet").With("source", "rateus_popup").Send();
})

LISTENS(InterimScreen::left,
        [](const char* button) { LevelEvent("interim_and_win_screen").With("tap", button).Send(); })

// ---- A race

const char* ReasonOfRace()
{
    return driveResult.gameOverByPedestrian ? "lose_pedestrian"
           : driveResult.gameOverByTrains   ? "lose_accident"
           : driveResult.gameOverByDamage   ? "lose_damage"
           : driveResult.Level_win_lose     ? "win"
                                            : "lose";
}

LISTENS(RaceResultPanel::opened, [](const RaceResultPanel& screen) {
    const char* result = driveResult.Level_win_lose ? "win" : "lose";
    const int points = ScorePercent(ScoreManager::GetPlayerPointsBalance());
    const int opponentPoints = ScorePercent(ScoreManager::GetAIPointsBalance());
    if (!screen.IsCrash())
        AnalyticsEvent("race_result_screen")
            .With("content_name", ChapterPlayed())
            .With("result", ReasonOfRace())
            .With("player_score", points)
            .With("ai_score", opponentPoints)
            .Send();
    if (driveResult.Level_win_lose) coin_multiplier::CountOffer(RaceResultPanel::multiplierType, "shown");
    EndLevelEvent()
        .TestDrive()
        .Customisation()
        .Result(ReasonOfRace(), driveResult.MultiPlayerEarnedCoins)
        .Progress()
        .With("revive_video_watched", std::to_string(driveResult.reviveVideoWatched))
        .With("xp_coins_collected", driveResult.XPLevelBonus)
        .Controls()
        .With("source", std::string("end_screen_") + result)
        .With("score_you", points)
        .With("score_character", opponentPoints)
        .With("blueprint_collect", driveResult.BluePrintsEarned)
        .Send();
    GetEndLevelControls(result);
})

LISTENS(RaceResultPanel::left, [](std::string_view button) {
    if (button == "car") return GetEndLevelControls("revive_popup_testdrive");
    if (button != "restart")
        return LevelEvent("display_interim_right_panel").With("action", std::string(button)).Send();
    UnlockItemEvent({.source = "interim",
                     .itemType = "level",
                     .itemName = fmt::format("challenge_level_{}", LastPlayedLevelNo.Get()),
                     .unlockType = "restart",
                     .itemCategory = "level"});
})

LISTENS(RaceEndPanel::opened, [](int prize) {
    EndLevelEvent().Customisation().Result(driveResult.Level_win_lose ? "win" : "lose", prize).Send();
})

void TellFasterCar(const char* action)
{
    const auto car = CarDynamicData::Find(OpponentCar());
    AnalyticsEvent("race_end_screen_upsell_popup_right")
        .With("content_name", ChapterPlayed())
        .With("chapter_played", text::ToLower(EnumName(currentRaceMode)))
        .With("car_shown", OpponentCar())
        .With("car_no", car ? car->CarNumbInGarage : 0)
        .With("action", action)
        .Send();
}
LISTENS(RaceEndPanel::carShown, [] { TellFasterCar("shown"); })
LISTENS(RaceEndPanel::carTapped, [] {
    TellFasterCar("tap");
    AnalyticsEvent("tap_screen_button").With("source", "race_end").With("button_name", "car_panel").Send();
})

LISTENS(RaceEndPanel::prizeMultiplied, [](int bonus) {
    WatchRewardedVideoEvent({.source = "levelend",
                             .videoType = RewardedAdPlacements::Reward_Video,
                             .multiplierCoins = CurrentCoinMultipler,
                             .rewardCount = bonus});
    GetVideoWatchedEvent();
})

// ---- The last screen

LISTENS(GameOverPanel::opening, [] {
    const bool isFirst = gameMode == GameMode::Campus && CurrentLevelNumber() == 1 && !driveResult.Level_win_lose;
    if (isFirst && Once("FTUE_end_screen")) AnalyticsEvent("ftue").With("end_level_1", "shown").Send();
})

LISTENS(GameOverPanel::opened, [] {
    if (driveResult.Level_win_lose) return;
    const auto [coins, bluePrints] = ThisDrive().Earned();
    const std::string reason = LossReason();
    EndLevelEvent()
        .TestDrive()
        .Result(reason, coins)
        .With("blueprint_collect", bluePrints)
        .Progress()
        .With("revive_video_watched", driveResult.reviveVideoWatched)
        .With("xp_coins_collected", driveResult.XPLevelBonus)
        .Controls()
        .Customisation()
        .Send();
    GetEndLevelControls(reason);
})

// ---- The car beside a result, or beside the end of a free drive

LISTENS(CarOfferPanel::counted, [](const CarOfferPanel& panel, const std::string& action) {
    if (panel.event.empty()) return;
    const std::string car = panel.OfferedCar();
    LevelEvent(panel.event)
        .With("item_name", car)
        .With("item_no", CarDynamicData::Instance()->GetCurrentCarNumber(car))
        .With("panel_right", IsCarUnlocked(car) ? "drive_car" : "test_drive_car")
        .With("item_category", CurrentCarCategory.Get())
        .With("action", action)
        .Send();
})

// ---- Another game

void TellOtherGame(const OtherGame& game, const char* action)
{
    const auto date = DateMaster::Instance();
    AnalyticsEvent("promotions")
        .With("campaign", game.Campaign())
        .With("session", std::to_string(SessionCounter))
        .With("days_since_install", std::to_string(date ? date->returnDays() : 1))
        .With("content_name", ChapterPlayed())
        .With("content_type", text::ToLower(EnumName(previousGameMode())))
        .With("level", LastPlayedLevelNo.Get())
        .WithAny("promotion_type", action == std::string_view("close") ? "" : "pogo_endscreen")
        .With("action", action)
        .Send();
}

// Where it takes the place of how a lesson ended.
void TellLeftPanel(const OtherGame& game, const char* action)
{
    if (!GameOverPanel::Instance()) return;
    LevelEvent("display_end_screen_left_panel")
        .With("type", "pogo")
        .WithAny("campaign_id", game.Campaign())
        .With("action", action)
        .Send();
}

LISTENS(OtherGame::shown, [](const OtherGame& game) {
    TellOtherGame(game, "shown");
    TellLeftPanel(game, "shown");
})

LISTENS(OtherGame::tapped, [](const OtherGame& game) {
    TellLeftPanel(game, "tap");
    if (!game.LeadsToGarage() && !net::IsOnline()) return;
    TellOtherGame(game, "play_now");
    if (game.LeadsToGarage())
        AnalyticsEvent("tap_screen_button")
            .With("button_name", "garage")
            .With("source", "endscreen_garage_pogo")
            .Send();
})

LISTENS(OtherGame::closed, [](const OtherGame& game) { TellOtherGame(game, "close"); })

}
