// Statistics of the free drive: how the player gets in, rides, what he finds, and what he does when its time is up.

#include "core/open_screens.h"
#include "core/state/cars.h"
#include "core/state/economy.h"
#include "core/state/progress.h"
#include "core/state/room_settings.h"
#include "core/state/run.h"
#include "economy/score_manager.h"
#include "engine/core/text.h"
#include "framework/localisation/global_localisation.h"
#include "freedrive/blueprints/blueprints_notification_handler.h"
#include "freedrive/rides/mission_manager.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "levels/level_data_manager.h"
#include "services/rewarded_ad_placements.h"
#include "services/statistics.h"
#include "ui/freedrive/free_drive_interval_manager.h"
#include "ui/freedrive/free_drive_revive_popup.h"
#include "ui/freedrive/mission_intro_screen.h"
#include "ui/freedrive/mission_rewards_screen.h"
#include "ui/freedrive/show_unlock_chapter_popup.h"

using namespace KRVGameConstants;
using namespace KRVFirebaseEventsManager;

namespace
{

// ---- The chapter is locked

constexpr const char* ChapterWord = "freedrive";

Item ChapterItem(const char* source, int count)
{
    return {.source = source, .itemType = "chapter", .itemName = ChapterWord, .unlockType = source, .count = count};
}

void TellLockedTap(const std::string& action)
{
    AnalyticsEvent("chapter_unlock_screen_popup").With("action", action).Send();
}

void TellChapterOpen(const char* way, const char* counter, int count)
{
    AnalyticsEvent("chapter_unlock")
        .With("content_name", ChapterPlayed())
        .With("level", LastPlayedLevelNo.Get())
        .With("source", "home_screen")
        .With("chapter_unlocked", ChapterWord)
        .With("action", way)
        .With(counter, count)
        .Send();
}

int VideosForChapter() { return CurrentChapterUnlockVideoCount - CurrentChapterUnlockVideoCounter; }

LISTENS(ShowUnlockChapterPopUp::earned, [](int level) {
    Item item = ChapterItem("home", level);
    item.unlockType = "chapter_levels";
    UnlockItemEvent(item);
})

LISTENS(LevelDataManager::openedByExperience, [](ChapterMode chapter, int level) {
    if (!OpenScreens::Has(GameScreen::Interim) && !OpenScreens::Has(GameScreen::GameOver))
        return; // the free drive's own menu tells of it as `earned`
    const std::string name(EnumName(chapter)), word = text::ToLower(name);
    AnalyticsEvent("chapter_unlock")
        .With("content_name", ChapterPlayed())
        .With("level", LastPlayedLevelNo.Get())
        .With("xp_count", level)
        .With("source", "interim_screen")
        .With("chapter_unlocked", word)
        .With("action", "xp")
        .Send();
    SpendVirtualCurrency({.itemName = "chapter_" + name, .currencyName = "xp", .currencyValue = level});
    UnlockItemEvent({.source = "xp", .itemType = "chapter", .itemName = word, .unlockType = "xp", .count = level});
})

LISTENS(ShowUnlockChapterPopUp::paid, [](int coins, const std::string& origin) {
    KRVFirebaseHelper::UserProperty("unlock_FreeDrive", "1");
    TellLockedTap("unlock");
    SpendVirtualCurrency({.itemName = std::string("chapter_") + ChapterWord,
                          .currencyName = "coins",
                          .currencyValue = coins,
                          .currencySourceType = origin});
    TellChapterOpen("coins", "coins", coins);
    Item item = ChapterItem("chapter_coins", coins);
    item.currency = "coins";
    UnlockItemEvent(item);
})

LISTENS(ShowUnlockChapterPopUp::tapped, [](std::string_view button) {
    if (button != "keep_playing") return TellLockedTap(std::string(button));
    AnalyticsEvent("tap_screen_button").With("button_name", "keep_playing").With("source", levelFromSource).Send();
})
LISTENS(ShowUnlockChapterPopUp::hasNoVideo, [](const char* popup) {
    AnalyticsEvent("chapter_unlock_video_watched")
        .With("content_name", ChapterWord)
        .With("video_watched", VideosForChapter())
        .With("popup", popup)
        .Send();
})
LISTENS(ShowUnlockChapterPopUp::videoCounted, [](bool isLast) {
    if (isLast) KRVFirebaseHelper::UserProperty("unlock_FreeDrive", "1");
    AnalyticsEvent("chapter_unlock_video_watched")
        .With("content_name", ChapterWord)
        .With("video", VideosForChapter())
        .Send();
    Item item = ChapterItem("chapter_video", VideosForChapter());
    item.unlockType = RewardedAdPlacements::Chapter_Video_FreeDrive_Home;
    item.action = "video";
    UnlockItemAttemptEvent(item);
    if (!isLast) return;
    TellChapterOpen("video", "video_count", VideosForChapter());
    GetVideoWatchedEvent();
})

// ---- It takes a pass to get in

Item EntryPass(int count, const char* action)
{
    return {.source = "home",
            .itemType = "chapter",
            .itemName = "open_world_entry_pass",
            .itemNo = static_cast<int>(freeDriveMode) + 1,
            .itemCategory = ChapterWord,
            .count = count,
            .action = action};
}

LISTENS(FreeDriveIntervalManager::waited, [] {
    UnlockItemEvent({.source = "home",
                     .itemType = "openworld",
                     .itemName = "entry_pass",
                     .itemCategory = "chapter",
                     .action = "time"});
})

LISTENS(FreeDriveIntervalManager::videoCounted, [](int watched, bool isLast) {
    Item item = EntryPass(watched, "video");
    item.unlockType = RewardedAdPlacements::OpenWorld_Entrypass_reward;
    UnlockItemAttemptEvent(item);
    if (isLast) UnlockItemEvent(item);
})

LISTENS(FreeDriveIntervalManager::paid, [](int coins, const std::string& origin) {
    Item item = EntryPass(coins, "coins");
    item.currency = "coins";
    item.currencySpent = origin;
    UnlockItemEvent(item);
})

// ---- Passengers

// Begins with who rides from where to where: now, or last.
AnalyticsEvent PassengerEvent(const char* name, const char* type = "regular")
{
    const RegularMission& ride = *MissionManager::Instance()->GetMission();
    AnalyticsEvent event(name);
    event.With("content_name", ChapterPlayed())
        .With("content_mode", ChapterPlayed())
        .With("passenger", ride.CharacterName)
        .With("type_mission", type)
        .With("start_target_point", GlobalLocalisation::GetTextOrKey(ride.StartPointName))
        .With("end_target_point", GlobalLocalisation::GetTextOrKey(ride.EndPointName));
    return event;
}

LISTENS(MissionIntroScreen::offered, [] {
    const RegularMission& ride = *MissionManager::Instance()->GetMission();
    AnalyticsEvent("display_mission_intro")
        .With("content_name", ChapterWord)
        .With("content_mode", text::ToLower(EnumName(freeDriveMode)))
        .With("action", "shown")
        .With("type_mission", "regular")
        .With("maximum_earn_coins", MissionVariables::ActualFareAmount)
        .With("start_target_point", GlobalLocalisation::GetTextOrKey(ride.StartPointName))
        .With("end_target_point", GlobalLocalisation::GetTextOrKey(ride.EndPointName))
        .Send();
})

LISTENS(MissionIntroScreen::answered, [](bool isAccepted) {
    AnalyticsEvent answer = PassengerEvent("display_mission_intro");
    answer.With("action", isAccepted ? "accept" : "reject");
    if (!isAccepted) return answer.Send();
    const int fare = MissionVariables::ActualFareAmount;
    answer.With("maximum_earn_coins", fare).Send();
    PassengerEvent("start_misssion").With("maximum_earn_coins", fare).Send();
})

constexpr const char* Ridden = "RegularMission"; // what a ride is called at its end

LISTENS(MissionRewardsScreen::shown, [] {
    const auto car = CarDynamicData::Find(CurrentCar);
    const int fare = MissionVariables::ActualFareAmount;
    PassengerEvent("display_mission_end_screen", Ridden)
        .With("closing_coin_balance", ScoreManager::GetCoinBalance())
        .With("item_name", CurrentCar.Get())
        .With("item_no", car ? car->CarNumbInGarage : 0)
        .With("item_category", std::string(EnumName(car ? car->CarCategory : VehicleCategory::Economy)))
        .With("count_coins_earned", rewardCoins)
        .With("trip_fare", fare)
        .With("count_coins_damages", fare - rewardCoins)
        .With("end_reason", "win")
        .Send();
    GetEndLevelControls("win", "get_mission_end_level_controls");
})

LISTENS(MissionRewardsScreen::wantsVideo, [] { TapScreenButton("passenger_double_coins_video", "home"); })
LISTENS(MissionRewardsScreen::doubled, [] {
    for (const char* event : {"unlock_item_mission", "unlock_item_attempt_mission"})
        PassengerEvent(event, Ridden)
            .With("item_name", "passenger_missions")
            .With("item_no", 2)
            .With("item_type", "rewarded_video")
            .With("item_category", "rewards")
            .With("unlock_type", RewardedAdPlacements::Passenger_Double_reward)
            .With("type", RewardedAdPlacements::Passenger_Double_reward)
            .With("count", 2 * rewardCoins)
            .With("source", "level_end")
            .With("action", "video")
            .Send();
})

// ---- Parts of a car

LISTENS(BlueprintsNotificationHandler::partShown, [](const std::string& car) {
    const std::string mode = text::ToLower(EnumName(gameMode.Get()));
    const int count = BluePrintsOf(car);
    AnalyticsEvent("display_ingame_notification_popup")
        .With("content_name", ChapterPlayed())
        .With("content_type", mode)
        .With("action", "shown")
        .With("popup_name", fmt::format("blueprint_found_{}", RareBluePrintsCollected.Get()))
        .Send();
    AnalyticsEvent("get_car_rare_bps_notification")
        .With("content_name", ChapterPlayed())
        .With("content_type", mode)
        .With("action", "shown")
        .With("item_name", car)
        .With("count", count)
        .With("popup_name", fmt::format("blueprint_found_{}", count))
        .Send();
})

void TellNewCar(const std::string& name, const char* action, const char* button = "")
{
    const auto car = CarDynamicData::Find(name);
    Congrats_events("ingame", "car", name, car ? car->CarNumbInGarage : 0, car ? car->CategoryWord() : "", action,
                    button);
}

LISTENS(BlueprintsNotificationHandler::carShown, [](const std::string& name, int parts) {
    const auto car = CarDynamicData::Find(name);
    UnlockItemEvent({.source = "ingame",
                     .itemType = "car",
                     .itemName = name,
                     .unlockType = "rare_bp",
                     .itemNo = car ? car->CarNumbInGarage : 0,
                     .itemCategory = car ? car->CategoryWord() : "",
                     .count = parts});
    TellNewCar(name, "shown");
})
LISTENS(BlueprintsNotificationHandler::carAnswered,
        [](const std::string& name, bool isDriven) { TellNewCar(name, "tap", isDriven ? "drive" : "close"); })

// ---- The time is up

using TimeUp = FreeDriveRevivePopup;

AnalyticsEvent TimeUpEvent(const TimeUp& popup, const char* action)
{
    AnalyticsEvent event = LevelEvent(std::string("display_") + popup.Panel());
    event.With("blueprints_earned", bluePrintsEarned_Openworld)
        .With("coins_earned", coinsEarned_OpenWorld)
        .With("time_up_popup_count", openWorldTimerOverPopupCounter)
        .With("panel_left", OpenWorldVariables::IsTimerActive ? "not_available" : "available")
        .With("action", action);
    return event;
}

void TellMultiplier(const TimeUp& popup, const char* action)
{
    LevelEvent("display_time_up_right_panel")
        .With("panel_right", "rewards_video_multiplier")
        .With("multiplier", popup.Multiplier())
        .With("action", action)
        .Send();
}

LISTENS(TimeUp::shown, [](const TimeUp& popup) {
    if (popup.CoinsMultiplierPanel->IsSwitchedOn()) TellMultiplier(popup, "shown");
    TimeUpEvent(popup, "shown").Send();
})

Item MoreTime(const TimeUp& popup, int count, const char* action)
{
    return {.source = popup.Panel(),
            .itemType = "chapter",
            .itemName = freeDriveMode == FreeDriveModes::Night ? "open_world_night" : "open_world_day",
            .itemNo = static_cast<int>(freeDriveMode) + 1,
            .itemCategory = ChapterWord,
            .count = count,
            .action = action};
}

LISTENS(TimeUp::wantsVideo, [](const TimeUp& popup) {
    AnalyticsEvent tap = TimeUpEvent(popup, "tap");
    popup.HasPickedUp() ? tap.With("chapter_played", ChapterPlayed())
                        : tap.With("panel_middle", OpenWorldVariables::IsTimerActive ? "not_available" : "available");
    tap.With("button_name", "video").Send();
})

LISTENS(TimeUp::videoCounted, [](const TimeUp& popup, int watched, bool isLast) {
    Item item = MoreTime(popup, watched, "video");
    item.unlockType = "rv_openworld_revive";
    UnlockItemAttemptEvent(item);
    if (isLast) UnlockItemEvent(item);
})

LISTENS(TimeUp::paid, [](const TimeUp& popup, int coins, const std::string& origin) {
    TimeUpEvent(popup, "tap").With("button_name", "coins").Send();
    Item item = MoreTime(popup, coins, "coins");
    item.currency = "coins";
    item.currencySpent = origin;
    UnlockItemEvent(item);
})

LISTENS(TimeUp::multiplied, [](const TimeUp& popup) {
    AnalyticsEvent("video_watched_cumulative").With("rewarded", "interim_screen").SendWithNext();
    TellMultiplier(popup, "tap");
    WatchRewardedVideoEvent({.source = "revive_popup_openworld",
                             .videoType = RewardedAdPlacements::Reward_Video,
                             .multiplierCoins = popup.Multiplier(),
                             .rewardCount = coinsEarned_OpenWorld * popup.Multiplier()});
    GetVideoWatchedEvent();
})

LISTENS(TimeUp::skipped, [] { PopupShown_timerPopup("skip", "lose_by_time"); })

}
