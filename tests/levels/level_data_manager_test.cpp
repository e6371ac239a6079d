// How far the player is, and which level comes next.

#include "levels/level_data_manager.h"

#include "core/state/economy.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "engine/net/http.h"
#include "races/challenge_data.h"
#include "races/race_mode.h"
#include "support/game_test.h"

using namespace KRVGameConstants;

namespace
{

// A career of six levels, of which the fifth is a race; two free drives; two races.
class LevelDataTest : public GameTest
{
protected:
    LevelDataTest()
    {
        net::SetOnline(true);
        Write("resources/World/World_1.asset.json", R"({"type": "YVBChapter", "StartUnlocked": true})");
        Write("resources/World/World_2.asset.json",
              R"({"type": "YVBChapter", "ChapterToPlay": "Career", "levelNumberToUnlock": 2})");
        Write("resources/World/World_3.asset.json",
              R"({"type": "YVBChapter", "ChapterToPlay": "Career", "levelNumberToUnlock": 6})");
        for (int level = 1; level <= 10; ++level)
            Write("resources/Level/Level_" + std::to_string(level) + ".asset.json",
                  fmt::format(R"({{"type": "CampusLevel", "mode": "{}", "Difficulty": "{}", "StartUnlocked": {}}})",
                              level == 5 || level > 8 ? "Challenge" : "Campus", level <= 3 ? "NOVICE" : "SKILLED",
                              level == 1));
        Start(R"("WorldSetupMode": "FromResources", "NumberOfAutoCreatedWorlds": 3, "LevelSetupMode": "FromResources",
                 "WorldLevelNumbers": [{"Min": 1, "Max": 6}, {"Min": 7, "Max": 8}, {"Min": 9, "Max": 10}],
                 "Variables": {"IntVariables": [{"Tag": "CampusDifficulty", "PersistChanges": true}]})");
        ladder = CreateObject("Ladder").Add<ChallengeData>();
        ladder->levels = {{1, 1}, {3, 2}};
        levels = CreateObject("Levels").Add<LevelDataManager>();
    }

    void Unlock(int count, int stars = 0)
    {
        for (int level = 1; level <= count; ++level)
        {
            Level* one = ManagerOf<World>()->GetItem(1)->Levels->GetItem(level);
            one->IsUnlocked = true;
            one->SetStarsWon(level < count ? stars : 0);
        }
    }

    Ref<LevelDataManager> levels;
    Ref<ChallengeData> ladder;
};

}

TEST_F(LevelDataTest, KnowsHowFarThePlayerIsInEachDifficulty)
{
    Unlock(5, 0b11);
    EXPECT_EQ(levels->GetLastUnlockedLevel(ChapterMode::Career), 5);
    EXPECT_EQ(levels->GetLastUnlockedLevel(ChapterMode::FreeDrive), 0);
    EXPECT_EQ(levels->GetTotalLevelsWonForDifficulty(CAMPUSDIFFICULTY::NOVICE), 3);
    EXPECT_EQ(levels->GetTotalStarsWonForDifficulty(CAMPUSDIFFICULTY::NOVICE), 6);
    EXPECT_EQ(levels->GetTotalLevelsForDifficulty(CAMPUSDIFFICULTY::SKILLED), 2) << "the race is no lesson";
    EXPECT_EQ(levels->GetLastLevelNumberForDifficulty(CAMPUSDIFFICULTY::SKILLED), 6);
    EXPECT_EQ(levels->GetLastLevelNumberForDifficulty(CAMPUSDIFFICULTY::EXPERT), 0);
}

TEST_F(LevelDataTest, AChapterOpensOnceItsLevelIsWon)
{
    Unlock(2);
    levels->CheckForChapterUnlockByLevel();
    EXPECT_FALSE(IsChapterUnlocked(ChapterMode::FreeDrive)) << "level 2 can be played, but is not won";
    Unlock(3);
    levels->CheckForChapterUnlockByLevel();
    EXPECT_TRUE(IsChapterUnlocked(ChapterMode::FreeDrive));
    EXPECT_TRUE(ManagerOf<World>()->GetItem(2)->IsUnlocked);
    EXPECT_FALSE(IsChapterUnlocked(ChapterMode::Challenge));
}

TEST_F(LevelDataTest, WithoutAConnectionOnlyTheFirstLevelsCanBePlayed)
{
    Unlock(6);
    net::SetOnline(false);
    LevelSceneToLoad = "none";
    levels->LoadLevel(4, ChapterMode::Career);
    EXPECT_EQ(LevelSceneToLoad, "none");
    EXPECT_TRUE(noInternetPopupShown);
    levels->LoadLevel(3, ChapterMode::Career);
    EXPECT_EQ(LevelSceneToLoad, "Level_3");
    net::SetOnline(true);
    levels->LoadNextLevel();
    EXPECT_EQ(LevelSceneToLoad, "Level_4");
    EXPECT_EQ(SelectedOf<Level>()->Number, 4);
    EXPECT_FALSE(noInternetPopupShown);
}

