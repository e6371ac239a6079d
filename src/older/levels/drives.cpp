#include "older/levels/drives.h"

#include "core/boot/loading_multiple_scenes.h"
#include "core/open_screens.h"
#include "core/state/neighbours.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "core/state/run.h"
#include "engine/core/log.h"
#include "engine/core/scene.h"
#include "framework/items/game_helper.h"
#include "garage/car_turn.h"
#include "levels/level_data_manager.h"
#include "older/levels/older_progress.h"
#include "play/results/ways_on.h"

using namespace KRVGameConstants;

namespace
{

// What one of these screens begins ends in this one again.
void EndHere(void (*begin)())
{
    const std::string end = scenes::Active()->name;
    begin();
    levels::ownEnd = end;
}

}

void older_drives::Begin(const std::string& end, int levelNoRelative, ChapterMode chapter)
{
    levels::Load(levelNoRelative, chapter);
    levels::ownEnd = end;
}

void older_drives::BeginFreeDrive(const std::string& end, int kind)
{
    constexpr int Night = 3;
    freeDrive = kind;
    freeDriveMode = kind == Night ? FreeDriveModes::Night : FreeDriveModes::Day;
    gameMode = GameMode::Open_World;
    chapterMode = ChapterMode::FreeDrive;
    isCurrentLevelTypeBonus = isCurrentLevelTypeControls = false;
    SelectLevel(ChapterMode::FreeDrive, static_cast<int>(freeDriveMode) + 1);
    LevelSceneToLoad = "Level_free";
    levels::ownEnd = end;
    LoadingMultipleScenes::LoadScenes({"Roadsign_City", LevelSceneToLoad});
}

void older_drives::End(Component& levelEnd)
{
    OpenScreens::Add(GameScreen::GameOver, levelEnd);
    if (drive::IsFree()) neighbours.FreeDriveLeft();
    results::FreeMemory();
    HandleAchievementUnlockingForDifficulty();
    levels::CheckForChapterUnlock();
    older_progress::CatchUp();
    car_turn::End(CarTurn::Tried);
    levels::ReadAhead();
}

bool older_drives::HasLostOften()
{
    LostLevelCount = LostLevelCount + 1;
    if (DynamicRetryCount == -1 || LostLevelCount < DynamicRetryCount) return false;
    log::Info("levelLoseCount {}", LostLevelCount.Get());
    LostLevelCount = -1;
    return true;
}

void older_drives::Next()
{
    if (GameHelper::IsCurrentLevelLastInWorld()) return results::OpenMenu();
    if (!levels::IsNextUnlocked()) GameHelper::ProcessCurrentLevelComplete();
    EndHere(&levels::LoadNext);
}

void older_drives::Again()
{
    if (gameMode == GameMode::Open_World && freeDrive > 0) return BeginFreeDrive(scenes::Active()->name, freeDrive);
    EndHere([] { levels::Restart(); });
}
