// A way to play on the level's road. It hears what GameEvent tells of the running game, and a mode adds what is its own:
// FreeDriveGameManager is the one that exists.
#pragma once

#include "framework/game/newest.h"
#include "freedrive/rides/free_drive_reward.h"
#include "vehicle/drive/level_controller.h"

class GameManagerBase : public Newest<GameManagerBase>
{
    COMPONENT(GameManagerBase)

public:
    std::vector<Ref<Object>> RandomPoinList; // for scenes that keep places or a tutorial of their own here
    Ref<Object> NewPlayerSystem;

    AllGameStates CurrentGameState = AllGameStates::WAITING; // of the mode: INGAME or GAMEWIN; the level has its own
    GameManagerModel CurrentGameManager;                     // what a ride brings

    virtual void InitGame();
    virtual void ContinueGame();
    virtual void NextGame();
    virtual void ReTryGame();
    virtual void RePlayGame();
    virtual void ReTryGameWithNewCar();
    virtual void WinGame();
    virtual void PauseGame();
    virtual void ResumeGame();

    void ReStoreFullHealth() const;
    void ResetCarPoint() const;     // the car moves to the middle of the passenger's bay
    void ReSetCar() const {}        // whoever asks for the player's car finds the new one
    void ReStartCarPoint() const {} // and whoever gets in, its doors

protected:
    void OnStart() override;

    static VehicleControl& Car() { return *LevelController::Instance()->myCar; }

private:
    void PlayAgain();
};
