#include "play/level/leisure_drive.h"

#include "core/open_screens.h"
#include "engine/core/field_types.h"
#include "garage/catalogue/packaged_car.h"
#include "vehicle/driving/custom_player_controller.h"

SCENE_FIELDS(LeisureDrive, myCar, start)

void LeisureDrive::OnCreate()
{
    Newest::OnCreate();
    if (start)
    {
        Object& car = Instantiate(PlayersCar(), start->Position(), start->Rotation());
        car.name = car.tag = "Player";
        myCar = car.Get<VehicleControl>();
    }
    OpenScreens::Add(GameScreen::Level, *this);
    currentGameState = AllGameStates::INGAME;
    engineStarted = true; // there is no key to turn
    levelEnd = gameOver = false;
    levelBegan();
}

// After a wreck, or after a person was hit, the drive goes on in a car as good as new.
void LeisureDrive::OnFrame()
{
    if (currentGameState != AllGameStates::GAMELOSE) return;
    currentGameState = AllGameStates::INGAME;
    currentDamage = maxDamage;
    if (auto* player = myCar->Get<CustomPlayerController>()) player->StartRoutine(player->ActivateCollisionDelay());
}
