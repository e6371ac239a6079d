// The level ends of the older game.

#include "core/state/drive_result.h"
#include "core/state/economy.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "economy/score_manager.h"
#include "engine/app/app.h"
#include "engine/net/http.h"
#include "engine/render/light.h"
#include "engine/storage/files.h"
#include "engine/ui/interface.h"
#include "framework/game/game_manager.h"
#include "levels/level_data_manager.h"
#include "older/levels/game_over_handler.h"
#include "older/levels/game_over_manager.h"
#include "older/levels/older_progress.h"
#include "support/engine_test.h"
#include "support/played_script.h"
#include "support/scripted_services.h"

using namespace KRVGameConstants;

namespace
{

// Begin puts the game into the state of a drive under way, End notes its result and loads the
// scene that shows it. Tests change coins or modes between the two calls, or settings before both.
class OlderLevelEndTest : public EngineTest
{
protected:
    OlderLevelEndTest() { scenes::Load("ChapterSelect"), Frames(3); }

    // The level is selected first, because its mode is read from the selection. The drive is given
    // the balance at its start, from which the end scene later counts up.
    void Begin(int level)
    {
        SelectLevel(ChapterMode::Career, level);
        chapterMode = ChapterMode::Career;
        gameMode = SelectedOf<Level>()->mode;
        LastPlayedLevelNo = level;
        drive::Begin(ScoreManager::GetCoinBalance());
    }
    // No stars means a lost drive, and only a won one is rated. All of it is noted before the
    // scene is loaded, since the scene reads it; the half second lets it build its texts and
    // buttons.
    void End(const char* scene, int stars, std::optional<Loss> by = {})
    {
        drive::Ended(stars > 0);
        if (stars > 0) drive::Rated(stars);
        if (by) drive::LostBy(*by);
        scenes::Load(scene);
        Seconds(0.5f);
    }
    // This tells whether the button can be pressed, not whether it is visible. The button has to
    // exist in the loaded scene.
    static bool IsOpen(const char* button) { return FindObject(button)->Get<Button>()->interactable; }

    ScriptedServices services;
};

}

TEST(OlderScreens, LeadToALessonAndBackByTheirOwnButtons)
{
    // Play answers with a text, and an empty one means that the script went through.
    EXPECT_EQ(Play("older/hub_to_level_and_back", "ChapterSelect", "--developer --language German"), "");
}

TEST_F(OlderLevelEndTest, SaysHowItWent)
{
    // The two texts are what the two end scenes say about the same result: handler for "LevelEnd",
    // manager for "LevelEnd_Worlds".
    struct Case
    {
        int stars;
        std::optional<Loss> by;
        const char *handler, *manager;
    };
    for (const auto& [stars, by, handler, manager] :
         {Case{3, {}, "WELL DONE!", "That's how it's done."},
          Case{2, {}, "YOU CAN DO BETTER!", "One star is still missing."},
          Case{1, {}, "WANT TO TRY AGAIN?", "WANT TO TRY AGAIN?"},
          Case{0, Loss::Damage, "LEVEL FAILED!", "The car has had enough."},
          Case{0, Loss::Pedestrian, "OUCH!\n YOU HIT A PEDESTRIAN.", "You hit somebody."},
          Case{0, Loss::Train, "OOPS!\n YOU MET WITH AN ACCIDENT.", "A train can't stop for you."}})
    {
        Begin(5);
        End("LevelEnd", stars, by);
        EXPECT_EQ(FindObject("/End")->Get<GameOverHandler>()->LevelStatusText->text, handler);
        // The drive is begun again for the second scene, so that both scenes start from a fresh
        // result.
        Begin(5);
        End("LevelEnd_Worlds", stars, by);
        EXPECT_TRUE(ui::Shows(manager)) << manager;
    }
}

