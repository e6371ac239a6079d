#include "races/race_mode.h"

#include "engine/core/field_types.h"
#include "engine/core/random.h"

SCENE_FIELDS(LevelGroup, LevelList)
SCENE_FIELDS(RaceMode, modeName, coinsRequired, videoCountRequired, prizeValue, levelGroups)
SCENE_OPERATIONS(RaceMode, SetCoinsRequired, SetVideoCountRequired, SetPrizeValue)

int LevelGroup::GetRandomLevel() const
{
    return LevelList.empty() ? 0 : LevelList[engine::random::Int(0, static_cast<int>(LevelList.size()) - 1)];
}

int RaceMode::GetNextLevelNumber() const
{
    const int count = static_cast<int>(levelGroups.size());
    if (count == 0) return 0;
    Stored<int> previous = Kept("_prevLevelGroupNumber", -1), current = Kept("_currentLevelGroupNumber", 0);
    int group = current;
    // The asset may have had more of them once.
    while (group >= count || group < 0 || (group == previous && count > 1)) group = engine::random::Int(0, count - 1);
    current = previous = group;
    return levelGroups[group].GetRandomLevel();
}
