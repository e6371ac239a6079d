#include "economy/experience/experience.h"

#include "core/state/drive_result.h"
#include "core/state/progress.h"
#include "core/state/run.h"

using namespace KRVGameConstants;

namespace
{
Stored<int> owedBonus{"XPLevelBonusOwed", 0}; // for levels that the player hasn't been told of
float Of(int stars) { return XPMultiplier * static_cast<float>(stars); }
}

float experience::Now() { return Of(totalStarCount); }
int experience::LevelAt(float experience) { return static_cast<int>(experience) + 1; }

void experience::Gained(int stars)
{
    if (LevelAt(Now()) == LevelAt(Of(totalStarCount - stars))) return;
    owedBonus =
        owedBonus + static_cast<int>(XPBonusMultiplier * static_cast<float>(driveResult.ExtraEarnings) / 10) * 10;
}

int experience::TakeBonus()
{
    const int bonus = owedBonus;
    owedBonus = 0;
    return bonus;
}
