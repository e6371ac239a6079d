/*
 * Starts the older drive again or reloads whichever scene is active; the way to the level select
 * only gives an advert its chance and loads nothing itself.
 */
#include "older/levels/game_play.h"

#include "engine/core/field_types.h"
#include "services/ad_helper.h"

SCENE_FIELDS(GamePlay, pauseScreenPanel)
SCENE_OPERATIONS(GamePlay, PauseGame, ResumeGame, GameOverWin, GameOverLose, OpenLevelSelect, Retry)
SCENE_FIELDS(ResetLevel)
SCENE_OPERATIONS(ResetLevel, Reset)

void GamePlay::OpenLevelSelect()
{
    if (const auto adverts = KRVAdHelper::Instance()) adverts->CheckForInterstitial();
}

void GamePlay::Retry()
{
    OpenLevelSelect();
    scenes::Load("GamePlay");
}

void ResetLevel::Reset() { scenes::Load(scenes::Active()->name); }
