#include "levels/chapters.h"

#include "framework/game/game_manager.h"

SCENE_FIELDS(YVBChapter, ChapterToPlay, levelNumberToUnlock, XPValueToUnlock)
SCENE_OPERATIONS(YVBChapter, SetLevelNumberToUnlock)

void YVBChapter::SetLevelNumberToUnlock(int level) { levelNumberToUnlock = std::min(level, MaxLevels()); }

int YVBChapter::MaxLevels() const
{
    const auto game = GameManager::Instance();
    const size_t chapter = static_cast<size_t>(ChapterToPlay);
    if (!game || chapter >= game->WorldLevelNumbers.size()) return 0;
    return game->WorldLevelNumbers[chapter].Difference() + 1;
}
