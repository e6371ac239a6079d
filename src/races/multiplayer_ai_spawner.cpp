#include "races/multiplayer_ai_spawner.h"

#include "core/state/cars.h"
#include "core/state/economy.h"
#include "races/rival_points.h"

SCENE_FIELDS(MultiplayerAISpawner, Multiplayer_AIRoute, Multiplayer_AISettings, Multiplayer_VehicleSettings,
             AIWearingSeatBelt, PlaceHolderColor, VehicleSize)
SCENE_OPERATIONS(MultiplayerAISpawner, SpawnAICar, RewardSeatBeltPoints)

void MultiplayerAISpawner::SpawnAICar()
{
    if (!KRVGameConstants::OpponentCarPrefab) return;
    // It wakes with all that it needs.
    Object& car = Instantiate(*KRVGameConstants::OpponentCarPrefab, nullptr, [this](Object& copy) {
        copy.SetActive(true);
        copy.SetPlace(Owner().Position(), Owner().Rotation());
        SpawnedAICar = copy.Get<OpponentDriver>();
        if (!SpawnedAICar) SpawnedAICar = copy.Add<OpponentDriver>();
        SpawnedAICar->waypointsContainer = Multiplayer_AIRoute;
        SpawnedAICar->settings = Multiplayer_AISettings;
        SpawnedAICar->vehicle = Multiplayer_VehicleSettings;
    });
    car.name = "Opponent";
    if (AIWearingSeatBelt) RewardSeatBeltPoints();
}

void MultiplayerAISpawner::RewardSeatBeltPoints() { EarnForRule(KRVGameConstants::SeatBeltPoints); }
