// Before each race: the player's car, and the opponent with its own.
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "garage/catalogue/car_spawner.h"

class MultiplayerLevel;

class MatchMakingPanel : public Component
{
    COMPONENT(MatchMakingPanel)

public:
    Ref<Text> PlayerName, AIName;
    Ref<Image> PlayerFlag, AIFlag;
    Ref<InstantiateVehicle> PlayerCarSpawnPoint, AICarSpawnPoint;
    float LevelLoadDelay = 3; // seconds, for the player to see the opponent

    void LoadLevelWithDelay();
    void LoadLevel();

private:
    void OnCreate() override;
    void SetPlayerStats();
    void SetAIStats();
    void CarIsThere();

    int cars = 0; // that stand there
};
