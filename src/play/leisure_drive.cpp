#include "play/leisure_drive.h"

#include "core/open_screens.h"
#include "engine/core/field_types.h"

SCENE_FIELDS(LeisureDrive, myCar)
SCENE_NEEDS(LeisureDrive, myCar)

void LeisureDrive::OnCreate()
{
    Newest::OnCreate();
    OpenScreens::Add(GameScreen::Level, *this);
    currentGameState = AllGameStates::INGAME;
    levelEnd = gameOver = false;
    levelBegan();
}
