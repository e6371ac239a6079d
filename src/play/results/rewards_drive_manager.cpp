#include "play/results/rewards_drive_manager.h"

#include "core/open_screens.h"
#include "core/state/drive_result.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "engine/core/scene.h"
#include "levels/level_data_manager.h"
#include "play/results/ways_on.h"

using namespace KRVGameConstants;

void RewardsDriveManager::OpenHome()
{
    scenes::Load(Main_Menu());
    results::CheckForInterstitial();
}

void RewardsDriveManager::NextLevel()
{
    levelFromSource = OpenScreens::Has(GameScreen::GameOver)  ? "rewards_levelend"
                      : OpenScreens::Has(GameScreen::Interim) ? "rewards_interim"
                                                              : "rewards_home";
    // After a lost level, or in the menu, the next one may still be closed.
    const bool hasJustWon = driveResult.Level_win_lose && levelFromSource != "rewards_home";
    const bool leadsOn = hasJustWon && chapterMode == ChapterMode::Career && levels::Next();
    chapterMode = ChapterMode::Career; // races and free drives ask for more than a car
    leadsOn ? levels::LoadNext() : LevelDataManager::Instance()->LoadNextLogicalLevel();
}
