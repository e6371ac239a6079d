#include "economy/experience/experience.h"

#include "core/state/drive_result.h"
#include "core/state/progress.h"
#include "core/state/run.h"

using namespace KRVGameConstants;

float experience::Now() { return XPMultiplier * static_cast<float>(totalStarCount); }
int experience::LevelAt(float experience) { return static_cast<int>(experience) + 1; }

int experience::Bonus()
{
    return static_cast<int>(XPBonusMultiplier * static_cast<float>(driveResult.ExtraEarnings) / 10) * 10;
}
