#include "play/game_play_manager.h"

#include "core/open_screens.h"
#include "engine/core/field_types.h"

SCENE_FIELDS(GamePlayManager, myCar)
SCENE_NEEDS(GamePlayManager, myCar)

void GamePlayManager::OnCreate()
{
    Newest::OnCreate();
    OpenScreens::Add(GameScreen::Level, *this);
    levelBegan();
}
