#include "races/multiplayer_ai_spawner.h"

#include "core/state/cars.h"
#include "core/state/economy.h"
#include "core/state/run.h"
#include "framework/game/game_manager.h"
#include "races/ai_player.h"
#include "races/multiplayer_level.h"
#include "races/race_progress.h"
#include "races/rival_points.h"
#include "vehicle/characters/car_seats.h"

SCENE_FIELDS(MultiplayerAISpawner, Multiplayer_AIRoute, Multiplayer_AISettings, Multiplayer_VehicleSettings,
             AIWearingSeatBelt, PlaceHolderColor, VehicleSize)
SCENE_OPERATIONS(MultiplayerAISpawner, SpawnAICar, RewardSeatBeltPoints)

void MultiplayerAISpawner::SpawnAICar()
{
    // A race that was opened by itself had no matchmaking.
    const auto* race = dynamic_cast<MultiplayerLevel*>(framework::SelectedOf<Level>());
    if (!KRVGameConstants::OpponentCarPrefab && race)
        KRVGameConstants::OpponentCarPrefab = race->GetAIVehicle(KRVGameConstants::CurrentCar);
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
        copy.Add<RaceProgress>();
        const AIPlayer* rival = KRVGameConstants::currentAIPlayer;
        if (auto* seats = copy.Get<CarSeats>(); seats && rival) seats->driver = rival->Driver;
    });
    car.name = "Opponent";
    if (AIWearingSeatBelt) RewardSeatBeltPoints();
}

void MultiplayerAISpawner::RewardSeatBeltPoints() { EarnForRule(KRVGameConstants::SeatBeltPoints); }
