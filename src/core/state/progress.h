// What is being played, and how far the player has come.
#pragma once

#include "core/state/modes.h"
#include "engine/storage/stored.h"
#include "framework/utilities/min_max.h"

namespace KRVGameConstants
{

// ---- What is being played

inline Stored<GameMode> gameMode{"CurrentGameMode", GameMode::Campus, Saves::Later};
inline Stored<ChapterMode> chapterMode{"chapterState", ChapterMode::Career};
inline Stored<CAMPUSDIFFICULTY> difficultyPlayed{"difficultyPlayed", CAMPUSDIFFICULTY::NOVICE};
inline Stored<ChapterMode> gameModePlayed{"gameModePlayed", ChapterMode::Career}; // the chapter of the last drive
inline Stored<MENUSTATE> MainMenuState{"MainMenuState", MENUSTATE::Campus_Menu};  // the tab to open

GameMode previousGameMode(); // today's, in spite of its name: Bonus for a bonus level, else gameMode
bool isNightScene();
std::string Main_Menu();                    // the scene to go back to
std::string ChapterPlayed();                // for statistics
std::vector<std::string> CityPartsToLoad(); // the scenes of the level; the first comes alone
std::string CommonCitySceneToLoad();
framework::MinMax LevelNumbers(ChapterMode chapter); // its first and last level, counted through the whole game
int CurrentLevelNumber();                            // within its chapter, from 1; 0: no level is selected
inline constexpr int FirstLessons = 3;               // have weak pedals, cost no health, and sell nothing after a loss
bool IsInFirstLessons(int count = FirstLessons);
std::string GetCurrentChapterName();

// ---- Unlocked chapters and difficulties

inline constexpr const char* KEY_ISCHAPTERUNLOCKED = "isChapterUnlocked_";
inline constexpr const char* KEY_CHAPTERUNLOCKCOINS = "unlock_chapter_coins_";
inline constexpr const char* KEY_CHAPTERUNLOCKXP = "unlock_chapter_XP_";
inline constexpr const char* KEY_ISDIFFICULTYUNLOCKED = "isdifficultyunlocked_";

template <class E>
std::string KeyOf(const char* prefix, E member)
{
    return prefix + std::string(EnumName(member));
}
Stored<bool> IsChapterUnlocked(ChapterMode chapter); // until that is decided, as its world begins
inline Stored<int> ChapterUnlockCoins(ChapterMode chapter) { return {KeyOf(KEY_CHAPTERUNLOCKCOINS, chapter), 0}; }
inline Stored<int> ChapterUnlockXP(ChapterMode chapter) { return {KeyOf(KEY_CHAPTERUNLOCKXP, chapter), 0}; }
inline Stored<bool> IsDifficultyUnlocked(CAMPUSDIFFICULTY difficulty)
{
    return {KeyOf(KEY_ISDIFFICULTYUNLOCKED, difficulty), false};
}

// Videos that open the free drive, and how many are still owed.
inline const ReadOnlyStored<int> CurrentChapterUnlockVideoCount{"FreeDriveUnlockVideoCount", 3};
inline Stored<int> CurrentChapterUnlockVideoCounter{"FreeDriveUnlockVideoCounter",
                                                    [] { return CurrentChapterUnlockVideoCount.Get(); }};

// ---- Levels, stars, experience

inline Stored<int> LastPlayedLevelNo{"LastPlayedLevelNo", 0};
inline Stored<int> GamePlayCounter{"GamePlayCounter", 0};
inline Stored<int> SessionCounter{"SessionCounter", 0};
inline Stored<int> ConsecutiveDay{"ConsecutiveDay", 0};
inline Stored<int> LevelsWon{"LevelsWon", 0, AtMost(10)};              // since the last VIP crate
inline Stored<int> LostLevelCount{"LostLevelCount", -1, Saves::Later}; // since one has opened a level
inline Stored<int> ChallengeLevelNextCounter{"Challende_Next_counter", 0};
inline const ReadOnlyStored<int> RemainingLevelsToShow{"RemainingLevelsToShow", 3};
inline Stored<int> OpenworldGamePlayCount{"OpenworldGamePlayCount", 0}; // free drives of the current interval

inline Stored<int> totalStarCount{"totalStarCount", 0}; // of all results
inline Stored<int> HasDriven{"First Time", 0};          // 1 once a level has begun
inline Stored<int> KnowsControls{"intTutorial", 0};     // 1 once the player has chosen them, or had the game before
bool IsNewcomer(); // the first day, or nothing won yet: then the game teaches how to drive
inline Stored<int> CollectedStars{"CollectedStars", 0, Saves::Later};               // of all levels
inline Stored<int> PreviousStarCount{"PreviousStarCount", 0, Saves::Later};         // shown on the VIP crate's bar
inline Stored<int> PreviousStarCount_old{"PreviousStarCount_old", 0, Saves::Later}; // from older versions

inline const ReadOnlyStored<int> totalXPCount{"totalXPCount", 0}; // the experience level
void SetTotalXPCount(int level);                                  // the player's counter "XPLevel" and title follow
std::string skillLevel();                                         // the player's title, translated
std::string NextSkillLevel();                                     // which title follows, and when; none after the last
inline Stored<float> previousXP{"previousXP", 0.0f};              // before the last gain
inline Stored<float> previousXPFloat{"previousXPFloat", 0.0f};    // 0..1 of the way to the next level
inline Stored<int> previousXPInterimInt{"previousXPInterimInt", 0};
inline const ReadOnlyStored<float> XPBonusMultiplier{"XPBonusMultiplier", 1.25f};

// ---- Achievements, by their ids in assets/settings/services.json

inline constexpr const char* ACH_Novice = "drivingschoolach01";
inline constexpr const char* ACH_Skilled = "drivingschoolach02";
inline constexpr const char* ACH_Seasoned = "drivingschoolach03";
inline constexpr const char* ACH_Proficient = "drivingschoolach04";
inline constexpr const char* ACH_Advanced = "drivingschoolach05";
inline constexpr const char* ACH_Expert = "drivingschoolach06";
inline constexpr const char* ACH_Extreme = "drivingschoolach07";
inline constexpr const char* ACH_Experience_gained = "drivingschoolach08";
inline constexpr const char* ACH_Blueprint_collector = "drivingschoolach09";
void HandleAchievementUnlockingForDifficulty(); // those of difficulties whose levels are all won

}

// Which kind of drive this is, or was last; else it is a lesson. Menus set what is chosen there as soon as they open. What else is
// special about each kind stands in play/kinds.
namespace drive
{
inline bool IsRace() { return KRVGameConstants::chapterMode == ChapterMode::Challenge; }
inline bool IsFree() { return KRVGameConstants::chapterMode == ChapterMode::FreeDrive; } // where most rules only warn
}
