// The way into the free drive: the chapter that opens, and the wait before each drive.

#include "core/state/economy.h"
#include "core/state/neighbours.h"
#include "core/state/progress.h"
#include "core/state/room_settings.h"
#include "core/state/run.h"
#include "economy/score_manager.h"
#include "engine/input/input.h"
#include "engine/ui/interface.h"
#include "framework/game/game_manager.h"
#include "framework/items/world.h"
#include "freedrive/pass/entry_pass.h"
#include "support/new_game_test.h"
#include "support/texts.h"

using namespace KRVGameConstants;
using namespace std::chrono_literals;

namespace
{

class EntryPassTest : public NewGameTest
{
protected:
    EntryPassTest()
    {
        time::SetDate(noon);
        Seconds(1.1f); // the clock behind all waits looks each second
        MainMenuState = MENUSTATE::FreeDrive_Menu;
    }

    void OpenMenu(bool isUnlocked = true)
    {
        GameManager::Instance()->Worlds->GetItem(2)->IsUnlocked = isUnlocked;
        scenes::Load("Main_Menu_Day");
        Seconds(0.5f);
    }
    void Press(const char* button)
    {
        EXPECT_TRUE(ui::Press(button));
        Seconds(0.2f);
    }
    void Watch(const char* button)
    {
        Press(button);
        ASSERT_TRUE(services.ads.onScreen);
        services.ads.WatchVideo();
        Seconds(0.2f);
    }
    bool MayChooseDrive() const { return ui::IsShown(*FindObject("/FreeDrive/Open/Levels/Night")); }
    static void SetPrices(const std::string& counts)
    {
        OpenWorldVariables::OpenWorldUnlockData = R"({"data": [)" + counts + "]}";
    }

    const dates::Time noon = *dates::FromIsoText("2026-12-24T12:00:00Z");
};

}

TEST_F(EntryPassTest, WhoeverHasWaitedDrivesAndThenWaitsAgain)
{
    SetPrices(R"({"key": "first_entry_time", "count": 10}, {"key": "second_entry_time", "count": 30})");
    OpenWorldVariables::IsTimerActive = false;
    OpenMenu();
    EXPECT_TRUE(Says("EntryPass.Open"));
    Press("/FreeDrive/Open/Pass/Ready/Drive");
    EXPECT_TRUE(MayChooseDrive());
    OpenMenu();
    EXPECT_TRUE(MayChooseDrive()) << "he has only looked at another tab";

    entry_pass::Use();
    OpenMenu();
    EXPECT_TRUE(ui::Shows("00:0"));
    EXPECT_FALSE(MayChooseDrive());
    time::SetDate(noon + 9min + 30s);
    Seconds(1.5f);
    EXPECT_TRUE(ui::Shows("00:00:3"));
    time::SetDate(noon + 11min);
    Seconds(1.5f);
    EXPECT_TRUE(Says("EntryPass.Open"));

    neighbours.FreeDriveLeft(); // from the second one on it takes longer
    EXPECT_GT(entry_pass::Remaining(), 29min);
    time::SetDate(noon - 24h); // and a turned clock makes it no longer
    Seconds(1.5f);
    EXPECT_LE(entry_pass::Remaining(), 30min);
    time::SetDate(noon - 24h + 31min);
    Seconds(1.5f);
    EXPECT_TRUE(Says("EntryPass.Open"));
}

TEST_F(EntryPassTest, APictureOfTheOpenCityLeadsToItsDrive)
{
    OpenWorldVariables::IsTimerActive = false;
    OpenMenu();
    Press("/FreeDrive/Open/Pass/Ready/Night");
    EXPECT_EQ(LevelSceneToLoad, "Level_202");
}

TEST_F(EntryPassTest, WhoeverHasWaitedMayLookAtTheTitleBeforeHeDrives)
{
    IsChapterUnlocked(ChapterMode::FreeDrive) = true;
    entry_pass::StartTimer();
    time::SetDate(noon + 31min);
    OpenMenu();
    EXPECT_TRUE(Says("EntryPass.Open"));
    for (const char* before : {"FreeDrive_Menu", "Campus_Menu"}) // the tab, then the first one
    {
        EXPECT_TRUE(scenes::IsLoaded(before));
        Seconds(0.5f);
        for (const bool isDown : {true, false}) input::SendKey("Escape", isDown), Frames(2);
    }
    EXPECT_TRUE(scenes::IsLoaded("Intro"));
    Seconds(5);
    EXPECT_FALSE(OpenWorldVariables::IsTimerActive);
}

TEST_F(EntryPassTest, WhoeverIsInvitedMayTurnBackBeforeHeDrives)
{
    IsChapterUnlocked(ChapterMode::FreeDrive) = true;
    SessionCounter = 2;
    entry_pass::StartTimer();
    MainMenuState = MENUSTATE::Campus_Menu;
    OpenMenu();
    Press("/Promotion/Passengers/Window/Buttons/Drive");
    MainMenuState = MENUSTATE::FreeDrive_Menu;
    OpenMenu();
    EXPECT_TRUE(MayChooseDrive());
}

