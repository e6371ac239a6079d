/*
 * Builds the game's analytics events from the caller's values and the stored state of play, and
 * sends them. Most functions start from a shared beginning with chapter, mode and level, add their
 * parameters in a fixed order, and end with Send or SendWithNext. The functions for adverts and
 * videos also keep running totals and send extra events at certain counts. Some milestones go to
 * AdjustEventHandler as well, whose queue spaces them out, so several can be reported in a row
 * here.
 */
#include "services/firebase_events_manager.h"

#include "core/open_screens.h"
#include "core/services/date_master.h"
#include "core/state/cars.h"
#include "core/state/economy.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "core/state/settings.h"
#include "engine/core/scene.h"
#include "engine/core/text.h"
#include "framework/game/game_manager.h"
#include "services/adjust_event_handler.h"

using namespace KRVGameConstants;

namespace KRVFirebaseEventsManager
{

namespace
{
// Keeps the letter case of the member: AdType::Rewarded_Video is told as "Rewarded_Video".
template <class E>
std::string NameOf(E member)
{
    return std::string(EnumName(member));
}
// For parameters whose values are told in small letters, such as content_type and controls.
template <class E>
std::string LowerNameOf(E member)
{
    return text::ToLower(EnumName(member));
}
std::string OnOff(bool on) { return on ? "on" : "off"; }

// The shared beginning of the level events. Mode and level come from the caller, since some events
// speak of a level other than the one played last; the chapter is always taken from ChapterPlayed.
AnalyticsEvent EventOfLevel(std::string name, GameMode mode, int level)
{
    AnalyticsEvent event(std::move(name));
    event.With("content_name", ChapterPlayed()).With("content_type", LowerNameOf(mode)).With("level", level);
    return event;
}

// The source of the events that tell only some screens apart, in this order.
std::string FirstOpen(std::initializer_list<std::pair<GameScreen, const char*>> screens, std::string otherwise)
{
    // The order of the list decides when several screens are open at once: with Level ahead of
    // GameOver in GetSource, both open give "ingame".
    for (const auto& [screen, source] : screens)
        if (OpenScreens::Has(screen)) return source;
    return otherwise;
}
}

AnalyticsEvent LevelEvent(std::string name)
{
    // Takes previousGameMode, not gameMode; InterstitialEvents is the one that passes the current
    // gameMode to EventOfLevel.
    return EventOfLevel(std::move(name), previousGameMode(), LastPlayedLevelNo);
}

void TapScreenButton(std::string button_name, std::string source)
{
    AnalyticsEvent("tap_screen_button")
        .With("content_name", ChapterPlayed())
        .With("level", LastPlayedLevelNo.Get())
        .With("button_name", std::move(button_name))
        .With("source", std::move(source))
        .Send();
}

AnalyticsEvent NoticeEvent()
{
    // Returned unsent: the caller adds its own parameters and has to send it.
    AnalyticsEvent event("display_ingame_notification_popup");
    event.With("content_name", ChapterPlayed())
        .With("content_type", LowerNameOf(previousGameMode()))
        .With("action", "shown")
        .With("level", LastPlayedLevelNo.Get());
    return event;
}

AnalyticsEvent RideEvent(std::string name, const Mission& ride)
{
    // Returned unsent, like LevelEvent, so that the caller can add to it. The chapter goes under
    // both content_name and content_mode, and the type and both points are told in small letters.
    AnalyticsEvent event(std::move(name));
    event.With("content_name", ChapterPlayed())
        .With("content_mode", ChapterPlayed())
        .With("passenger", ride.passenger)
        .With("type_mission", text::ToLower(ride.type))
        .With("start_target_point", text::ToLower(ride.start))
        .With("end_target_point", text::ToLower(ride.end));
    return event;
}

std::string GetSource()
{
    // When none of these screens is open, a level replayed from the interim screen still counts as
    // "interim"; otherwise the source is empty. InterstitialEvents and GetAdsStatusFirebaseEvent
    // tell this value.
    return FirstOpen({{GameScreen::MainMenu, "home"},
                      {GameScreen::Level, "ingame"},
                      {GameScreen::GameOver, "levelend"},
                      {GameScreen::Garage, "catalog"},
                      {GameScreen::Interim, "interim"},
                      {GameScreen::RaceResult, "interim"}},
                     levelFromSource == "replay_interim" ? "interim" : "");
}

std::string GetSceneNameForAnalytics()
{
    // Goes by loaded scenes, while GetSource goes by open screens, and the words differ too:
    // "catalogue" and "level_end" here, "catalog" and "levelend" there. The two are not
    // interchangeable in an event. The first loaded scene in this order wins, so the shop is told
    // even while the scene beneath it stays loaded.
    for (const auto& [scene, name] : {std::pair{SceneName::SHOP_MENU, "store"},
                                      {SceneName::MAIN_MENU_DAY, "home_screen"},
                                      {SceneName::MAIN_MENU_NIGHT, "home_screen"},
                                      {SceneName::HUD, "ingame"},
                                      {SceneName::INTERIMSCREEN, "interim"},
                                      {SceneName::GAMEOVER, "level_end"},
                                      {SceneName::GARAGE, "catalogue"}})
        if (scenes::IsLoaded(scene)) return name;
    return "home_screen";
}

// ---- Items

namespace
{
// The part that the unlock events and the attempts have in common. Type and name go in with With,
// the rest with WithAny because callers may leave them empty.
void TellItem(AnalyticsEvent& event, const Item& item)
{
    event.With("item_type", item.itemType)
        .With("item_name", item.itemName)
        .WithAny("popup", item.popupType)
        .WithAny("item_no", item.itemNo)
        .WithAny("item_category", item.itemCategory);
}

void TellSpending(AnalyticsEvent& event, const Item& item)
{
    event.WithAny("count", item.count);
    // The currency becomes part of the parameter's name: "coins" gives coins_spent with the text
    // of currencySpent. Without a currency there would be no name to build, so the parameter is
    // left out.
    if (!item.currency.empty()) event.WithAny(item.currency + "_spent", item.currencySpent);
}

void TellCustomisation(AnalyticsEvent& event, const Item& item)
{
    // The label is itself the parameter's name: with custItemLabel "color_no" and custItemNo 3 the
    // event tells color_no as 3.
    if (!item.custItemLabel.empty()) event.With(item.custItemLabel, item.custItemNo);
}

// Takes the event by value, so that each caller can hand over one with its own beginning, and
// sends it. An attempt tells its tag before the action, unlike UnlockItemEvent, which tells the
// tag near its end.
void SendAttempt(AnalyticsEvent event, const Item& item, const std::string& tag)
{
    event.With("type", item.unlockType);
    TellItem(event, item);
    TellSpending(event, item);
    TellCustomisation(event, item);
    event.WithAny("item_tag", tag).WithAny("action", item.action).With("source", item.source).Send();
}
}

void UnlockItemEvent(const Item& item)
{
    AnalyticsEvent event = LevelEvent("unlock_item");
    event.WithAny("type", item.unlockType);
    TellItem(event, item);
    TellSpending(event, item);
    // Only when nothing is given as spent: TellSpending names the currency in its own parameter,
    // but that has no value to show if currencySpent is empty.
    if (item.currencySpent.empty()) event.WithAny("currency_type", item.currency);
    event.WithAny("action", item.action);
    TellCustomisation(event, item);
    event.WithAny("item_tag", item.label).With("source", item.source).Send();

    // Each match adds a further name to the queue. A car unlocked by video gives unlock_item,
    // car_unlock and car_unlocked_by_video, in that order. The comparisons are exact, so itemType
    // and action must be written in small letters, and these names need tokens in the settings or
    // they are logged and dropped.
    AdjustEventHandler::TrackEvent("unlock_item");
    const bool byVideo = item.action == "video";
    if (item.itemType == "chapter") AdjustEventHandler::TrackEvent("chapter_unlock");
    if (item.itemType == "car") AdjustEventHandler::TrackEvent("car_unlock");
    if (item.itemType == "car" && byVideo) AdjustEventHandler::TrackEvent("car_unlocked_by_video");
    if (item.itemType == "color" && byVideo) AdjustEventHandler::TrackEvent("color_unlock_by_video");
}

// Tells the count under a name of the caller's choice, or not at all when countName is empty. The
// currency goes in as currency_type without an amount spent, and nothing is passed to the
// advertising services.
void UnlockItemEvent_minigame(const Item& item, const std::string& countName)
{
    AnalyticsEvent event = LevelEvent("unlock_item");
    event.WithAny("type", item.unlockType);
    TellItem(event, item);
    event.WithAny("currency_type", item.currency);
    if (!countName.empty()) event.With(countName, item.count);
    event.WithAny("action", item.action);
    TellCustomisation(event, item);
    event.With("source", item.source).Send();
}

void UnlockItemEvent_challengeHome(const Item& item, int level)
{
    // Only the level number is the caller's; chapter and mode are still those of the play state,
    // as in LevelEvent.
    AnalyticsEvent event = EventOfLevel("unlock_item", previousGameMode(), level);
    event.WithAny("type", item.unlockType);
    TellItem(event, item);
    TellSpending(event, item);
    event.WithAny("action", item.action);
    TellCustomisation(event, item);
    event.With("source", item.source).Send();
}

void UnlockItemAttemptEvent(const Item& item) { SendAttempt(LevelEvent("unlock_item_attempt"), item, item.label); }
void UnlockItemAttemptEvent_challengeHome(const Item& item, int level)
{
    // An empty tag takes the place of the item's label, so a label set by the caller has no effect
    // on this event.
    SendAttempt(EventOfLevel("unlock_item_attempt", previousGameMode(), level), item, "");
}

void Congrats_events(std::string source, std::string itemType, std::string itemName, int itemNo,
                     std::string itemCategory, std::string action, std::string button_name)
{
    LevelEvent("display_congratulations_popup")
        .With("item_type", itemType)
        .With("item_name", itemName)
        .WithAny("item_no", itemNo)
        .WithAny("item_category", itemCategory)
        .WithAny("button_name", button_name)
        .WithAny("action", action)
        .With("source", source)
        .Send();
}

void SelectCustomisation(std::string item_name, std::string type, int type_no, bool isLocked)
{
    LevelEvent("select_customisation")
        .With("item_name", item_name)
        .With("type", type)
        .With("type_no", type_no)
        .With("state", isLocked ? "locked" : "unlocked")
        .With("source", FirstOpen({{GameScreen::Garage, "catalogue"}}, "levelend"))
        .Send();
}

// Tells the circumstances of a car's unlocking: days since the installation, sessions and games
// played. The currency names two parameters: "coins" with 500 gives coins as 500, and coins_used
// with the type that was passed.
void CarUnlockEvent(std::string carName, std::string source, std::string currency, int currencyValue,
                    std::string vehicleCategory, std::string currencyUsedType)
{
    // The date service may not exist yet; the event then tells day 1.
    const auto installed = DateMaster::Instance();
    AnalyticsEvent("car_unlock")
        .With("car_name", carName)
        .With("content_name", ChapterPlayed())
        .With("content_type", LowerNameOf(previousGameMode()))
        .With("level", LastPlayedLevelNo.Get())
        .With("source", source)
        .With("session", SessionCounter.Get())
        .With("days_since_install", installed ? installed->returnDays() : 1)
        .With("gameplays", GamePlayCounter.Get())
        .With(currency, currencyValue)
        .WithAny(currency + "_used", currencyUsedType)
        .With("vehicle_category", vehicleCategory)
        .Send();
}

void GetCarItemEvent(const BoughtItem& item)
{
    // The price type in small letters serves as a value, as a parameter's name and as the start of
    // another: "Coins" with 500 gives type "coins", coins as 500, and coins_spent with spendType.
    // The item's name is a parameter's name in the same way and carries itemNo.
    const std::string price = text::ToLower(item.priceType);
    AnalyticsEvent("get_item")
        .With("car_name", item.carName)
        .With("car_no", item.carNo)
        .With("car_category", item.carCategory)
        .With("item_name", item.itemName)
        .With(item.itemName, item.itemNo)
        .With("type", price)
        .With(price, item.priceVal)
        .WithAny(price + "_spent", item.spendType)
        .With("state", item.state)
        .SendWithNext();
}

// The currency's name is both a value and the start of a parameter's name: "keys" gives
// keys_source with the source type. The amount is always under coins, so virtual_currency_name is
// needed to read it.
void SpendVirtualCurrency(const Spending& spending)
{
    AnalyticsEvent event("spend_virtual_currency");
    if (spending.contentName) event.With("content_name", ChapterPlayed());
    event.With("content_type", LowerNameOf(previousGameMode()))
        .WithAny("content_no", spending.contentNo)
        .With("item_name", spending.itemName)
        .WithAny("item_no", spending.itemNo)
        .WithAny(spending.currencyName + "_source", spending.currencySourceType)
        .With("virtual_currency_name", spending.currencyName)
        .With("coins", spending.currencyValue) // whatever the currency
        .With("content_name", ChapterPlayed())
        .With("level", LastPlayedLevelNo.Get())
        .Send();
}

void DisplayNotEnoughPopupEvent(const NotEnough& popup)
{
    // Gives the currency's short word for the type below: coins with type "store" become
    // "not_enough_coins_popup_store".
    const char* currency = popup.currency == StorePreference::COINS        ? "coins"
                           : popup.currency == StorePreference::KEYS       ? "keys"
                           : popup.currency == StorePreference::BLUEPRINTS ? "bp"
                                                                           : "";
    AnalyticsEvent event("display_not_enough_popup");
    event.WithAny("item_category", popup.itemCategory).WithAny("item_no", popup.itemNo);
    if (!popup.custItemLabel.empty()) event.With(popup.custItemLabel, popup.custItemNo);
    event.With("item_name", popup.itemName)
        .With("type", fmt::format("not_enough_{}_popup_{}", currency, popup.type))
        .With("content_name", ChapterPlayed())
        .With("content_type", LowerNameOf(previousGameMode()))
        .With("level", LastPlayedLevelNo.Get())
        .With("source", FirstOpen({{GameScreen::Garage, "catalogue"},
                                   {GameScreen::FreeDriveInterval, "home"},
                                   {GameScreen::Interim, "interim"},
                                   {GameScreen::ScratchCard, "rewards"}},
                                  "level_end"))
        .With("action", popup.action)
        .Send();
}

// ---- Levels

void DisplayLevelEnd(std::string action) { LevelEvent("display_upsell_levelend").With("action", action).Send(); }

void RevivePopupShown(std::string action, std::string end_reason, std::string car_name)
{
    // Asked once and kept as a copy, so the event's name and its parameters below speak of the
    // same mission. Until CurrentMission is replaced, it answers with none and the event is
    // revive_popup_shown.
    const auto mission = CurrentMission();
    AnalyticsEvent event = LevelEvent(mission ? "display_revive_popup_missions" : "revive_popup_shown");
    event.With("action", action).WithAny("car_name", car_name);
    if (mission)
        event.With("passenger", mission->passenger)
            .With("type_mission", text::ToLower(mission->type))
            .With("start_target_point", mission->start)
            .With("end_target_point", mission->end);
    event.With("end_reason", end_reason).Send();
}

void PopupShown_timerPopup(std::string action, std::string end_reason, std::string car_name)
{
    LevelEvent("display_time_up_left_panel")
        .With("action", action)
        .WithAny("car_name", car_name)
        .With("end_reason", end_reason)
        .Send();
}

void GetEndLevelControls(std::string end_reason, std::string eventLabel)
{
    // Without a game manager the effects' volume cannot be read, and sfx is told as "off". Music
    // is different: its volume comes from the settings, and above 0 means "on".
    const auto game = GameManager::Instance();
    LevelEvent(eventLabel)
        .With("controls", LowerNameOf(CurrentControlType.Get()))
        .With("manual", OnOff(IsManualTransmission))
        .With("abs", OnOff(ABSOn))
        .With("music", OnOff(MusicVolume > 0))
        .With("flip", OnOff(CurrentDrivingType == DrivingType::LEFTHAND))
        .With("auto_parking", OnOff(AutoParkingOn))
        .With("sfx", OnOff(game && game->EffectAudioVolume() > 0))
        .With("end_reason", end_reason)
        .Send();
    // The same name whatever eventLabel is, so each call counts as one finished level for the
    // advertising services.
    AdjustEventHandler::TrackEvent("end_level");
}

namespace
{
// One name serves both receivers. The analytics event is left to go with the next one, while the
// other is queued at once; the settings need a token under the same name.
void TellFirstStep(const std::string& name, std::string chapter)
{
    AnalyticsEvent(name).With("content_name", std::move(chapter)).SendWithNext();
    AdjustEventHandler::TrackEvent(name);
}
}
void FTUEChapterName(std::string chapter_name) { TellFirstStep("ftue_chapter_name", chapter_name); }
void FTUETapLevel1(std::string chapter_name) { TellFirstStep("ftue_tap_level_1", chapter_name); }
void FTUEStartLevel1(std::string chapter_name) { TellFirstStep("ftue_start_level_1", chapter_name); }
void FTUEEndLevel1(std::string chapter_name) { TellFirstStep("ftue_end_level_1", chapter_name); }

// The type also names a parameter: "car" gives car_no, always with the value 1. The item itself is
// the current car, with its number in the garage.
void FTUEEndScreen(std::string eventname, std::string type, std::string action)
{
    AnalyticsEvent event = LevelEvent(eventname);
    event.With("item_name", CurrentCar.Get())
        .With("item_no", car.CarNumbInGarage)
        .With("item_type", type)
        .With(type + "_no", 1)
        .WithAny("action", action);
    // An event without an action can wait and goes along with the next; one with an action is sent
    // immediately.
    action.empty() ? event.SendWithNext() : event.Send();
}

// Expects the number of different days with a start, as DayTrackEventHandler counts them, not the
// days that have passed. Starts on the 1st, 5th and 9th of a month give 3 and are told as day 2.
void DaysRetention(int days)
{
    static constexpr std::array Told{1, 2, 3, 7, 14, 21, 28, 45, 90};
    const int since = days - 1; // the first day is that of the installation
    // The first day gives 0, which is not in the list, so nothing is sent. A count of 8 gives 7
    // and sends get_user_day_7 and Day_7; a count of 9 gives 8 and is skipped.
    if (std::ranges::find(Told, since) == Told.end()) return;
    AnalyticsEvent(fmt::format("get_user_day_{}", since)).With("action", fmt::format("day_{}", since)).Send();
    AdjustEventHandler::TrackEvent(fmt::format("Day_{}", since));
}

// ---- Adverts

void WatchRewardedVideoEvent(const WatchedVideo& video)
{
    LevelEvent("watch_rewarded_video")
        .WithAny("popup", video.popupType)
        .WithAny("currency", video.currencyType)
        .WithAny("multiplier", video.multiplierCoins)
        .WithAny("count", video.rewardCount)
        .WithAny("video_count", video.video_count)
        .With("action", "video")
        .With("type", video.videoType)
        .With("source", video.source)
        .Send();
}

void GetVideoWatchedEvent()
{
    // Raised first, so the count below includes the video just watched. The plain name goes out
    // for each video, the numbered one only at milestones.
    VideoWatchedCount = VideoWatchedCount + 1;
    AdjustEventHandler::TrackEvent("watch_rewarded_video");
    const int count = VideoWatchedCount;
    // Lets through 5 and the tens from 10 to 100. 15 stops because it leaves 5 when divided by
    // ten, and 110 because it is over 100.
    if (count != 5 && (count % 10 != 0 || count > 100)) return;
    const std::string name = fmt::format("watch_rewarded_video_{}", count);
    AnalyticsEvent(name).With("action", "video").Send();
    AdjustEventHandler::TrackEvent(name);
}

void GetVideoLevelWiseFirebaseEvent()
{
    // The count belongs to one chapter and level, so another level has its own. It is raised
    // before the event is built: the first video there tells 1.
    auto watched = VideoLevelWiseAdCount(ChapterPlayed(), LastPlayedLevelNo);
    watched = watched + 1;
    AnalyticsEvent("get_video_levelwise")
        .With("video_count", watched.Get())
        .With("level", LastPlayedLevelNo.Get())
        .With("content_type", LowerNameOf(previousGameMode()))
        .With("content_name", ChapterPlayed())
        .Send();
}

void FirebaseEventAdsWatched(std::string action)
{
    // Counts an advert of either kind. TotalRewardedAdsWatched is only read here, so a rewarded
    // one must be in that total before this call, or it would be told among the interstitials.
    TotalVideoAdsWatched = TotalVideoAdsWatched + 1;
    AnalyticsEvent("ads_watched").With("action", action).Send();
    const int total = TotalVideoAdsWatched, rewarded = TotalRewardedAdsWatched;
    // Each multiple of five up to 50 has an event. At 25 in all with 10 rewarded, ads_watched_25
    // tells 10 and 15; 27 and 55 send nothing more than ads_watched.
    if (total > 50 || total % 5 != 0) return;
    AnalyticsEvent(fmt::format("ads_watched_{}", total))
        .With("rewarded_video", rewarded)
        .With("interstitials_ads", total - rewarded)
        .Send();
}

void InterstitialEvents(std::string status, std::string type)
{
    // Shares its name with the event of GetAdsStatusFirebaseEvent, but tells the mode as well and
    // takes type and status as the caller's own text.
    EventOfLevel("get_ads_status", gameMode, LastPlayedLevelNo)
        .With("ads_type", type)
        .With("source", GetSource())
        .With("status", status)
        .Send();
}

void GetAdsStatusFirebaseEvent(AdType adsType, AdStatus status)
{
    AnalyticsEvent event("get_ads_status");
    // NONE means that the caller has nothing to tell, so the parameter is left out instead of
    // being sent as "NONE".
    if (adsType != AdType::NONE) event.With("ads_type", NameOf(adsType));
    if (status != AdStatus::NONE) event.With("status", NameOf(status));
    event.WithAny("source", GetSource())
        .With("level", LastPlayedLevelNo.Get())
        .With("content_name", ChapterPlayed())
        .Send();
}

void DisplayNoAdsEvent(std::string type)
{
    AnalyticsEvent("display_no_ads_available").With("popup", "no_ads").With("type", type).Send();
}

void DisplayNoInternetPopupEvent() { LevelEvent("display_no_internet_popup").With("action", "shown").Send(); }

// The revenue goes under both revenue and value, and the currency is fixed, so callers must pass
// an amount in US dollars. The type is the advert's placement.
void AdValueEvent(std::string ad_unit, float revenue, std::string precision, float lifetime_revenue,
                  std::string placement_id)
{
    AnalyticsEvent("ad_value")
        .With("content_name", ChapterPlayed())
        .With("level", LastPlayedLevelNo.Get())
        .With("ad_unit", ad_unit)
        .With("revenue", revenue)
        .With("value", revenue)
        .With("currency", "USD")
        .With("precision", precision)
        .With("lifetime_revenue", lifetime_revenue)
        .With("game_screen", GetSceneNameForAnalytics())
        .With("type", placement_id)
        .Send();
}

void LTVCohortEvents(int count, float lifetime_revenue, std::string placement_id)
{
    // The count is part of the event's name: 3 gives ad_ltv_3. Each different count is therefore
    // an event of its own, and the caller decides which counts are worth one.
    AnalyticsEvent(fmt::format("ad_ltv_{}", count))
        .With("content_name", ChapterPlayed())
        .With("level", LastPlayedLevelNo.Get())
        .With("lifetime_revenue", lifetime_revenue)
        .With("game_screen", GetSceneNameForAnalytics())
        .With("type", placement_id)
        .Send();
}

}
