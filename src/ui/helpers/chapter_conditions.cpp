#include "ui/helpers/chapter_conditions.h"

#include "core/state/progress.h"
#include "levels/chapters.h"

SCENE_FIELDS(EnableOnChapterSelected, ConditionMetGameObject, ConditionNotMetGameObject, gameModeToCheck)
SCENE_FIELDS(EnableOnChapterUnlocked, ConditionMetGameObject, ConditionNotMetGameObject, gameModeToCheck)
SCENE_FIELDS(ChapterCondition, chapter, format)

namespace
{
const World* WorldOfChapter(ChapterMode chapter)
{
    const auto* worlds = ManagerOf<World>();
    return worlds ? worlds->GetItem(static_cast<int>(chapter) + 1) : nullptr;
}
}

bool EnableOnChapterSelected::IsConditionMet() { return KRVGameConstants::gameMode == gameModeToCheck; }

bool EnableOnChapterUnlocked::IsConditionMet()
{
    const World* world = WorldOfChapter(gameModeToCheck);
    return world && world->IsUnlocked;
}

void ChapterCondition::Apply()
{
    const auto* locked = dynamic_cast<const YVBChapter*>(WorldOfChapter(chapter));
    auto* text = Get<Text>();
    if (!locked || !text) return;
    const std::string before = "W" + std::to_string(static_cast<int>(locked->ChapterToPlay) + 1) + ".Name";
    text->SetText(format.FormatValue({GlobalLocalisation::GetTextOrKey(before), locked->LevelNumberToUnlock()}));
}
