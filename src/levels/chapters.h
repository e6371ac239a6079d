// A world that opens once the player has won a level of another.
#pragma once

#include "core/state/modes.h"
#include "framework/items/world.h"

class YVBChapter : public World
{
    SCENE_CLASS(YVBChapter)

public:
    ChapterMode ChapterToPlay = ChapterMode::Career; // the other one

    int LevelNumberToUnlock() const { return levelNumberToUnlock; } // counted within its chapter, from 1
    void SetLevelNumberToUnlock(int level);                         // at most MaxLevels
    int MaxLevels() const;                                          // of the other chapter

    int ExperienceToUnlock() const; // the level of experience that opens it as well; 0: none

    int levelNumberToUnlock = 0; // as authored
    int XPValueToUnlock = 0;     // as authored
};
