// All races, driven to their end against their opponents: who keeps every rule and is fast wins, who makes more mistakes than the
// other loses, however fast.

#include "core/state/cars.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "economy/score_manager.h"
#include "races/challenge_data.h"
#include "support/race_driver.h"
#include "support/sample.h"

using namespace KRVGameConstants;

namespace
{

class Races : public RaceTest, public testing::WithParamInterface<int>
{
protected:
    void Load()
    {
        chapterMode = ChapterMode::Challenge;
        OpponentCarPrefab = nullptr;
        driveResult = {};
        scenes::Load(fmt::format("Level_{}", GetParam()));
        Seconds(0.1f);
    }
};

// Against those who make no mistake: one is enough to lose.
class RacesAgainstTheBest : public Races
{
};
const int theBest[] = {170, 172, 173, 176, 177, 179, 181, 183, 186, 188,
                       190, 191, 193, 194, 195, 196, 197, 198, 199, 200};

std::vector<int> AllRaces()
{
    std::vector<int> all(40);
    std::iota(all.begin(), all.end(), 161);
    return all;
}

}

TEST_P(Races, AreWonByWhoeverIsCleanAndFast)
{
    Load();
    const float time = DriveRace(Fast);
    EXPECT_TRUE(driveResult.Level_win_lose) << where;
    const int his = ScoreManager::GetAIPointsBalance();
    EXPECT_TRUE(his == 8 || his == 9) << his;
    EXPECT_EQ(ScoreManager::GetPlayerPointsBalance(), his == 9 ? 10 : 9) << where; // one more for the first of equals
    RecordProperty("seconds", static_cast<int>(time));
}

TEST_P(RacesAgainstTheBest, AreLostWithoutABelt)
{
    Load();
    DriveRace(Reckless, false);
    EXPECT_FALSE(driveResult.Level_win_lose)
        << ScoreManager::GetPlayerPointsBalance() << " against " << ScoreManager::GetAIPointsBalance() << " " << where;
}

INSTANTIATE_TEST_SUITE_P(Level, Races, testing::ValuesIn(SampleOf(AllRaces(), 10)),
                         [](const auto& info) { return std::to_string(info.param); });
INSTANTIATE_TEST_SUITE_P(Level, RacesAgainstTheBest, testing::ValuesIn(SampleOf(theBest, 10)),
                         [](const auto& info) { return std::to_string(info.param); });

// From the menu through a race to the next one, which is lost and begun anew.
class RaceDay : public RaceTest
{
protected:
    bool Tap(const char* button)
    {
        return WaitUntil([&] { return FindObject(button) && ui::ObstacleTo(button).empty(); }) && ui::Press(button);
    }
    bool Sees(const char* text)
    {
        return WaitUntil([&] { return ui::Shows(text); });
    }
};

TEST_F(RaceDay, LeadsFromTheMenuToTheNextRaceAndBackIntoALostOne)
{
    scenes::Load("Main_Menu_Day");
    Seconds(0.5f);
    const auto ladder = ChallengeData::Instance();
    ladder->challengeLevelsList = {1, 13};
    ladder->SetChallengeList();
    Grace_plays = 40; // also without a connection
    const int coins = ScoreManager::GetCoinBalance();
    ASSERT_TRUE(Tap("Menu/Tabs/Challenge"));
    ASSERT_TRUE(Sees("Three green lights"));
    const int prize = ChallengeData::PrizeOf(1);
    EXPECT_TRUE(ui::Shows(std::to_string(prize)));
    ASSERT_TRUE(Tap("/Challenge/Ladder/Race/Play"));
    ASSERT_TRUE(WaitUntil([] { return scenes::IsLoaded("MatchMaking"); }));
    ASSERT_TRUE(WaitUntil([] { return scenes::IsLoaded("Level_161"); }));
    DriveRace(Fast);
    EXPECT_TRUE(Sees("You won!")) << where;
    EXPECT_TRUE(Sees("90%"));
    EXPECT_EQ(ladder->challengeLevelsList, std::vector{13});
    EXPECT_GE(ScoreManager::GetCoinBalance(), coins + prize);
    ASSERT_TRUE(Tap("/Result/Continue"));
    ASSERT_TRUE(WaitUntil([] { return scenes::IsLoaded("GameOver"); }));
    ASSERT_TRUE(Tap("/Result/Next"));

    ASSERT_TRUE(Sees("Against the evening rush"));
    ASSERT_TRUE(Tap("/Challenge/Ladder/Race/Play"));
    ASSERT_TRUE(WaitUntil([] { return scenes::IsLoaded("Level_173"); }));
    DriveRace(Reckless, false);
    EXPECT_TRUE(Sees("You lost!")) << where;
    EXPECT_EQ(ladder->challengeLevelsList, std::vector{13});
    ASSERT_TRUE(Tap("/Result/Retry"));
    EXPECT_TRUE(WaitUntil([] { return scenes::IsLoaded("Level_173"); }));
}
