#include "core/state/cars.h"
#include "core/state/city_level.h"
#include "core/state/device.h"
#include "core/state/economy.h"
#include "core/state/neighbours.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "core/state/run.h"
#include "platform/device_info.h"
#include "platform/services.h"
#include "support/game_test.h"

using namespace KRVGameConstants;

namespace
{

struct RaceLevel : CityLevel
{
    bool IsRace() const override { return true; }
};

class GameStateTest : public GameTest
{
};

}

TEST_F(GameStateTest, ALevelComesWithItsPartsOfTheCity)
{
    GameManager& game = Start(R"("LevelSetupMode": "Automatic", "NumberOfAutoCreatedLevels": 3)");
    LevelSceneToLoad = "Level_1";
    const std::vector<std::string> common{"Roadsign_City_Common", "Level_1"}, harbour{"Harbour", "Level_1", "Bridge"};
    EXPECT_EQ(CityPartsToLoad(), common);

    const auto select = [&](std::unique_ptr<CityLevel> level) {
        level->mapParts = {"Harbour", "Bridge"};
        level->Initialise(7, game.GetPlayer());
        game.Levels->Items.push_back(std::move(level));
        game.Levels->SetSelected(game.Levels->Items.back().get());
    };
    select(std::make_unique<CityLevel>());
    EXPECT_EQ(CityPartsToLoad(), harbour);
    select(std::make_unique<RaceLevel>());
    EXPECT_EQ(CityPartsToLoad(), common);
    chapterMode = ChapterMode::Challenge;
    EXPECT_EQ(CityPartsToLoad(), harbour);
}

TEST_F(GameStateTest, TheModeDecidesAboutMenuStatisticsAndBanner)
{
    struct Case
    {
        ChapterMode chapter;
        GameMode mode;
        FreeDriveModes drive;
        bool bonus;
        const char *menu, *played;
        int banner;
    };
    IsInGameBannerMultiplayer = 5;
    for (const Case& c : {
             Case{ChapterMode::Career, GameMode::Campus, FreeDriveModes::Day, false, "Main_Menu_Day", "career", 1},
             Case{ChapterMode::Career, GameMode::Night, FreeDriveModes::Day, false, "Main_Menu_Night", "career", 0},
             Case{ChapterMode::Career, GameMode::Night, FreeDriveModes::Day, true, "Main_Menu_Day", "career", 0},
             Case{ChapterMode::Career, GameMode::Campus, FreeDriveModes::Night, false, "Main_Menu_Night", "career", 1},
             Case{ChapterMode::FreeDrive, GameMode::Open_World, FreeDriveModes::Night, false, "Main_Menu_Night",
                  "freedrive_night", 0},
             Case{ChapterMode::FreeDrive, GameMode::Open_World, FreeDriveModes::Day, false, "Main_Menu_Day",
                  "freedrive_day", 1},
             Case{ChapterMode::Challenge, GameMode::Challenge, FreeDriveModes::Day, false, "Main_Menu_Day", "challenge",
                  5},
         })
    {
        chapterMode = c.chapter;
        gameMode = c.mode;
        freeDriveMode = c.drive;
        isCurrentLevelTypeBonus = c.bonus;
        SCOPED_TRACE(fmt::format("{} {}", c.played, EnumName(c.mode)));
        EXPECT_EQ(Main_Menu(), c.menu);
        EXPECT_EQ(ChapterPlayed(), c.played);
        EXPECT_EQ(IsInGameBannerOn(), c.banner);
    }
}

TEST_F(GameStateTest, AChapterBeginsAsItsWorldDoes)
{
    Start(R"("WorldSetupMode": "Automatic", "NumberOfAutoCreatedWorlds": 3)");
    EXPECT_TRUE(IsChapterUnlocked(ChapterMode::Career));
    EXPECT_FALSE(IsChapterUnlocked(ChapterMode::FreeDrive));
    IsChapterUnlocked(ChapterMode::Career) = false;
    EXPECT_FALSE(IsChapterUnlocked(ChapterMode::Career));
}

