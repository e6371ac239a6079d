#include "play/level/leisure_drive.h"

#include "core/open_screens.h"
#include "engine/core/field_types.h"
#include "framework/game/game_manager.h"
#include "framework/items/item_messages.h"
#include "framework/items/level_manager.h"
#include "garage/catalogue/packaged_car.h"
#include "vehicle/drive/level_sound.h"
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

void LeisureDrive::OnStart()
{
    GameManager::SafeAddListener<LevelPausedMessage>(this, &LeisureDrive::FollowPause);
    GameManager::SafeAddListener<LevelResumedMessage>(this, &LeisureDrive::FollowPause);
    FollowPause(); // the drive before may have been left in a pause
}

// The plain pause window of these scenes knows nothing of engines.
void LeisureDrive::FollowPause()
{
    const auto level = LevelManager::Instance();
    level_sound::muteEffects(level && level->IsLevelPaused);
}

// After a wreck, or after a person was hit, the drive goes on in a car as good as new.
void LeisureDrive::OnFrame()
{
    if (currentGameState != AllGameStates::GAMELOSE) return;
    currentGameState = AllGameStates::INGAME;
    currentDamage = maxDamage;
    if (auto* player = myCar->Get<CustomPlayerController>()) player->StartRoutine(player->ActivateCollisionDelay());
}
