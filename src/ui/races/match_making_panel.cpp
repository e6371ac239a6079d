#include "ui/races/match_making_panel.h"

#include "core/state/cars.h"
#include "core/state/device.h"
#include "core/state/neighbours.h"
#include "core/state/run.h"
#include "engine/core/field_types.h"
#include "framework/dialogs/dialog_instance.h"
#include "framework/game/game_manager.h"
#include "garage/catalogue/packaged_car.h"
#include "levels/level_data_manager.h"
#include "races/ai_player.h"
#include "races/multiplayer_ai_color_switch.h"
#include "races/multiplayer_level.h"

using namespace KRVGameConstants;

SCENE_FIELDS(MatchMakingPanel, PlayerName, AIName, PlayerFlag, AIFlag, PlayerCarSpawnPoint, AICarSpawnPoint,
             LevelLoadDelay)
SCENE_NEEDS(MatchMakingPanel, AIName, PlayerFlag, AIFlag, PlayerCarSpawnPoint, AICarSpawnPoint)
SCENE_OPERATIONS(MatchMakingPanel, LoadLevelWithDelay, LoadLevel)

void MatchMakingPanel::OnCreate()
{
    SetPlayerStats();
    SetAIStats();
    // Only the missing network speaks here. There will be no race.
    DialogInstance::ClosedWithOk.Add(this, [] { neighbours.OpenMenuTab(ChapterMode::Challenge); });
}

void MatchMakingPanel::SetPlayerStats()
{
    PlayerCarSpawnPoint->InstantiateVehiclePrefab(AtHand(CurrentCar).id, [this](Object&) {
        PlayerFlag->sprite = CurrentFlag();
        CarIsThere();
    });
}

void MatchMakingPanel::SetAIStats()
{
    const auto* race = dynamic_cast<MultiplayerLevel*>(SelectedOf<Level>());
    OpponentCarPrefab = race ? race->GetAIVehicle(AtHand(CurrentCar).id) : nullptr;
    MultiplayerAiColorSwitch::SetRandomColor();
    AICarSpawnPoint->InstantiateVehiclePrefab(OpponentCar(), [this](Object& car) {
        MultiplayerAiColorSwitch::DressShown(car);
        if (auto* names = resources::Load<AINamesData>("AINamesData")) currentAIPlayer = names->GetRandomAIPlayer();
        if (currentAIPlayer)
        {
            AIFlag->sprite = currentAIPlayer->Flag;
            AIName->SetText(currentAIPlayer->Name());
        }
        CarIsThere();
    });
}

void MatchMakingPanel::CarIsThere()
{
    if (++cars == 2) LoadLevelWithDelay();
}

void MatchMakingPanel::LoadLevelWithDelay() { CallLater("LoadLevel", LevelLoadDelay); }

void MatchMakingPanel::LoadLevel()
{
    if (const auto levels = LevelDataManager::Instance()) levels->LoadCurrentSelectedLevel();
}