TEST_F(GameStateTest, ATitleIsWornAboveItsLevelOfExperience)
{
    Write("resources/Localisation.csv",
          "KEY,English\nXPSkill0,zero\nXPSkill1,one\nXPSkill2,two\nXPSkill3,three\nXPSkill4,four\n");
    static std::string unlocked;
    neighbours.UnlockAchievement = [](std::string_view id) { unlocked += id; };
    for (auto [experience, title] :
         {std::pair(0, "zero"), {5, "zero"}, {6, "one"}, {10, "one"}, {20, "three"}, {21, "four"}})
    {
        unlocked.clear();
        SetTotalXPCount(experience);
        EXPECT_EQ(skillLevel(), title) << experience;
        // Again with each further level: the player may not have been signed in before.
        EXPECT_EQ(unlocked, experience < 20 ? "" : ACH_Experience_gained) << experience;
    }

    neighbours.LevelsOfDifficulty = [](CAMPUSDIFFICULTY difficulty) {
        return LevelTally{3, difficulty == CAMPUSDIFFICULTY::SKILLED ? 3 : 4};
    };
    unlocked.clear();
    HandleAchievementUnlockingForDifficulty();
    EXPECT_EQ(unlocked, ACH_Skilled);
}

TEST_F(GameStateTest, FirstLevelsHaveAnAdvertPaceOfTheirOwn)
{
    GameManager& game = Start(R"("LevelSetupMode": "Automatic", "NumberOfAutoCreatedLevels": 5)");
    game.Levels->SetSelected(3);
    EXPECT_EQ(InterstitialTimer(), 10);
    game.Levels->SetSelected(4);
    EXPECT_EQ(InterstitialTimer(), 60);
    game.Levels->SetSelected(3);
    isDynamicInterstitialTimer = 0;
    EXPECT_EQ(InterstitialTimer(), 60);
}

TEST_F(GameStateTest, SpendingSaysWhereItCameFrom)
{
    CoinsEarned = 30;
    TotalKeysEarned = 1;
    EXPECT_EQ(IsCurrencyBought(0, PriceOptions::COINS), "bought");
    EXPECT_EQ(IsCurrencyBought(50, PriceOptions::COINS), "earned");
    EXPECT_EQ(CoinsEarned, 0);
    EXPECT_EQ(IsCurrencyBought(50, PriceOptions::COINS), "BOUGHT");
    EXPECT_EQ(IsCurrencyBought(1, PriceOptions::KEYS), "earned");
    EXPECT_EQ(IsCurrencyBought(1, PriceOptions::KEYS), "bought");
    EXPECT_EQ(IsCurrencyBought(1, PriceOptions::VIDEO), "");
    for (int i = 0; i < 20; ++i)
    {
        const int added = GetMultipliedCoinsAmount(100);
        EXPECT_EQ(added, (CurrentCoinMultipler - 1) * 100);
        EXPECT_TRUE(CurrentCoinMultipler >= 2 && CurrentCoinMultipler <= 4);
    }
}

TEST_F(GameStateTest, AnUnlockedCarMayBringItsColors)
{
    UnlockCar("a");
    UnlockCarColors(DefaultCar);
    EXPECT_TRUE(IsCarUnlocked("a"));
    EXPECT_EQ(TotalCarsUnlocked, 2);
    EXPECT_FALSE(IsColorUnlocked("a", 1) || IsColorUnlocked(DefaultCar, 1));
    UnlockCarColors("b");
    EXPECT_TRUE(IsColorUnlocked("b", 3));
    isUnlockingCarUnlockColors = 1;
    UnlockCar(DefaultCar);
    EXPECT_TRUE(IsColorUnlocked(DefaultCar, 3));
}

TEST_F(GameStateTest, ANewVersionAsksAgainForARating)
{
    SetRateUs_StarCountForDay(2, 4);
    Reset_RateUsFlags();
    EXPECT_EQ(GetRateUs_StarCountForDay(2), 4) << "nobody was asked on the last day, and nobody has rated";
    RateUsDone = true;
    Reset_RateUsFlags();
    EXPECT_EQ(GetRateUs_StarCountForDay(2), 0);
    EXPECT_FALSE(RateUsDone);
}

TEST_F(GameStateTest, MemoryDecidesAboutQuality)
{
    for (auto [memory, graphics, level] : {std::array{3072, 0, 2}, {2048, 2048, 1}, {2048, 1024, 0}, {1028, 2048, 0}})
    {
        struct SmallDevice : platform::DeviceInfo
        {
        };
        platform::Instead<platform::DeviceInfo, SmallDevice> device;
        device.memory = memory;
        device.graphicsMemory = graphics;
        EXPECT_EQ(GetQualityLevel(), level) << memory << " " << graphics;
    }
}