TEST_F(OlderLevelEndTest, CountsTheCoinsUp)
{
    // UpdateCoinBalance adds to the balance. Adding the difference to 100 makes it exactly 100,
    // whatever was there before.
    ScoreManager::UpdateCoinBalance(100 - ScoreManager::GetCoinBalance());
    Begin(5);
    // The coins are earned after Begin, so the drive started with 100 and ends with 400, and the
    // scene has 300 to count up.
    ScoreManager::UpdateCoinBalance(300);
    End("LevelEnd", 3);
    const auto& end = *FindObject("/End")->Get<GameOverHandler>();
    EXPECT_EQ(end.GetDuration(), "0 - 30");
    // With the half second in End, 1.5 seconds have passed and the count is halfway: 100 + 300 / 2
    // = 250. Two seconds later it has arrived at 400.
    Seconds(1);
    EXPECT_NEAR(end.score, 250, 10);
    EXPECT_NEAR(std::stoi(end.coinBalance->text), 250, 10);
    Seconds(2);
    EXPECT_EQ(end.coinBalance->text, "400");
    ScoreManager::UpdateCoinBalance(20);
    Frames(2);
    EXPECT_EQ(end.coinBalance->text, "420") << "now it is the purse";

    // The seconds must rise from case to case, as the time since the scene was loaded can't go
    // back. A step of 0.3 overshoots by less than itself, so 269 stays below 270 and 299 below
    // 300.
    for (const auto& [seconds, label] :
         {std::pair(45, "31 - 60"), std::pair(269, "241 - 270"), std::pair(299, "270 - 300"), std::pair(302, "300+")})
    {
        while (time::SinceSceneLoad() < static_cast<float>(seconds)) runtime->Frame(0.3f);
        EXPECT_EQ(end.GetDuration(), label);
    }
}

TEST_F(OlderLevelEndTest, OpensTheNextLevelForAWinOrEnoughLosses)
{
    // With a count of 1 the first loss leaves the next level closed and the second opens it.
    // LostLevelCount goes to 0 with the first loss and back to -1 when the button opens.
    DynamicRetryCount = 1;
    Begin(1);
    End("LevelEnd", 0, Loss::Damage);
    EXPECT_FALSE(IsOpen("/End/Next"));
    EXPECT_EQ(LostLevelCount, 0);
    Begin(1);
    End("LevelEnd", 0, Loss::Damage);
    EXPECT_TRUE(IsOpen("/End/Next"));
    EXPECT_EQ(LostLevelCount, -1);
    EXPECT_EQ(older_progress::Of(2), 0) << "only the button is open";

    // As the count is back at -1, two more losses are needed here. This scene swaps its buttons,
    // showing either Retry or Next, where the other one makes Next pressable.
    for (int losses : {1, 2})
    {
        Begin(1);
        End("LevelEnd_Worlds", 0, Loss::Damage);
        EXPECT_EQ(FindObject("/End/Next")->IsActive(), losses == 2);
        EXPECT_EQ(FindObject("/End/Retry")->IsActive(), losses == 1);
    }
    EXPECT_TRUE(LevelOf(ChapterMode::Career, 2)->IsUnlocked);

    LevelOf(ChapterMode::Career, 2)->StarWon(1, true);
    LevelOf(ChapterMode::Career, 2)->StarWon(2, true);
    Begin(2);
    End("LevelEnd", 2);
    // The older progress is the number of stars plus one: 1 is a level that is open without stars,
    // 3 one with two stars, and 0 one that was never opened.
    EXPECT_EQ(older_progress::Of(2), 3) << "two stars";
    DynamicRetryCount = -1;
    // Four losses are twice as many as were enough above.
    for (int losses = 0; losses < 4; ++losses)
    {
        Begin(2);
        End("LevelEnd", 0, Loss::Damage);
    }
    EXPECT_FALSE(IsOpen("/End/Next")) << "the rule is off";
}

TEST_F(OlderLevelEndTest, AsksOneThingAtATimeAndOnce)
{
    services.settings.storePage = "https://example.org/store";
    CollectedStars = 20;
    // Each call wins the same level again and tells which of the two windows is shown: first the
    // free drive, then the rating, and at last neither, since each has been answered.
    const auto asks = [this] {
        Begin(6);
        End("LevelEnd", 3);
        return std::pair(FindObject("/End/FreeDrive")->IsActive(), FindObject("/End/Rate")->IsActive());
    };
    EXPECT_EQ(asks(), std::pair(true, false));
    EXPECT_TRUE(ui::Press("/End/FreeDrive/Window/Buttons/Go"));
    Seconds(0.5f);
    EXPECT_TRUE(scenes::IsLoaded("LevelSelect_FreeMode"));
    EXPECT_EQ(preferences::GetInt("IsFreeDriveUnlocked"), 1);

    EXPECT_EQ(asks(), std::pair(false, true));
    // Without a connection the press must not count as a rating, or the player would never be
    // asked again. Online, the same request opens the store page and sets RateUsDone.
    net::SetOnline(false);
    EXPECT_TRUE(ui::Press("/End/Rate/Window/Buttons/Go"));
    Frames(2);
    EXPECT_FALSE(RateUsDone) << "he was told that there is no connection";
    net::SetOnline(true);
    FindObject("/End")->Get<GameOverHandler>()->RateUsNow();
    EXPECT_TRUE(RateUsDone);
    EXPECT_EQ(app::OpenedWebPages().back(), "https://example.org/store");
    EXPECT_EQ(asks(), std::pair(false, false));
}

