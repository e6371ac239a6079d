#include "levels/select_world.h"

#include "core/state/progress.h"
#include "core/state/run.h"
#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/core/scene.h"
#include "framework/game/game_manager.h"

SCENE_FIELDS(SelectWorld, world, level)

void SelectWorld::OnCreate()
{
    const auto game = GameManager::Instance();
    game->SelectWorld(world);
    if (level <= 0) return;
    game->Levels->SetSelected(level);
    if (!game->Levels->Selected())
    {
        const auto numbers = KRVGameConstants::LevelNumbers(static_cast<ChapterMode>(world - 1));
        return log::Error("{}: world {} has no level {}, only {} to {}", Owner().Path(), world, level, numbers.Min,
                          numbers.Max);
    }
    if (scenes::All().size() <= 1) BringCity(); // an author has begun the level by itself
}

void SelectWorld::BringCity() const
{
    const Level* selected = SelectedOf<Level>();
    if (!selected) return;
    KRVGameConstants::gameMode = selected->mode;
    KRVGameConstants::chapterMode = static_cast<ChapterMode>(world - 1);
    for (const std::string& part : KRVGameConstants::CityPartsToLoad())
        if (part != KRVGameConstants::LevelSceneToLoad && !scenes::IsLoaded(part)) scenes::Add(part);
}
