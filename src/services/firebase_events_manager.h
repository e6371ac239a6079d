// The game's statistics by name: what each event tells, and in which order.
//
//     KRVFirebaseEventsManager::UnlockItemEvent({.source = "home", .itemType = "car", .itemName = car, .action = "video"});
//
// Events that only one screen sends are put together there, from LevelEvent where they tell of a level.
#pragma once

#include "core/state/modes.h"
#include "services/firebase_helper.h"

#include <optional>
#include <string>

namespace KRVFirebaseEventsManager
{

// Begins with the chapter, the kind and the number of the level that is played or was last.
AnalyticsEvent LevelEvent(std::string name);

// The player presses a button of a gift, a crate or the store.
void TapScreenButton(std::string button_name, std::string source);

// The instructor says something. The caller adds what it is.
AnalyticsEvent NoticeEvent();

// Where the player is: "home", "ingame", "levelend", "catalog", "interim" or nothing of these.
std::string GetSource();
std::string GetSceneNameForAnalytics();

// A passenger's trip in the free drive. freedrive/ answers while one is under way.
struct Mission
{
    std::string passenger, type; // "TimeTrial"
    std::string start, end;      // their names in the player's language
};
inline std::optional<Mission> (*CurrentMission)() = [] { return std::optional<Mission>(); };
AnalyticsEvent RideEvent(std::string name, const Mission& ride); // begins with all of that

// ---- Items: cars, colours, chapters, rewards. What is left empty is not told.

struct Item
{
    std::string source, itemType, itemName, unlockType;
    std::string custItemLabel; // the name under which custItemNo is told
    int custItemNo = 0, itemNo = 0;
    std::string itemCategory, popupType;
    int count = 0;
    std::string currency, currencySpent;
    std::string label, action;
};

void UnlockItemEvent(const Item& item); // the services that advertise the game hear of it too
void UnlockItemAttemptEvent(const Item& item);
// `countName` is the name under which the count is told.
void UnlockItemEvent_minigame(const Item& item, const std::string& countName);
// Of a level that is offered in the menu, not of the one played last.
void UnlockItemEvent_challengeHome(const Item& item, int level);
void UnlockItemAttemptEvent_challengeHome(const Item& item, int level);

void Congrats_events(std::string source, std::string itemType, std::string itemName, int itemNo = 0,
                     std::string itemCategory = "", std::string action = "", std::string button_name = "");
void SelectCustomisation(std::string item_name, std::string type, int type_no, bool isLocked);
void CarUnlockEvent(std::string carName, std::string source, std::string currency, int currencyValue,
                    std::string vehicleCategory, std::string currencyUsedType = "");

struct BoughtItem
{
    std::string carName;
    int carNo = 0;
    std::string carCategory, itemName;
    int itemNo = 0;
    std::string priceType;
    int priceVal = 0;
    std::string state, spendType;
};
void GetCarItemEvent(const BoughtItem& item); // goes with the next event

struct Spending
{
    std::string itemName, currencyName;
    int currencyValue = 0;
    std::string currencySourceType;
    bool contentName = false; // names the chapter first, too
    int contentNo = 0, itemNo = 0;
};
void SpendVirtualCurrency(const Spending& spending);

struct NotEnough
{
    StorePreference currency = StorePreference::COINS;
    std::string type, action, itemName, custItemLabel;
    int custItemNo = 0;
    std::string itemCategory;
    int itemNo = 0;
};
void DisplayNotEnoughPopupEvent(const NotEnough& popup);

// ---- Levels

void DisplayLevelEnd(std::string action);
void RevivePopupShown(std::string action, std::string end_reason, std::string car_name = "");
void PopupShown_timerPopup(std::string action, std::string end_reason, std::string car_name = "");
void GetEndLevelControls(std::string end_reason, std::string eventLabel = "get_end_level_controls");

// The player's first steps.
void FTUEChapterName(std::string chapter_name);
void FTUETapLevel1(std::string chapter_name);
void FTUEStartLevel1(std::string chapter_name);
void FTUEEndLevel1(std::string chapter_name);
void FTUEEndScreen(std::string eventname, std::string type, std::string action);

// The game was started on so many different days; some of these numbers have an event.
void DaysRetention(int days);

// ---- Adverts

enum class AdType { NONE, Interstitial, Rewarded_Video };
enum class AdStatus { NONE, AdOpened };

struct WatchedVideo
{
    std::string source, videoType, popupType, currencyType;
    int multiplierCoins = 0, rewardCount = 0, video_count = 0;
};
void WatchRewardedVideoEvent(const WatchedVideo& video);
// Counts the videos that were watched to their end; every fifth or tenth has an event of its own.
void GetVideoWatchedEvent();
void GetVideoLevelWiseFirebaseEvent();
void FirebaseEventAdsWatched(std::string action); // counts one more
void InterstitialEvents(std::string status, std::string type);
void GetAdsStatusFirebaseEvent(AdType adsType, AdStatus status);
void DisplayNoAdsEvent(std::string type);
void DisplayNoInternetPopupEvent();
void AdValueEvent(std::string ad_unit, float revenue, std::string precision, float lifetime_revenue,
                  std::string placement_id);
void LTVCohortEvents(int count, float lifetime_revenue, std::string placement_id);

}
