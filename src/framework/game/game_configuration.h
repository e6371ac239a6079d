// Which counters each kind of game item has. The game ships it as the resource "GameConfiguration".
#pragma once

#include "engine/core/assets.h"
#include "framework/items/counter.h"

#include <vector>

namespace framework
{

class GameConfiguration : public DataAsset
{
    SCENE_CLASS(GameConfiguration)

public:
    enum class GameItemType { Character, Level, Player, World };

    // A fresh one has the counters that the framework itself looks for.
    GameConfiguration();
    std::vector<CounterConfiguration> DefaultGameItemCounterConfiguration, CharacterCounterConfiguration,
        LevelCounterConfiguration, PlayerCounterConfiguration, WorldCounterConfiguration;

    // The game's own, or a fresh one where it ships none.
    static GameConfiguration& Instance();
    // Looks for it again, such as for another identifier base; keeps the old one where there is none.
    static void ReloadSingletonGameConfiguration();
};

}
