#include "freedrive/rides/free_drive_reward.h"

#include "core/state/drive_result.h"
#include "core/state/neighbours.h"
#include "core/state/room_settings.h"
#include "core/state/run.h"
#include "engine/core/field_types.h"
#include "engine/core/random.h"
#include "engine/core/runtime.h"
#include "freedrive/rides/mission_manager.h"
#include "vehicle/drive/level_controller.h"

#include <map>

SCENE_FIELDS(GameRewardData, StarValue1, StarValue2, StarValue3)
SCENE_FIELDS(FreeDriveReward, MissionRewardDataList)

using namespace KRVGameConstants;

namespace
{
using Route = std::tuple<PointName, int, PointName, int, CharacterName>;
std::map<Route, GameRewardData> drawn;
BEFORE_FIRST_SCENE([] { drawn.clear(); })
}

GameRewardData FreeDriveReward::GetMissionReward(PointName startPoint, int startPointIndex, PointName targetPoint,
                                                 int targetPointIndex, CharacterName characterName) const
{
    if (MissionRewardDataList.empty()) return {};
    const Route route{startPoint, startPointIndex, targetPoint, targetPointIndex, characterName};
    return drawn.try_emplace(route, random::Pick(MissionRewardDataList)).first->second;
}

static int Hits()
{
    const auto level = LevelController::Instance();
    return level->maxDamage - level->currentDamage;
}

int FareNow() { return std::max(MissionVariables::ActualFareAmount - Hits() * MissionVariables::DeductAmount, 0); }

int FareAfterRepair() { return (MissionVariables::ActualFareAmount + FareNow()) / 2; }
ANSWERS(FareAfterRepair, FareAfterRepair)

void GameManagerModel::CalculateStar()
{
    const int hits = MissionVariables::damageCount = Hits();
    constexpr int Most = 4; // hits that a small car bears; a strong one earns no more for the same bumps
    const auto rides = MissionManager::Instance();
    const bool wasWrecked =
        rides && rides->GetMission() && rides->GetMission()->WasLost(); // the hits before are forgotten
    drive::Rated(wasWrecked ? 1 : Clamp(Most - hits, 1, 3));
}

void GameManagerModel::CalculateReward() { rewardCoins = FareNow(); }
