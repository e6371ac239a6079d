// What a ride pays: the fare, less something for each hit.
#pragma once

#include "engine/core/assets.h"
#include "freedrive/places/mission_point.h"

struct GameRewardData
{
    int StarValue1 = 0, StarValue2 = 0, StarValue3 = 0;
};

// The rewards that a route can have. Each route keeps the one that was drawn for it first, as long as the game runs.
class FreeDriveReward : public DataAsset
{
    SCENE_CLASS(FreeDriveReward)

public:
    std::vector<GameRewardData> MissionRewardDataList;

    GameRewardData GetMissionReward(PointName startPoint, int startPointIndex, PointName targetPoint,
                                    int targetPointIndex, CharacterName characterName) const;
};

int FareNow();         // what the passenger would pay here
int FareAfterRepair(); // then half of what the hits have cost is back

// The result of a ride: in KRVGameConstants::driveResult.currentStarCount and rewardCoins, and in
// MissionVariables::damageCount.
struct GameManagerModel
{
    GameRewardData RewardData; // of the ride in hand

    void CalculateStar();
    void CalculateReward();
};
