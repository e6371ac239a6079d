#include "framework/actions/play_conditions.h"

#include "framework/game/game_manager.h"
#include "framework/items/level.h"
#include "framework/items/player.h"

namespace framework
{

SCENE_FIELDS(GameConditionGameIsUnlocked)
SCENE_FIELDS(GameConditionLevelUnlocked)
SCENE_FIELDS(GameConditionLevelCoins)
SCENE_FIELDS(GameConditionLevelScore)
SCENE_FIELDS(GameConditionPlayerCoins)
SCENE_FIELDS(GameConditionPlayerScore)
SCENE_FIELDS(GameConditionPlayerLives)
SCENE_FIELDS(GameConditionPlayerHealth)
SCENE_FIELDS(GameConditionBool, Value)
SCENE_FIELDS(GameConditionInt, Comparison, Value)
SCENE_FIELDS(GameConditionFloat, Comparison, Value)

bool GameConditionGameIsUnlocked::Evaluate()
{
    return GameManager::IsActive() && GameManager::Instance()->IsUnlocked() == Value;
}

bool GameConditionLevelUnlocked::Evaluate()
{
    const Level* level = SelectedOf<Level>();
    return level && level->IsUnlocked == Value;
}

bool GameConditionLevelCoins::Evaluate()
{
    const Level* level = SelectedOf<Level>();
    return level && Holds(level->Coins());
}

bool GameConditionLevelScore::Evaluate()
{
    const Level* level = SelectedOf<Level>();
    return level && Holds(level->Score());
}

bool GameConditionPlayerCoins::Evaluate()
{
    const Player* player = SelectedOf<Player>();
    return player && Holds(player->Coins());
}

bool GameConditionPlayerScore::Evaluate()
{
    const Player* player = SelectedOf<Player>();
    return player && Holds(player->Score());
}

bool GameConditionPlayerLives::Evaluate()
{
    const Player* player = SelectedOf<Player>();
    return player && Holds(player->Lives());
}

bool GameConditionPlayerHealth::Evaluate()
{
    const Player* player = SelectedOf<Player>();
    return player && Holds(player->Health());
}

}
