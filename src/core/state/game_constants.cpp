#include "core/state/game_constants.h"

#include "core/state/run.h"
#include "engine/core/field_types.h"
#include "engine/core/runtime.h"

SCENE_FIELDS(GameConstants, currentScene)
BEFORE_FIRST_SCENE([] { KRVGameConstants::LevelSceneToLoad = "Level_1"; })
