#include "framework/game/game_configuration.h"

#include "engine/core/field_types.h"
#include "framework/game/game_manager.h"

namespace framework
{

SCENE_FIELDS(GameConfiguration, DefaultGameItemCounterConfiguration, CharacterCounterConfiguration,
             LevelCounterConfiguration, PlayerCounterConfiguration, WorldCounterConfiguration)

namespace
{
Ref<GameConfiguration> instance;
}

GameConfiguration::GameConfiguration()
{
    using enum CounterConfiguration::SaveType;
    using enum CounterConfiguration::CounterTypeEnum;
    const CounterConfiguration coins{.Name = "Coins"}, score{.Name = "Score"};
    DefaultGameItemCounterConfiguration = CharacterCounterConfiguration = WorldCounterConfiguration = {coins, score};
    LevelCounterConfiguration = {coins, score, {.Name = "Progress", .CounterType = Float, .FloatMaximum = 1}};
    PlayerCounterConfiguration = {
        {.Name = "Coins", .Save = Always},
        {.Name = "Score", .Save = Always},
        {.Name = "Lives", .IntDefault = 3, .Save = Always},
        {.Name = "Health", .CounterType = Float, .FloatMaximum = 1, .FloatDefault = 1, .Save = Always},
    };
}

GameConfiguration& GameConfiguration::Instance()
{
    if (!instance) ReloadSingletonGameConfiguration();
    static GameConfiguration fresh;
    if (!instance) instance = fresh;
    return *instance;
}

void GameConfiguration::ReloadSingletonGameConfiguration()
{
    if (auto* found = GameManager::LoadResource<GameConfiguration>("GameConfiguration")) instance = found;
}

}
