#include "modes/select_world.h"

#include "engine/core/field_types.h"
#include "framework/game/game_manager.h"

SCENE_FIELDS(SelectWorld, world, level)

void SelectWorld::OnCreate()
{
    const auto game = GameManager::Instance();
    game->SelectWorld(world);
    if (level > 0) game->Levels->SetSelected(level);
}
