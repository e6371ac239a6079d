#include "modes/select_world.h"

#include "engine/core/field_types.h"
#include "framework/game/game_manager.h"
#include "framework/items/world.h"

SCENE_FIELDS(SelectWorld, world)

void SelectWorld::OnCreate()
{
    const auto game = GameManager::Instance();
    game->Worlds->SetSelected(world);
    if (const World* chapter = game->Worlds->Selected()) game->Levels = chapter->Levels;
}
