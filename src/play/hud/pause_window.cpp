#include "play/hud/pause_window.h"

#include "core/state/neighbours.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "core/state/run.h"
#include "engine/core/scene.h"
#include "framework/dialogs/dialog_manager.h"
#include "framework/game/game_manager.h"
#include "framework/items/level_manager.h"
#include "levels/level_data_manager.h"
#include "play/hud/ui_manager.h"
#include "play/kinds/drive_kind.h"
#include "play/level/end_level_event.h"
#include "play/level/game_play_manager.h"
#include "play/results/ways_on.h"
#include "rules/instructor/tutorials.h"
#include "services/ad_helper.h"
#include "services/firebase_events_manager.h"
#include "vehicle/drive/level_sound.h"

using namespace KRVGameConstants;

SCENE_FIELDS(YVBPauseWindow, LevelScene, RestartButton, ExitLabel)
SCENE_NEEDS(YVBPauseWindow, RestartButton, ExitLabel)
SCENE_OPERATIONS(YVBPauseWindow, LoadLevel, OpenGarage, OpenMenu, GarageEvents)

namespace
{
void LeaveCity(const char* reason)
{
    ThisDrive().Left();
    CountAbandonedRide(reason);
}
}

void YVBPauseWindow::Show()
{
    KRVAdHelper::ToggleBanner(false);
    PauseWindow::Show();
    level_sound::muteEffects(true);
    const bool isEndless = ThisDrive().isEndless;
    RestartButton->SetActive(!isEndless);
    ExitLabel->Key = isEndless ? "RideLost.End" : "PauseWindow.ExitLevel";
    ExitLabel->Localise();
    const auto hud = UIManager::Instance();
    couldDrive = hud && hud->onScreenUIPanel->IsActive();
    if (hud) hud->HideOnScreenUI();
    if (const auto tips = NightTutorial::Instance()) tips->Hide();
}

void YVBPauseWindow::Resume()
{
    level_sound::muteEffects(false);
    if (IsInGameBannerOn() == 1) KRVAdHelper::ToggleBanner(true);
    PauseWindow::Resume();
    const auto hud = UIManager::Instance();
    if (!hud) return;
    hud->UpdateDrive(); // the controls may have been changed
    hud->Accelerator(0);
    hud->Brake(0);
    if (couldDrive) hud->ShowOnScreenUI();
}

void YVBPauseWindow::Restart()
{
    if (!levels::Restart()) return;
    levelFromSource = "replay_pause";
    restarted();
}

void YVBPauseWindow::ExitLevel()
{
    if (const auto level = GamePlayManager::Instance(); level && ThisDrive().isEndless)
    {
        CountAbandonedRide("pause_home");
        PauseWindow::ExitLevel();
        return level->EndFreeDrive();
    }
    leaving();
    PauseWindow::ExitLevel();
    LeaveCity("pause_home");
    results::OpenLevelSelect();
    if (ThisDrive().isLesson && OlderHub.empty()) scenes::Add("Level_Select"); // lies over the menu
}

void YVBPauseWindow::OpenGarage() { Leave(&YVBPauseWindow::LeaveForGarage); }

void YVBPauseWindow::OpenMenu() { Leave(&YVBPauseWindow::ExitLevel); }

void YVBPauseWindow::Leave(void (YVBPauseWindow::*way)())
{
    const char* question = ThisDrive().AsksBeforeLeaving();
    if (!question) return (this->*way)();
    const std::string left = question;
    const auto answered = [this, way](framework::DialogInstance& dialog) {
        if (dialog.DialogResult == DialogResultType::Yes) (this->*way)();
    };
    DialogManager::Show("", {.TitleKey = left + ".Title",
                             .TextKey = left + ".Text",
                             .DoneCallback = {this, answered},
                             .Buttons = DialogButtonsType::YesNo});
}

void YVBPauseWindow::LeaveForGarage()
{
    garageSource = "pause_screen";
    KRVFirebaseEventsManager::TapScreenButton("garage", garageSource);
    GarageEvents();
    GameManager::LoadSceneWithTransitions(SceneName::GARAGE);
}

void YVBPauseWindow::GarageEvents() { LeaveCity("pause_garage"); }

void YVBPauseWindow::LoadLevel() { StartRoutine(LoadLevelSoon()); }

Routine YVBPauseWindow::LoadLevelSoon()
{
    co_await RealSeconds(0.1f); // the game stands still
    PauseWindow::Restart();
    if (const auto* level = LevelManager::Level()) scenes::Add(FormatText(LevelScene, {level->Number}));
}
