// A group of levels, such as a chapter.
#pragma once

#include "framework/items/game_item_manager.h"

namespace framework
{

class World : public GameItem
{
    SCENE_CLASS(World)

public:
    static constexpr GameItemKind Kind{"World", "W", &GameConfiguration::WorldCounterConfiguration};
    World() : GameItem(Kind) {}

    std::shared_ptr<LevelGameItemManager> Levels; // none where the game numbers its levels without worlds
    int LevelStarCountTotal() const;              // won in all its levels
};

}
