// Starts levels, knows how far the player has come in each chapter, and opens new chapters.
//
//     LevelDataManager::Instance()->LoadNextLevel();
//
// Levels are numbered through the whole game; within its chapter each has a number from 1 as well, the relative one.
#pragma once

#include "core/state/neighbours.h"
#include "engine/core/event.h"
#include "framework/game/singleton.h"
#include "levels/chapters.h"

class LevelDataManager : public SingletonPersistant<LevelDataManager>
{
    COMPONENT(LevelDataManager)

public:
    std::string LevelScene = "Level_{0}"; // the scene of a level, with its number

    // ---- Starting levels. Without a connection only the first of a chapter can be played; the player is told.

    void LoadLevel(int levelNoRelative, ChapterMode chapter);
    // These two: false where the network is missing that it needs; the player is told.
    bool LoadCurrentSelectedLevel(); // a race: its opponent has been found
    bool RestartLevel();
    void LoadNextLevel();        // levels::Next; nothing where that is none
    void LoadNextLogicalLevel(); // what the career offers, or the newest race
    void ReadAhead() const;      // a result shows: the next drive shall begin at once
    // Levels 1 to Grace_plays can always be played.
    static bool MayPlay(int levelNoRelative, ChapterMode chapter);

    // ---- How far the player is

    int GetLastUnlockedLevel(ChapterMode mode) const; // 0: none
    int GetLastUnlockedLevelRelative(ChapterMode mode) const;
    int GetTotalLevelsForDifficulty(CAMPUSDIFFICULTY difficulty) const; // without races, here and below
    KRVGameConstants::LevelTally GetLevelsOfDifficulty(CAMPUSDIFFICULTY difficulty) const
    {
        return {GetTotalLevelsWonForDifficulty(difficulty), GetTotalLevelsForDifficulty(difficulty)};
    }
    int GetTotalStarsWonForDifficulty(CAMPUSDIFFICULTY difficulty) const;
    int GetTotalLevelsWonForDifficulty(CAMPUSDIFFICULTY difficulty) const;
    int GetFirstLevelNumberForDifficulty(CAMPUSDIFFICULTY difficulty) const; // 0: it has no levels
    int GetLastLevelNumberForDifficulty(CAMPUSDIFFICULTY difficulty) const;
    bool IsNextLevelUnlocked() const;

    void CheckForChapterUnlockByLevel();                      // after each won level
    static inline Event<ChapterMode, int> openedByExperience; // at that level of it

    // ---- For saves of older versions

    void LockAllLevels();
    // Races left the career: the player goes back by as many levels as were races, and the ladder of races opens.
    void CalculateLevelProgress();
    static inline Event<int> racesLeftCareer; // with the newest level that is left to the player

private:
    void GameSetup() override;
    bool Play(const Level& level, bool hasOpponent = false); // races look for one first
    std::string SceneOf(const Level& level) const;
    static void ShowDifficultyOf(const Level& level);
};

World* WorldOf(ChapterMode chapter); // none before the game has begun
// The number of a chapter's first level.
int FirstLevelOf(ChapterMode chapter);
void CountPlay(const std::string& what); // of a chapter, a difficulty or a mode: for statistics
ChapterMode ChapterOf(const Level& level);
Level* LevelOf(ChapterMode chapter, int levelNoRelative); // none where there is no such level
// Makes a level the one to play, with its world, and keeps that.
Level* SelectLevel(ChapterMode chapter, int levelNoRelative);

// The same, also where there is no such manager: a road may be opened by itself.
namespace levels
{
bool Restart(); // false: the one under way goes on
// To which a result leads: the following one, or a lesson that the player was led past after losses, once its difficulty lacks nothing
// else. From there he goes on with the newest. None after the last. Whoever has passed all of them is led to those that lack stars.
Level* Next();
Level* Offered();   // by the menu: the newest lesson, one that was left out, one that lacks stars, else any
bool HasAllStars(); // no lesson can be driven better
void LoadNext();
void ReadAhead();
int LessonsBefore(CAMPUSDIFFICULTY difficulty); // that the career has to get past first; endless where it has none
const Level* LastOf(GameMode mode);             // of the career; none where it has no such lesson
bool IsNextUnlocked();
bool IsExam(); // the one that is driven, or was driven last
void Load(int levelNoRelative, ChapterMode chapter);
int LastUnlocked(ChapterMode chapter);
void CheckForChapterUnlock();

// The screen that the drive ends in. An older one that starts a lesson names its own afterwards. Every start clears that, but for the
// restart of a drive that is under way.
inline std::string ownEnd;
inline std::string EndOr(const char* todays) { return ownEnd.empty() ? todays : ownEnd; }
}
