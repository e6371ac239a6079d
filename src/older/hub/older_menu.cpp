#include "older/hub/older_menu.h"

#include "core/state/game_constants.h"
#include "economy/score_manager.h"
#include "engine/core/field_types.h"
#include "engine/core/log.h"

SCENE_FIELDS(OlderMenu, coinBalance)
SCENE_OPERATIONS(OlderMenu, OpenStore, OpenSettings, StartSceneCo)

// The player may come from a drive that stood still.
void OlderMenu::OnStart()
{
    GameConstants::fromScreen = std::exchange(last, Owner().Scene()->name);
    if (scenes::IsLoaded("Pause")) scenes::Unload("Pause");
    OlderMenu::OnFrame();
}

void OlderMenu::OnFrame()
{
    if (coinBalance) coinBalance->SetText(ScoreManager::GetCoinBalance());
}

Routine OlderMenu::StartSceneCo(std::string levelno)
{
    log::Info("levelno {}", levelno);
    co_await Seconds(Moment);
    scenes::Add(levelno);
}

Routine OlderMenu::LoadSoon(std::string scene)
{
    co_await Seconds(Moment);
    scenes::Load(scene);
}

void OlderMenu::ShowLoading()
{
    if (!scenes::IsLoaded("Loading")) scenes::Add("Loading");
}
