// A save of every older version, as a player brings it.

#include "core/state/cars.h"
#include "core/state/device.h"
#include "core/state/economy.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "core/state/settings.h"
#include "engine/storage/files.h"
#include "engine/storage/preference_file.h"
#include "engine/storage/save_state.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "levels/level_data_manager.h"
#include "levels/migration/handle_update_scenario.h"
#include "support/game_test.h"

#include <sqlite3.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace KRVGameConstants;

namespace
{

constexpr std::array Steps{"1_2", "1_4", "1_5", "1_6", "1_7", "1_8", "2_0", "2_1",
                           "2_2", "2_3", "2_4", "2_6", "2_7", "3_3", "3_4"};

int writesLeft = 0; // to the save, until the game is killed

// SQLite's call for writing, which counts.
ssize_t WriteOrDie(int file, const void* bytes, size_t count, off_t place)
{
    if (writesLeft-- == 0) _exit(9);
    return pwrite(file, bytes, count, place);
}

// But for how often the game was started.
std::string DifferentKeys(const PreferenceMap& one, const PreferenceMap& other)
{
    std::string keys;
    for (const auto& [key, value] : one)
        if (const auto found = other.find(key);
            !key.starts_with("Times") && (found == other.end() || found->second != value))
            keys += key + " ";
    return keys;
}

class MigrationTest : public GameTest
{
protected:
    MigrationTest()
    {
        Write("resources/Cars.json", R"({"Cardata": [{"Name": "taxi"}]})");
        Write("resources/CarData.asset.json", R"({"type": "CarData", "txtCD": "Cars"})");
    }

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
    static void KeepCareer(int levels)
    {
        for (int level = 1; level <= levels; ++level) preferences::SetInt(fmt::format("P0.L{}.IsU", level), 1);
    }
    void StartGame()
    {
        TotalMultiplayers_in_UnlockedLevels = 0;
        Start(R"("WorldSetupMode": "Automatic", "NumberOfAutoCreatedWorlds": 3, "LevelSetupMode": "Automatic",
                 "WorldLevelNumbers": [{"Min": 1, "Max": 5}, {"Min": 6, "Max": 7}, {"Min": 8, "Max": 9}])");
        CreateObject("Levels").Add<LevelDataManager>();
        CreateObject("Cars").Add<CarDynamicData>().localCarDataSO = resources::Load<CarData>("CarData");
        Frames(3); // the cars have come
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
        int levels;    // that are open afterwards, of three
        int freeDrive; // whether it is unlocked afterwards; it was
        bool colors;
    };
    for (const Case& c : {
             Case{"", 1.3f, 1, 0, true},
             Case{"", 1.4f, 1, 0, false},
             Case{"1_4", 1.4f, 1, 0, false},
             Case{"1_6", 1.6f, 1, 0, false},
             Case{"1_7", 1.7f, 1, 0, false},
             Case{"1_8", 1.8f, 1, 0, false},
             Case{"2_0", 2.0f, 1, 0, false},
             Case{"2_1", 2.1f, 3, 0, false},
             Case{"2_2", 2.2f, 3, 1, false},
             Case{"2_3", 2.3f, 3, 1, false},
             Case{"2_4", 2.4f, 3, 1, false},
             Case{"2_6", 2.6f, 3, 1, false},
             Case{"2_7", 2.7f, 3, 1, false},
             Case{"3_3", 3.3f, 3, 1, false},
         })
    {
        SCOPED_TRACE(fmt::format("from {} with {}", c.appVersion, c.version));
        SaveOf(c.version, c.appVersion);
        IsChapterUnlocked(ChapterMode::FreeDrive) = true;
        KeepCareer(3);
        StartGame();
        EXPECT_EQ(levels::LastUnlocked(ChapterMode::Career), c.levels);
        EXPECT_EQ(IsChapterUnlocked(ChapterMode::FreeDrive), c.freeDrive);
        EXPECT_EQ(IsColorUnlocked("taxi", 2), c.colors);
        EXPECT_EQ(CurrentCar, DefaultCar);
        EXPECT_EQ(oldAppVersion, ApplicationVersion());
        EXPECT_EQ(VIP_rewardsCount, 1);
        EXPECT_EQ(preferences::GetInt("intTutorial"), 1);
        EXPECT_TRUE(IsCarUnlocked("taxi"));
        EXPECT_EQ(CoinsEarned, 1234);

        CurrentCar = "taxi";
        KeepCareer(4);
        StartGame();
        EXPECT_EQ(levels::LastUnlocked(ChapterMode::Career), 4);
        EXPECT_EQ(CurrentCar, "taxi");
    }
}

TEST_F(MigrationTest, ANewPlayerHasNothingToBringUpToDate)
{
    isNewUser = true;
    StartGame();
    isNewUser = false; // by the second start
    KeepCareer(2);
    StartGame();
    EXPECT_EQ(levels::LastUnlocked(ChapterMode::Career), 2);
    EXPECT_EQ(preferences::GetInt("UpdatedTo3_4"), 1);
    EXPECT_FALSE(preferences::Has("UpdatedTo1_2"));
}

TEST_F(MigrationTest, RacesLeaveTheCareerAndTheLastLevelWithThem)
{
    Write("resources/Career_level_data_old_update.json",
          R"({"1": {"Type": "Campus"}, "2": {"Type": "Challenge"}, "3": {"Type": "Night"}, "4": {"Type": "Open_World"},
              "5": {"Type": "Bonus"}, "6": {"Type": "Challenge"}})");
    for (auto [last, now] : {std::pair(199, 199), {200, 5}})
    {
        SaveOf("2_2", 2.2f);
        LastPlayedLevelNo = last;
        KeepCareer(5);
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

TEST_F(MigrationTest, KilledAtAnyWriteItEndsAsIfNothingHadHappened)
{
    auto prepare = [this] {
        SaveOf("1_7", 1.7f);
        IsChapterUnlocked(ChapterMode::FreeDrive) = true;
        KeepCareer(3);
        preferences::SetInt("P0.Stars", 14);
        preferences::Close();
    };
    prepare();
    for (int start = 0; start < 2; ++start) StartGame();
    const PreferenceMap expected = preferences::All();

    for (int written = 0, result = 9; result != 0; ++written)
    {
        SCOPED_TRACE(fmt::format("killed at write {}", written));
        runtime.reset();
        prepare();
        const pid_t game = fork();
        if (game == 0)
        {
            writesLeft = written;
            sqlite3_vfs* system = sqlite3_vfs_find(nullptr);
            for (const char* call : {"pwrite", "pwrite64"})
                system->xSetSystemCall(system, call, reinterpret_cast<sqlite3_syscall_ptr>(WriteOrDie));
            runtime.emplace();
            StartGame();
            preferences::Close();
            _exit(0);
        }
        int status = 0;
        waitpid(game, &status, 0);
        ASSERT_TRUE(WIFEXITED(status));
        result = WEXITSTATUS(status);
        ASSERT_TRUE(result == 0 || result == 9);
        runtime.emplace();
        for (int start = 0; start < 2; ++start) StartGame();
        EXPECT_EQ(DifferentKeys(preferences::All(), expected) + DifferentKeys(expected, preferences::All()), "");
        EXPECT_TRUE(result != 0 || written > 20) << "the game has hardly written anything";
    }
}

TEST_F(MigrationTest, ADamagedSaveIsNotTakenForAnOldOne)
{
    SaveOf("", 1.6f); // the notes are among what is lost
    preferences::SetInt(preferences::WereBroken, 1);
    KeepCareer(3);
    StartGame();
    EXPECT_EQ(levels::LastUnlocked(ChapterMode::Career), 3);
    EXPECT_EQ(CurrentCar, "taxi");
    preferences::Delete(preferences::WereBroken); // the player has been told
    StartGame();
    EXPECT_EQ(levels::LastUnlocked(ChapterMode::Career), 3);
}
