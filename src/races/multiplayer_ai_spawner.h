// Brings the opponent into a race: the chosen car, on the way that the race has for it.
#pragma once

#include "framework/game/newest.h"
#include "races/opponent_driver.h"

class MultiplayerAISpawner : public Newest<MultiplayerAISpawner>
{
    COMPONENT(MultiplayerAISpawner)

public:
    Ref<WaypointsContainer> Multiplayer_AIRoute;
    OpponentSettings Multiplayer_AISettings;
    OpponentVehicle Multiplayer_VehicleSettings;
    bool AIWearingSeatBelt = false; // which earns points at the start
    Ref<OpponentDriver> SpawnedAICar;

    // The room that the car takes at the start, for tools that show it.
    Color PlaceHolderColor;
    Vector3 VehicleSize{1.8f, 1.5f, 4.4f};

    void SpawnAICar();
    void RewardSeatBeltPoints();

private:
    void OnStart() override { SpawnAICar(); }
};
