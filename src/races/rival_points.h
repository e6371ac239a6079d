// The opponent of a race earns as a careful player does.
#pragma once

#include "core/state/run.h"
#include "economy/score_manager.h"

inline void EarnForRule(int points)
{
    ++KRVGameConstants::driveResult.AIRulesFollowed;
    ScoreManager::UpdateAIPointsBalance(points);
}
