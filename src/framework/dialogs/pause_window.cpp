#include "framework/dialogs/pause_window.h"

#include "engine/core/runtime.h"
#include "engine/core/scene.h"
#include "engine/core/time.h"
#include "framework/dialogs/settings.h"
#include "framework/game/game_manager.h"
#include "framework/items/level_manager.h"
#include "framework/utilities/game_object_helper.h"
#include "platform/analytics.h"

namespace framework
{

SCENE_FIELDS(PauseWindow, AlwaysResetTimeScale, ShowRestart, ShowOptions, ShowExitLevel, ShowQuit, ExitLevelScene)
SCENE_OPERATIONS(PauseWindow, Show, Resume, Restart, Options, ExitLevel, Quit)

namespace
{
void CountTap(const char* button)
{
    platform::Analytics().Log("tap_screen_button", {{"source", "pause_screen"}, {"button_name", button}});
}
}

void PauseWindow::GameSetup()
{
    DialogInstance = Get<framework::DialogInstance>();
    LevelManager::PauseRequested.Add(this, [this](bool showDialog) {
        if (showDialog) Show();
    });
}

void PauseWindow::Show()
{
    auto show = [this](std::string_view child, bool shown) {
        if (auto* object = GameObjectHelper::GetChildNamedGameObject(Owner(), child, true)) object->SetActive(shown);
    };
    show("Restart", ShowRestart);
    show("Options", ShowOptions);
    show("ExitLevel", ShowExitLevel);
    show("Quit", ShowQuit);
    if (DialogInstance) DialogInstance->Show();
}

void PauseWindow::Resume()
{
    CountTap("resume");
    if (LevelManager* level = LevelManager::Instance()) level->ResumeLevel();
    if (DialogInstance) DialogInstance->Done();
}

void PauseWindow::ResetTimeScale() const
{
    if (LevelManager* level = LevelManager::Instance(); level && AlwaysResetTimeScale) time::Release(*level);
}

void PauseWindow::Restart()
{
    ResetTimeScale();
    CountTap("replay");
    scenes::Load(scenes::Active()->name);
}

void PauseWindow::Options() { Settings::Open(); }

void PauseWindow::ExitLevel()
{
    ResetTimeScale();
    resources::UnloadUnused();
    CountTap("level_select");
    if (!ExitLevelScene.empty()) GameManager::LoadSceneWithTransitions(ExitLevelScene);
}

void PauseWindow::Quit() { Runtime::Get().Quit(); }

}
