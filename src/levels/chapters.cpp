#include "levels/chapters.h"

#include "core/state/progress.h"
#include "engine/core/field_types.h"

SCENE_FIELDS(YVBChapter, ChapterToPlay, levelNumberToUnlock, XPValueToUnlock)
SCENE_OPERATIONS(YVBChapter, SetLevelNumberToUnlock)

void YVBChapter::SetLevelNumberToUnlock(int level) { levelNumberToUnlock = std::min(level, MaxLevels()); }

int YVBChapter::MaxLevels() const { return KRVGameConstants::LevelNumbers(ChapterToPlay).Difference() + 1; }

int YVBChapter::ExperienceToUnlock() const
{
    const auto fromAfar = KRVGameConstants::ChapterUnlockXP(static_cast<ChapterMode>(Number - 1));
    return fromAfar.IsSet() ? fromAfar : XPValueToUnlock;
}
