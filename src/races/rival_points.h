// The opponent of a race earns as a careful player does, until it is decided: he drives on meanwhile.
#pragma once

#include "core/state/drive_result.h"
#include "economy/score_manager.h"
#include "vehicle/drive/level_controller.h"

inline void EarnForRule(int points)
{
    if (const auto level = LevelController::Instance(); level && !level->IsUndecided()) return;
    drive::RivalFollowedRule();
    ScoreManager::UpdateAIPointsBalance(points);
}
