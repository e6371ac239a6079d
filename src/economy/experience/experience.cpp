#include "economy/experience/experience.h"

#include "core/state/drive_result.h"
#include "core/state/progress.h"
#include "core/state/run.h"

using namespace KRVGameConstants;

namespace
{
Stored<int> owedBonus{"XPLevelBonusOwed", 0}; // for levels that the player hasn't been told of
float Of(int stars) { return XPMultiplier * static_cast<float>(stars); }
int OfLastDrive()
{
    return static_cast<int>(XPBonusMultiplier * static_cast<float>(driveResult.ExtraEarnings) / 10) * 10;
}
}

float experience::Now() { return Of(totalStarCount); }
int experience::LevelAt(float experience) { return static_cast<int>(experience) + 1; }

void experience::Gained(int stars)
{
    if (LevelAt(Now()) == LevelAt(Of(totalStarCount - stars))) return;
    owedBonus = owedBonus + OfLastDrive();
}

int experience::TakeBonus()
{
    const int bonus = owedBonus.IsSet() ? owedBonus : OfLastDrive(); // older versions left a level untold
    owedBonus = 0;
    return bonus;
}
