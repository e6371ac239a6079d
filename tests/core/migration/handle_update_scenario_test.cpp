// A save of every older version, as a player brings it.

#include "core/migration/handle_update_scenario.h"
#include "core/state/cars.h"
#include "core/state/device.h"
#include "core/state/economy.h"
#include "core/state/neighbours.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "core/state/settings.h"
#include "engine/storage/files.h"
#include "support/game_test.h"

using namespace KRVGameConstants;

namespace
{

constexpr std::array Steps{"1_2", "1_4", "1_5", "1_6", "1_7", "1_8", "2_0", "2_1",
                           "2_2", "2_3", "2_4", "2_6", "2_7", "3_3", "3_4"};

std::string asked; // of the other rooms: c check chapters, l lock all levels, p progress, r renew the cars

class MigrationTest : public GameTest
{
protected:
    MigrationTest()
    {
        neighbours.CheckForChapterUnlockByLevel = [] { asked += "c"; };
        neighbours.LockAllLevels = [] { asked += "l"; };
        neighbours.CalculateLevelProgress = [] { asked += "p"; };
        neighbours.LoadGarageData = [] { asked += "r"; };
        neighbours.GetLastUnlockedLevel = [](ChapterMode) { return 5; };
        neighbours.CarIds = [] { return std::vector<std::string>{"taxi", "../outside", "folder/inside"}; };
    }
    ~MigrationTest() override { neighbours = others; }

    const Neighbours others = neighbours; // answers of the rooms that there are

    // The save of a version: the steps up to it are done. Empty: older than all.
    void SaveOf(const std::string& version, float appVersion)
    {
        preferences::DeleteAll();
        for (const char* step : Steps)
            if (step <= version) preferences::SetInt(std::string("UpdatedTo") + step, 1);
        oldAppVersion = appVersion;
        CurrentCar = "taxi";
        IsCarUnlocked("taxi") = true;
        CoinsEarned = 1234;
    }
    void StartGame()
    {
        asked.clear();
        TotalMultiplayers_in_UnlockedLevels = 0;
        Start(R"("WorldSetupMode": "Automatic", "NumberOfAutoCreatedWorlds": 3, "LevelSetupMode": "Automatic",
                 "WorldLevelNumbers": [{"Min": 1, "Max": 5}, {"Min": 6, "Max": 7}, {"Min": 8, "Max": 9}])");
        CreateObject("Older saves").Add<HandleUpdateScenario>();
        Frames(2);
    }
};

}

TEST_F(MigrationTest, ASaveOfEveryVersionIsBroughtUpToDateOnce)
{
    struct Case
    {
        const char* version;
        float appVersion;
        const char* asked;
        int freeDrive; // whether it is unlocked afterwards; it was
        bool colors;
    };
    for (const Case& c : {
             Case{"", 1.3f, "ccclcpr", 0, true},
             Case{"", 1.4f, "ccclcpr", 0, false},
             Case{"1_4", 1.4f, "ccclcpr", 0, false},
             Case{"1_6", 1.6f, "ccclcpr", 0, false},
             Case{"1_7", 1.7f, "cclcpr", 0, false},
             Case{"1_8", 1.8f, "clcpr", 0, false},
             Case{"2_0", 2.0f, "lcpr", 0, false},
             Case{"2_1", 2.1f, "pr", 0, false},
             Case{"2_2", 2.2f, "pr", 1, false},
             Case{"2_3", 2.3f, "r", 1, false},
             Case{"2_4", 2.4f, "r", 1, false},
             Case{"2_6", 2.6f, "r", 1, false},
             Case{"2_7", 2.7f, "r", 1, false},
             Case{"3_3", 3.3f, "r", 1, false},
         })
    {
        SCOPED_TRACE(fmt::format("from {} with {}", c.appVersion, c.version));
        SaveOf(c.version, c.appVersion);
        IsChapterUnlocked(ChapterMode::FreeDrive) = true;
        StartGame();
        EXPECT_EQ(asked, c.asked);
        EXPECT_EQ(IsChapterUnlocked(ChapterMode::FreeDrive), c.freeDrive);
        EXPECT_EQ(IsColorUnlocked("taxi", 2), c.colors);
        EXPECT_EQ(CurrentCar, DefaultCar);
        EXPECT_EQ(oldAppVersion, ApplicationVersion());
        EXPECT_EQ(VIP_rewardsCount, 1);
        EXPECT_EQ(preferences::GetInt("intTutorial"), 1);
        EXPECT_TRUE(IsCarUnlocked("taxi"));
        EXPECT_EQ(CoinsEarned, 1234);

        CurrentCar = "taxi";
        StartGame();
        EXPECT_EQ(asked, "");
        EXPECT_EQ(CurrentCar, "taxi");
    }
}

TEST_F(MigrationTest, ANewPlayerHasNothingToBringUpToDate)
{
    isNewUser = true;
    StartGame();
    isNewUser = false; // by the second start
    StartGame();
    EXPECT_EQ(asked, "");
    EXPECT_EQ(preferences::GetInt("UpdatedTo3_4"), 1);
    EXPECT_FALSE(preferences::Has("UpdatedTo1_2"));
}

TEST_F(MigrationTest, RacesLeaveTheCareerAndTheLastLevelWithThem)
{
    Write("resources/Career_level_data_old_update.json",
          R"({"1": {"Type": "Campus"}, "2": {"Type": "Challenge"}, "3": {"Type": "Night"}, "4": {"Type": "Open_World"},
              "5": {"Type": "Bonus"}, "6": {"Type": "Challenge"}})");
    for (auto [last, now] : {std::pair(199, 199), {200, 160}})
    {
        SaveOf("2_2", 2.2f);
        LastPlayedLevelNo = last;
        StartGame();
        EXPECT_EQ(TotalMultiplayers_in_UnlockedLevels, 2);
        EXPECT_EQ(LastPlayedLevelNo, now);
    }
}

TEST_F(MigrationTest, OnlyOldCarsAreDeleted)
{
    const auto folder = files::DataFolder();
    const std::array names{"taxi", "car_common", "Android.bytes", "folder/inside", "../outside", "photo"};
    for (const char* name : names) files::Write(folder / name, "x");
    SaveOf("3_3", 3.3f);
    StartGame();
    std::string left;
    for (const char* name : names)
        if (std::filesystem::remove(folder / name)) left += name + std::string(" ");
    EXPECT_EQ(left, "folder/inside ../outside photo ");
}
