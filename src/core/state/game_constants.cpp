#include "core/state/game_constants.h"

#include "engine/core/field_types.h"

SCENE_FIELDS(GameConstants, currentScene)
