#include "play/leisure_drive.h"

#include "core/open_screens.h"
#include "engine/core/field_types.h"
#include "vehicle/custom_player_controller.h"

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

// Whoever has wrecked his car or hit somebody drives on in a car as good as new.
void LeisureDrive::OnFrame()
{
    if (currentGameState != AllGameStates::GAMELOSE) return;
    currentGameState = AllGameStates::INGAME;
    currentDamage = maxDamage;
    if (auto* player = myCar->Get<CustomPlayerController>()) player->StartRoutine(player->ActivateCollisionDelay());
}
