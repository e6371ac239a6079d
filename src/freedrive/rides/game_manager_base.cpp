#include "freedrive/rides/game_manager_base.h"

#include "core/services/event_manager.h"
#include "engine/core/field_types.h"
#include "freedrive/places/free_drive_point_manager.h"
#include "vehicle/drive/driving_hud.h"
#include "vehicle/drive/level_sound.h"
#include "vehicle/driving/vehicle_control.h"

SCENE_FIELDS(GameManagerBase, RandomPoinList, NewPlayerSystem)
SCENE_OPERATIONS(GameManagerBase, InitGame, ContinueGame, NextGame, ReTryGame, RePlayGame, ReTryGameWithNewCar, WinGame,
                 PauseGame, ResumeGame, ReStoreFullHealth, ResetCarPoint, ReSetCar, ReStartCarPoint)

void GameManagerBase::OnStart()
{
    GameEvent::ContinueGame.Add(this, &GameManagerBase::ContinueGame);
    GameEvent::NextGame.Add(this, &GameManagerBase::NextGame);
    GameEvent::ReTryGame.Add(this, &GameManagerBase::ReTryGame);
    GameEvent::RePlayGame.Add(this, &GameManagerBase::RePlayGame);
    GameEvent::ReTryGameWithNewCar.Add(this, &GameManagerBase::ReTryGameWithNewCar);
    GameEvent::PauseGame.Add(this, &GameManagerBase::PauseGame);
    GameEvent::ResumeGame.Add(this, &GameManagerBase::ResumeGame);
    InitGame();
}

void GameManagerBase::InitGame() { CurrentGameState = AllGameStates::INGAME; }
void GameManagerBase::ContinueGame() { level_sound::muteEffects(false); }
void GameManagerBase::PauseGame() { Car().StopVehicle(); }
void GameManagerBase::ResumeGame() { Car().StartVehicle(); }

void GameManagerBase::NextGame()
{
    CurrentGameState = AllGameStates::INGAME;
    Car().StartVehicle();
    level_sound::muteEffects(false);
}

// Whoever gets in again needs a car that stands.
void GameManagerBase::PlayAgain()
{
    ReStoreFullHealth();
    CurrentGameState = AllGameStates::INGAME;
    level_sound::muteEffects(false);
    Car().StopVehicle();
}

void GameManagerBase::ReTryGame() { PlayAgain(); }
void GameManagerBase::RePlayGame() { PlayAgain(); }
void GameManagerBase::ReTryGameWithNewCar() { PlayAgain(); }

void GameManagerBase::WinGame()
{
    CurrentGameState = AllGameStates::GAMEWIN;
    CurrentGameManager.CalculateStar();
    CurrentGameManager.CalculateReward();
}

void GameManagerBase::ReStoreFullHealth() const
{
    const auto level = LevelController::Instance();
    level->currentDamage = level->maxDamage;
    if (const auto hud = DrivingHud::Instance()) hud->UpdateDamage();
}

void GameManagerBase::ResetCarPoint() const
{
    const auto places = FreeDrivePointManager::Instance();
    if (!places || !places->PickUpPoint) return;
    Object& car = Car().Owner();
    const Vector3 bay = places->PickUpPoint->Owner().Position();
    car.SetPosition({bay.x, car.Position().y, bay.z});
}