TEST_F(EntryPassTest, TheStoreOffersNoDriveThroughAClosedCity)
{
    IsChapterUnlocked(ChapterMode::FreeDrive) = true;
    entry_pass::StartTimer();
    OpenMenu();
    Press("/Menu/Tabs/Shop");
    Object& card = *FindObject("/Store/Shelves/Content/Coins/FreeDrive");
    EXPECT_FALSE(card.Find("Now")->IsActive());
    time::SetDate(noon + 31min);
    Seconds(1.5f);
    EXPECT_TRUE(card.Find("Now")->IsActive());
}

TEST_F(EntryPassTest, VideosSpareTheWaitAndAreRememberedOneByOne)
{
    SetPrices(R"({"key": "first_entry_time", "count": 10}, {"key": "videos_count", "count": 2})");
    entry_pass::StartTimer();
    OpenMenu();
    EXPECT_TRUE(ui::Shows("Open: 2 ads"));
    Watch("Watch");
    EXPECT_FALSE(MayChooseDrive());
    OpenMenu();
    EXPECT_TRUE(ui::Shows("Drive now"));
    Watch("Watch");
    OpenMenu();
    EXPECT_TRUE(MayChooseDrive());
    EXPECT_EQ(OpenWorldVariables::VideosToPlayOpenWordCounter, 2) << "the next entry costs the same";
}

// Where the studio sets no wait, every entry has a price.
TEST_F(EntryPassTest, CoinsBuyAnEntry)
{
    SetPrices(R"({"key": "coins_count", "count": 500}, {"key": "videos_count", "count": 1})");
    OpenMenu();
    ScoreManager::SetCoinBalance(499);
    Press("/FreeDrive/Open/Pass/Wait/Ways/Pay");
    EXPECT_TRUE(ui::Shows("not enough"));
    Press("NoButton");
    EXPECT_EQ(ScoreManager::GetCoinBalance(), 499);
    EXPECT_FALSE(MayChooseDrive());
    ScoreManager::SetCoinBalance(500);
    Press("/FreeDrive/Open/Pass/Wait/Ways/Pay");
    EXPECT_EQ(ScoreManager::GetCoinBalance(), 0);
    EXPECT_TRUE(MayChooseDrive());
}

TEST_F(EntryPassTest, PricesThatCannotBeReadChangeNothing)
{
    OpenWorldVariables::OpenWorldentry_second_timer = 7;
    for (const char* data : {"", "soon", "[]", R"({"data": 3})"})
    {
        OpenWorldVariables::OpenWorldUnlockData = data;
        entry_pass::ReadPrices();
        EXPECT_EQ(OpenWorldVariables::OpenWorldentry_second_timer, 7);
    }
    SetPrices(R"({"key": "second_entry_time", "count": 9}, {"key": "videos_count", "count": 0})");
    entry_pass::ReadPrices();
    EXPECT_EQ(OpenWorldVariables::OpenWorldentry_second_timer, 9);
    EXPECT_EQ(OpenWorldVariables::OpenWorldentry_videos_count, 1) << "nobody gets in for no video at all";
}

TEST_F(EntryPassTest, TheChapterIsSoldOnlyToWhoeverAgrees)
{
    OpenMenu(false);
    ScoreManager::SetCoinBalance(2000);
    EXPECT_TRUE(ui::Shows("lesson\u00a010"));
    Press("Buy");
    EXPECT_TRUE(ui::Shows("1500 coins?"));
    Press("NoButton");
    EXPECT_EQ(ScoreManager::GetCoinBalance(), 2000);
    EXPECT_FALSE(IsChapterUnlocked(ChapterMode::FreeDrive));
    Press("Buy");
    Press("YesButton");
    EXPECT_EQ(ScoreManager::GetCoinBalance(), 500);
    EXPECT_TRUE(IsChapterUnlocked(ChapterMode::FreeDrive));
    EXPECT_TRUE(MayChooseDrive()) << "who has just paid need not wait";
}

TEST_F(EntryPassTest, AGameOfAnOlderVersionOwesNoMoreVideosThanThisOneAsksFor)
{
    CurrentChapterUnlockVideoCounter = 14;
    OpenMenu(false);
    EXPECT_TRUE(ui::Shows("See 3 ads"));
}

TEST_F(EntryPassTest, TheLastVideoOpensTheChapter)
{
    CurrentChapterUnlockVideoCounter = 2;
    OpenMenu(false);
    Watch("Watch");
    EXPECT_TRUE(ui::Shows("See 1 ad"));
    EXPECT_FALSE(IsChapterUnlocked(ChapterMode::FreeDrive));
    Watch("Watch");
    EXPECT_TRUE(IsChapterUnlocked(ChapterMode::FreeDrive));
    EXPECT_TRUE(MayChooseDrive());
}
