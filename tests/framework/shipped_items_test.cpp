// The items that the game ships.

#include "framework/game/game_manager.h"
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
            EXPECT_FALSE(level->Number < 300 && level->UnlockWithCoins) << level->Number << " has no resource";
            if (level->IsUnlocked) starts.push_back(level->Number);
        }
    EXPECT_EQ(levels, 210);
    EXPECT_EQ(starts, (std::vector<int>{1, 201, 202, 301}));
    EXPECT_TRUE(game.Worlds->Selected()->IsUnlocked);

    for (const char* counter : {"Coins", "BluePrints", "Keys", "AIPoints", "PlayerPoints", "Stars", "DistanceDriven"})
        EXPECT_TRUE(game.GetPlayer()->GetCounter(counter));
    EXPECT_TRUE(game.GetPlayer()->Variables.GetString("PlayerName"));
    EXPECT_TRUE(game.Variables.GetInt("CampusDifficulty"));
    EXPECT_TRUE(game.BackGroundAudioSource);
    EXPECT_EQ(game.EffectAudioSources.size(), 2u);
    for (auto& line : log.Lines()) EXPECT_LT(line.level, engine::log::Level::Warning) << line.text;
}
