#include "framework/items/world.h"

#include "framework/items/level.h"

SCENE_FIELDS(World)

int framework::World::LevelStarCountTotal() const
{
    int total = 0;
    if (Levels)
        for (auto& level : Levels->Items) total += level->StarsWonCount();
    return total;
}
