// The opponent of a race earns as a careful player does.
#pragma once

#include "core/state/drive_result.h"
#include "economy/score_manager.h"

inline void EarnForRule(int points)
{
    drive::RivalFollowedRule();
    ScoreManager::UpdateAIPointsBalance(points);
}
