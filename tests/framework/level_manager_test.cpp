// The run of a level: its time, its pause, and how it ends.

#include "engine/core/time.h"
#include "framework/items/level_manager.h"
#include "support/game_test.h"

using namespace framework;

namespace
{

class LevelManagerTest : public GameTest
{
protected:
    LevelManagerTest()
    {
        Start(R"("LevelSetupMode": "Automatic")");
        LevelManager::GameOverDialogRequested.Add(GameManager::Instance(),
                                                  [this](bool isWon) { dialogs.push_back(isWon ? "won" : "lost"); });
    }
    LevelManager& Run()
    {
        if (LevelManager::IsActive()) engine::Destroy(&LevelManager::Instance()->Owner()), Frames(1);
        dialogs.clear();
        LevelManager& run = engine::CreateObject("Run").Add<LevelManager>();
        run.StartLevel();
        return run;
    }
    Level& CurrentLevel() { return *LevelManager::Level(); }
    Player& CurrentPlayer() { return *GameManager::Instance()->GetPlayer(); }

    std::vector<std::string> dialogs;
};
using Dialogs = std::vector<std::string>;

}

TEST_F(LevelManagerTest, EndsByTheRulesThatAreSwitchedOn)
{
    struct
    {
        bool LevelManager::*rule;
        std::function<void()> fulfil;
        const char* result;
    } cases[] = {
        {&LevelManager::GameOverWhenLivesIsZero, [&] { CurrentPlayer().SetLives(0); }, "lost"},
        {&LevelManager::GameOverWhenHealthIsZero, [&] { CurrentPlayer().SetHealth(0); }, "lost"},
        {&LevelManager::GameOverWhenTargetTimeReached, [&] { CurrentLevel().TimeTarget = 0.1f; }, "lost"},
        {&LevelManager::GameWonWhenAllStarsGot, [&] { CurrentLevel().SetStarsWon(7); }, "won"},
        {&LevelManager::GameWonWhenTargetScoreReached, [&] { CurrentLevel().SetScore(50); }, "won"},
        {&LevelManager::GameWonWhenTargetCoinsReached, [&] { CurrentLevel().SetCoins(50); }, "won"},
    };
    CurrentLevel().ScoreTarget = CurrentLevel().CoinTarget = 50;
    CurrentLevel().TimeTarget = 1000;
    for (auto& c : cases)
    {
        LevelManager& run = Run();
        run.*c.rule = true;
        Frames(5);
        EXPECT_TRUE(run.IsLevelRunning()) << c.result;
        c.fulfil();
        Seconds(0.3f);
        EXPECT_TRUE(run.IsLevelFinished);
        EXPECT_EQ(dialogs, Dialogs{c.result});
    }
    EXPECT_EQ(GameManager::Instance()->TimesLevelsPlayed, 6);

    // Stars that were there before win nothing.
    LevelManager& run = Run();
    run.GameWonWhenAllStarsGot = true;
    Frames(5);
    EXPECT_TRUE(run.IsLevelRunning());
    EXPECT_EQ(CurrentLevel().Score(), 0); // a new run starts from nothing
}

TEST_F(LevelManagerTest, PausingStopsTheLevelAndResumingRestoresItsSpeed)
{
    std::vector<std::string> asked;
    LevelManager::PauseRequested.Add(GameManager::Instance(),
                                     [&](bool window) { asked.push_back(window ? "window" : "sound only"); });
    LevelManager& run = Run();
    engine::time::Hold(engine::CreateObject("Hazard"), 0.5f);
    Frames(10);
    const float ran = run.SecondsRunning;
    EXPECT_NEAR(ran, 0.1f, 0.001f);
    run.PauseLevel();
    run.PauseLevel(true, 0.2f); // keeps the first pause
    Frames(10);
    EXPECT_EQ(run.SecondsRunning, ran);
    EXPECT_EQ(asked, (std::vector<std::string>{"window", "sound only"}));
    run.GameOver(true);
    EXPECT_FALSE(run.IsLevelFinished);
    run.ResumeLevel();
    EXPECT_EQ(engine::time::Scale(), 0.5f);

    run.PauseLevel();
    engine::Destroy(&run.Owner()); // the player leaves for the menu
    Frames(1);
    EXPECT_EQ(engine::time::Scale(), 0.5f);
    LevelManager& next = Run();

    next.GameOver(true, 0.2f);
    next.GameOver(false);
    EXPECT_TRUE(dialogs.empty());
    Seconds(0.5f);
    EXPECT_EQ(dialogs, Dialogs{"won"});
}