TEST_F(OlderLevelEndTest, ShowsAnotherGameEverySoManyDrives)
{
    // A picture from the assets serves as that of the other game. The 0 in the name of the file
    // and in the key of the address belong together, and the count of 1 says that there is one
    // such game.
    const auto picture = files::Read(resources::AssetFolder() / "resources/Effects/Arrow.png");
    files::Write(files::DataFolder() / "pogoImg_0.pogo", *picture);
    preferences::SetInt("pogoCount", 1);
    preferences::SetText("pogo_click_url0", "https://example.org/game");
    PogoFrequency = 2;
    // With a frequency of 2 the third drive shows nothing and the fourth does.
    for (const int drives : {3, 4})
    {
        GamePlayCounter = drives;
        Begin(6);
        End("LevelEnd_Worlds", 3);
        EXPECT_EQ(FindObject("/End/OtherGame")->IsActive(), drives == 4);
    }
    EXPECT_TRUE(ui::Shows("DOWNLOAD NOW"));
    ASSERT_TRUE(ui::Press("/End/OtherGame/Download"));
    Frames(2);
    // The test has to stop here if no page was opened, because back() must not be called on an
    // empty list.
    ASSERT_FALSE(app::OpenedWebPages().empty());
    EXPECT_EQ(app::OpenedWebPages().back(), "https://example.org/game");
    EXPECT_TRUE(ui::Press("/End/OtherGame/Window/Close"));
    Frames(2);
    EXPECT_FALSE(FindObject("/End/OtherGame")->IsActive());
}

// It can't be failed, and no lesson follows.
TEST_F(OlderLevelEndTest, OffersAnotherFreeDriveAfterOne)
{
    for (const char* scene : {"LevelEnd", "LevelEnd_Worlds"})
    {
        // The number of the free drive is set before the end scene, and pressing Retry or Again
        // has to begin the same one. The fog distance below 100 shows that it did.
        older_drives::freeDrive = 4;
        SelectLevel(ChapterMode::FreeDrive, 1);
        chapterMode = ChapterMode::FreeDrive;
        gameMode = GameMode::Open_World;
        // The count starts at 0, so that a loss that is counted by mistake would show.
        LostLevelCount = 0;
        preferences::SetInt("IsFreeDriveUnlocked", 1);
        End(scene, 0, Loss::Time);
        EXPECT_EQ(LostLevelCount, 0);
        EXPECT_FALSE(FindObject("/End/Next")->IsActive());
        EXPECT_TRUE(ui::Press(FindObject("/End/Retry") ? "/End/Retry" : "/End/Again"));
        // This waits frame by frame for at most 30 seconds of game time and goes on as soon as the
        // level is there.
        for (float most = 30; most > 0 && !scenes::IsLoaded("Level_free"); most -= FrameTime) Frames(1);
        ASSERT_TRUE(scenes::IsLoaded("Level_free"));
        EXPECT_LT(Daylight::Current()->fogDistance, 100) << "in the same weather";
        // The new drive has to lead to the same end scene as the one before. The text passed in
        // would come back if no end had been set.
        EXPECT_EQ(levels::EndOr("today's"), scene);
    }
}

// Each mode once had a world of its own.
TEST_F(OlderLevelEndTest, LeadsHomeAfterTheLastWorld)
{
    // Next can be pressed even after a loss here, but it leads home instead of to another level.
    Begin(160);
    End("LevelEnd", 0, Loss::Damage);
    EXPECT_TRUE(ui::Press("/End/Next"));
    Seconds(0.5f);
    EXPECT_TRUE(scenes::IsLoaded("ChapterSelect"));
    EXPECT_FALSE(WorldOf(ChapterMode::FreeDrive)->IsUnlocked) << "a loss opens nothing";

    for (const auto& [mode, next] :
         {std::pair(GameMode::Campus, GameMode::Night), std::pair(GameMode::Night, GameMode::Extreme),
          std::pair(GameMode::Extreme, GameMode::Challenge)})
    {
        Begin(160);
        // The mode is set after Begin, which would otherwise overwrite it with the mode of level
        // 160.
        gameMode = mode;
        End("LevelEnd_Worlds", 3);
        EXPECT_TRUE(ui::Press("/End/Next"));
        Seconds(0.5f);
        EXPECT_TRUE(scenes::IsLoaded("ChapterSelect"));
        EXPECT_EQ(gameMode, next);
    }
}
