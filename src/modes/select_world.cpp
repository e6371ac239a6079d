#include "modes/select_world.h"

#include "engine/core/field_types.h"
#include "framework/game/game_manager.h"

SCENE_FIELDS(SelectWorld, world)

void SelectWorld::OnCreate() { GameManager::Instance()->SelectWorld(world); }
