// The items that the game ships.

#include "economy/score_manager.h"
#include "engine/storage/preferences.h"
#include "engine/ui/interface.h"
#include "engine/ui/text.h"
#include "framework/buttons/level_button.h"
#include "framework/game/game_manager.h"
#include "framework/items/game_helper.h"
#include "framework/items/level.h"
#include "framework/items/player.h"
#include "framework/items/world.h"
#include "support/engine_test.h"

using namespace framework;

class ShippedItems : public EngineTest
{
};

TEST_F(ShippedItems, MakeACompleteGame)
{
    engine::log::Capture log;
    auto* manager = engine::resources::Load<engine::Object>("GameManager");
    ASSERT_TRUE(manager);
    engine::Instantiate(*manager);
    GameManager& game = *GameManager::Instance();

    std::vector<int> starts;
    int levels = 0;
    for (auto& world : game.Worlds->Items)
        for (auto& level : world->Levels->Items)
        {
            ++levels;
            EXPECT_FALSE(level->UnlockWithCoins) << level->Number << " has no resource";
            if (level->IsUnlocked) starts.push_back(level->Number);
        }
    EXPECT_EQ(levels, 202);
    EXPECT_EQ(starts, (std::vector<int>{1, 201, 202}));
    EXPECT_TRUE(game.Worlds->Selected()->IsUnlocked);

    for (const char* counter : {"Coins", "BluePrints", "Keys", "AIPoints", "PlayerPoints", "Stars", "DistanceDriven"})
        EXPECT_TRUE(game.GetPlayer()->GetCounter(counter));
    EXPECT_TRUE(game.GetPlayer()->Variables.GetString("PlayerName"));
    EXPECT_TRUE(game.Variables.GetInt("CampusDifficulty"));
    EXPECT_TRUE(game.BackGroundAudioSource);
    EXPECT_EQ(game.EffectAudioSources.size(), 2u);
    for (auto& line : log.Lines()) EXPECT_LT(line.level, engine::log::Level::Warning) << line.text;
}

// The game once had a fourth world, with levels from 301 on.
TEST_F(ShippedItems, LeadWhoeverPlayedWhatIsGoneToTheCareer)
{
    engine::preferences::SetInt("P0.SelectedWorld", 4);
    engine::preferences::SetInt("P0.SelectedLevel", 301);
    engine::preferences::SetInt("P0.L2.IsU", 1);
    engine::log::Capture log;
    engine::scenes::Load("Main_Menu_Day");
    Seconds(0.5f);
    EXPECT_EQ(SelectedOf<World>()->Number, 1);
    EXPECT_EQ(SelectedOf<Level>()->Number, 1);
    EXPECT_TRUE(engine::ui::Press("Novice"));
    Seconds(0.5f);
    EXPECT_TRUE(engine::ui::Press("Level_2"));
    Seconds(0.5f);
    EXPECT_EQ(engine::preferences::GetInt("P0.SelectedLevel"), 2);
    for (auto& line : log.Lines()) EXPECT_LT(line.level, engine::log::Level::Warning) << line.text;
}

TEST_F(ShippedItems, NameTheNewestLessonAsTheNextAlsoAfterAnOldOne)
{
    engine::scenes::Load("Level_Select");
    Seconds(0.5f);
    for (int lesson = 2; lesson <= 5; ++lesson) ManagerOf<Level>()->GetItem(lesson)->IsUnlocked = true;
    GameManager::Instance()->Levels->SetSelected(2);
    GameHelper::ProcessCurrentLevelComplete();
    engine::scenes::Load("Level_Select");
    Seconds(0.5f);
    EXPECT_EQ(engine::FindObject("/Menu/Next/Number")->Get<engine::Text>()->text, "5");
}

TEST_F(ShippedItems, ThatAreBoughtStayBought)
{
    engine::scenes::Load("Level_Select");
    Seconds(0.5f);
    Level& level = *ManagerOf<Level>()->GetItem(2);
    level.UnlockWithCoins = true;
    level.ValueToUnlock = 15;
    engine::FindObject("/Menu/Levels/Content/Level_2")->Get<LevelButton>()->ClickToUnlock = true;
    const auto buy = [&](const char* answer) {
        EXPECT_TRUE(engine::ui::Press("Level_2"));
        Seconds(0.5f);
        EXPECT_TRUE(engine::ui::Shows(answer));
        EXPECT_TRUE(engine::ui::Press("OkButton"));
        Seconds(0.5f);
    };
    ScoreManager::SetCoinBalance(14);
    buy("You don't have enough coins.");
    EXPECT_FALSE(level.IsUnlocked);
    ScoreManager::SetCoinBalance(20);
    buy("Turn signals is unlocked");

    Restart();
    engine::scenes::Load("Level_Select");
    Seconds(0.5f);
    EXPECT_TRUE(ManagerOf<Level>()->GetItem(2)->IsUnlocked);
    EXPECT_EQ(ScoreManager::GetCoinBalance(), 5);
}
