#include "core/state/run.h"

#include "engine/core/runtime.h"

BEFORE_FIRST_SCENE([] {
    KRVGameConstants::driveResult = {};
    KRVGameConstants::LevelSceneToLoad = "Level_1";
})
