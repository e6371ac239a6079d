#include "play/hud/in_game_hud.h"

#include "core/state/city_level.h"
#include "core/state/neighbours.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "engine/core/assets.h"
#include "engine/core/time.h"
#include "play/hud/ui_manager.h"
#include "play/kinds/drive_kind.h"
#include "play/level/game_play_manager.h"
#include "vehicle/cameras/cinematic_camera.h"
#include "vehicle/drive/level_sound.h"

using namespace KRVGameConstants;

SCENE_FIELDS(InGameHUD, allPages, levelNumber, OkButton, OkButtonImage, ProgressBarImage)
SCENE_NEEDS(InGameHUD, levelNumber, OkButton, OkButtonImage, ProgressBarImage)
SCENE_OPERATIONS(InGameHUD, NextPage, OpenLevelSelect)

void InGameHUD::OnStart()
{
    ShowPage();
    LevelReady(false);
    if (const auto level = GamePlayManager::Instance()) level->WhenCarIsThere(this, [this] { LevelReady(true); });
    const int number = CurrentLevelNumber();
    levelNumber->SetText(GlobalLocalisation::FormatText("Loading.LevelNumber.Text", {number}));
    levelNumber->Owner().Parent()->SetActive(ThisDrive().isLesson);
    level_sound::muteEffects(true);
    shown();
}

void InGameHUD::OnDestroy()
{
    resources::UnloadUnused();
    Newest::OnDestroy();
}

void InGameHUD::LevelReady(bool isReady)
{
    OkButtonImage->SetActive(isReady);
    ProgressBarImage->SetActive(!isReady);
    OkButton->SetInteractable(isReady);
}

void InGameHUD::ShowPage()
{
    for (size_t i = 0; i < allPages.size(); ++i) allPages[i]->SetActive(i == pageCounter);
}

void InGameHUD::NextPage()
{
    ++pageCounter;
    ShowPage();
    if (pageCounter == allPages.size()) BeginLevel();
}

void InGameHUD::BeginLevel()
{
    level_sound::muteEffects(false);
    levelStartTime = time::Now();
    ThisDrive().Introduced(*GamePlayManager::Instance());
    if (const auto film = CarCameraSystem_Cenimatic::Instance()) film->Play();
    read();
    Destroy(&Owner());
}

// A race has been paid for: it asks first.
void InGameHUD::OpenLevelSelect()
{
    const auto hud = UIManager::Instance();
    if (currentRaceModeData && hud) return hud->Pause();
    neighbours.OpenMenuTab(chapterMode);
}
