#include "framework/items/world.h"

#include "framework/items/level.h"

int framework::World::LevelStarCountTotal() const
{
    int total = 0;
    if (Levels)
        for (auto& level : Levels->Items) total += level->StarsWonCount();
    return total;
}