TEST_F(LevelDataTest, ThePlayerGoesOnWithTheNewestLevelAndARaceLooksForAnOpponent)
{
    Unlock(4);
    levels->LoadLevel(2, ChapterMode::Career);
    levels->LoadNextLogicalLevel();
    EXPECT_EQ(LevelSceneToLoad, "Level_4");
    EXPECT_EQ(gameMode, GameMode::Campus);
    EXPECT_EQ(GameManager::Instance()->Variables.GetInt("CampusDifficulty")->Value, 1) << "the menu is behind him";
    levels->LoadNextLevel();
    EXPECT_EQ(gameMode, GameMode::Challenge);
    EXPECT_EQ(SelectedOf<Level>()->Number, 5);

    Unlock(6, 0b111);
    LevelOf(ChapterMode::Career, 6)->SetStarsWon(0b111);
    LevelOf(ChapterMode::Career, 2)->SetStarsWon(0b001);
    levels->LoadNextLogicalLevel();
    EXPECT_EQ(LevelSceneToLoad, "Level_2") << "there is no newest one any more, but stars are missing";
}

TEST_F(LevelDataTest, ALessonComesAsItselfWhateverWasOpenBefore)
{
    Unlock(4);
    levels->LoadLevel(2, ChapterMode::Career);
    for (auto [drive, scene] : {std::pair(&LevelDataManager::LoadNextLevel, "Level_3"),
                                std::pair(&LevelDataManager::LoadNextLogicalLevel, "Level_4")})
    {
        SelectLevel(ChapterMode::Challenge, 1); // a look at the races, or an invitation to one
        gameMode = GameMode::Challenge;
        RaceMode cup; // that was lost
        currentRaceModeData = cup;
        (levels.Get()->*drive)();
        EXPECT_FALSE(currentRaceModeData) << "its way back asks nothing";
        EXPECT_EQ(LevelSceneToLoad, scene);
        EXPECT_EQ(gameMode, GameMode::Campus);
        EXPECT_EQ(SelectedOf<World>()->Number, 1);
    }
    chapterMode = ChapterMode::Challenge; // a test drive from the garage, which was opened over the races
    levels->LoadNextLogicalLevel();
    EXPECT_EQ(LevelSceneToLoad, "Level_4") << "no race is open yet";
}

TEST_F(LevelDataTest, AnOlderCareerGivesItsRacesToTheLadder)
{
    Unlock(6, 0b111);
    TotalMultiplayers_in_UnlockedLevels = 2;
    levels->CalculateLevelProgress();
    TotalMultiplayers_in_UnlockedLevels = 0;
    EXPECT_EQ(levels->GetLastUnlockedLevel(ChapterMode::Career), 4);
    EXPECT_EQ(ladder->challengeLevelsList, (std::vector{1, 2}));

    levels->LockAllLevels();
    EXPECT_EQ(levels->GetLastUnlockedLevel(ChapterMode::Career), 1);
    EXPECT_EQ(levels->GetLastUnlockedLevel(ChapterMode::FreeDrive), 8);
    EXPECT_EQ(ManagerOf<World>()->GetItem(1)->LevelStarCountTotal(), 0);
}

TEST_F(LevelDataTest, TheCareerOpensOneRaceAfterTheOther)
{
    Unlock(2);
    EXPECT_TRUE(ladder->IsChallengeAvailable());
    EXPECT_TRUE(ladder->IsChallengeAvailable());
    EXPECT_EQ(ladder->challengeLevelsList, std::vector{1}) << "once";
    Unlock(3);
    ladder->IsChallengeAvailable();
    EXPECT_EQ(ladder->challengeLevelsList, std::vector{1});
    Unlock(4);
    ladder->IsChallengeAvailable();
    EXPECT_EQ(ladder->challengeLevelsList, (std::vector{1, 2}));
    Unlock(5);
    EXPECT_TRUE(ladder->IsChallengeAvailable()) << "also once all are open";
}

TEST_F(LevelDataTest, ARaceOpensAlsoWhereItsMomentWasMissed)
{
    ladder->challengeLevelsList = {1}; // by videos, not yet won
    Unlock(5);                         // the last ones after losses, when nobody asks
    EXPECT_TRUE(ladder->IsChallengeAvailable());
    EXPECT_EQ(ladder->challengeLevelsList, (std::vector{1, 2}));
}
