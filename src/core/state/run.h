// What one screen hands to the next. Nothing of it is stored: every run of the game starts with these values.
// What a drive has brought stands in drive_result.h.
#pragma once

#include "core/state/modes.h"
#include "engine/core/assets.h"

#include <chrono>

class RaceMode;  // races/
struct AIPlayer; // the opponent's name and flag, from a data asset: races/

namespace KRVGameConstants
{

// ---- The level to load

inline std::string LevelSceneToLoad = "Level_1";
inline bool isCurrentLevelTypeBonus = false;
inline bool isCurrentLevelTypeControls = false; // the first one, which explains the controls
inline framework::Group group = framework::Group::Beginner;
using framework::groupLastLevel;
inline std::string levelFromSource = "level_select";
// "Restart" and "Try again": the driver still sits in the car, buckled up, and the engine runs.
inline bool BeginsAgain() { return levelFromSource.starts_with("replay"); }
inline bool noInternetPopupShown = false; // for this start of a level
inline bool isLevelDynamicDataLoaded = false;
inline std::string CampusLevelData, MultiplayerLevelData; // JSON
inline int TotalMultiplayers_in_UnlockedLevels = 0;       // races among the unlocked levels of an older save
inline std::string Career_old_data;                       // the levels of that save: JSON
inline constexpr float TrafficSignalActivateTime = 150;   // seconds

// ---- The level that is played

inline double levelStartTime = 0; // as the game counts its seconds, see engine/core/time.h

inline constexpr float XPMultiplier = 0.1f; // for each star

// ---- Free drive

inline FreeDriveModes freeDriveMode = FreeDriveModes::Day;
inline int rewardCoins = 0; // of the last passenger
inline int coinsEarned_OpenWorld = 0, bluePrintsEarned_Openworld = 0;
inline int earnedOnRoad = 0; // coins beside the fares, until a bill tells of them
inline int openWorldTimerOverPopupCounter = 0;

// ---- Races

inline AIPlayer* currentAIPlayer = nullptr;
inline RaceModes currentRaceMode = RaceModes::SKILLED;
inline Ref<RaceMode> currentRaceModeData;
inline constexpr int MinCoinMultiplier = 2, MaxCoinMultiplier = 4; // both included
inline int CurrentCoinMultipler = 2;

// ---- Garage

inline int AppliedColorNumber = 0, AppliedDecalNumber = 0, AppliedNeonNumber = 0, AppliedRimNumber = 0,
           AppliedSpoilerNumber = 0; // from 1; 0: none
inline std::string testDriveSource = "level_end", garageSource = "garage";
inline bool isCarsDynamicDataLoaded = false;
inline std::string CarsDynamicData; // JSON

// ---- Coins, store, rewards

inline constexpr int DefaultCoinBalance = 300;
inline int DefaultBPBalance = 6, DefaultKeyBalance = 6;
inline std::array<int, 5> Rewards{100, 125, 150, 175, 200};
inline std::string rewardsystemClickedFrom = "home_screen";
inline StorePreference storepreference = StorePreference::CARPACKS;
inline bool isFreeRewardPressedinStore = false;

// ---- Adverts and promotion

inline bool isInterstitialLoaded = false, isInterstitialRequested = false;
inline std::string advertising_ID;
inline std::vector<std::string> InterimScreenAnalyticsUpsellOrder;

// The packaged text until another one has been fetched.
struct PackagedText
{
    const char* resource;
    std::string fetched;

    std::string Get() const
    {
        const auto* packaged = fetched.empty() ? resources::Load<TextAsset>(resource) : nullptr;
        return packaged ? packaged->text : fetched;
    }
    PackagedText& operator=(std::string text) { return fetched = std::move(text), *this; }
};
inline PackagedText Ingame_multi_promo{"Promotion/InGame", ""}, More_games{"Promotion/MoreGames", ""};

// ---- Scenes and device

namespace SceneName
{
inline constexpr const char *MAIN_SCENE = "MainScene", *MAIN_MENU_NIGHT = "Main_Menu_Night",
                            *MAIN_MENU_DAY = "Main_Menu_Day", *GAMEOVER = "GameOver", *GARAGE = "Garage",
                            *SHOP_MENU = "Shop_Menu", *HUD = "HUD", *INTERIMSCREEN = "InterimScreen";
}
inline constexpr const char* PartsOfEveryLevel[] = {"Peds", SceneName::HUD}; // which come after its own
inline std::string PreviousScene, CurrentScene;                              // as the back button sees them
inline std::string OlderHub;     // the way home while the player is in the older screens; empty: today's menu
inline std::string currentScene; // below all that lies over it: gifts ask whether they cover a result
inline bool isPhoneX = false;    // a long screen
inline int QLevel = 0;           // what the device can show: 0, 1 or 2

}
