#include "ui/helpers/chapter_conditions.h"

#include "core/state/progress.h"
#include "levels/level_data_manager.h"

SCENE_FIELDS(EnableOnChapterSelected, ConditionMetGameObject, ConditionNotMetGameObject, gameModeToCheck)
SCENE_FIELDS(ChapterCondition, chapter, format)

bool EnableOnChapterSelected::IsConditionMet() { return KRVGameConstants::gameMode == gameModeToCheck; }

void ChapterCondition::Apply()
{
    const auto* locked = dynamic_cast<const YVBChapter*>(WorldOf(chapter));
    auto* text = Get<Text>();
    if (!locked || !text) return;
    const std::string before = "W" + std::to_string(static_cast<int>(locked->ChapterToPlay) + 1) + ".Name";
    text->SetText(format.FormatValue({GlobalLocalisation::GetTextOrKey(before), locked->LevelNumberToUnlock()}));
}
