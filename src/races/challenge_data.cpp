#include "races/challenge_data.h"

#include "core/state/progress.h"
#include "engine/core/field_types.h"
#include "engine/core/scene.h"
#include "levels/level_data_manager.h"
#include "vehicle/drive/level_controller.h"

SCENE_FIELDS(ChallengeDataLevels, CareerLevel, ChallengeLevel)
SCENE_FIELDS(ChallengeData, levels)

using KRVGameConstants::ChallengeLevelNextCounter;

// Nobody is invited before races can be driven.
int ChallengeData::TakeOpened()
{
    const auto ladder = ChallengeData::Instance();
    if (!ladder || ladder->challengeLevelsList.empty() || !scenes::Exists("MatchMaking")) return 0;
    return std::exchange(ChallengeData::upsellLevelinInterim, false) ? ladder->challengeLevelsList.front() : 0;
}

void ChallengeData::GameSetup()
{
    SingletonPersistant::GameSetup();
    challengeLevelsList = ChallengeLevels;
    LevelDataManager::racesLeftCareer.Add(this, &ChallengeData::OpenAllUpTo);
    LevelController::levelWon.Add(this, [this] { isChallengeAvailable = IsChallengeAvailable(); });
}

const ChallengeDataLevels* ChallengeData::NextRow() const
{
    const size_t row = std::max(ChallengeLevelNextCounter.Get(), 0);
    return row < levels.size() ? &levels[row] : nullptr;
}

bool ChallengeData::IsChallengeAvailable()
{
    const int frontier = levels::LastUnlocked(ChapterMode::Career);
    const ChallengeDataLevels* next = NextRow();
    if (next && frontier == next->CareerLevel + 1 && std::ranges::count(challengeLevelsList, next->ChallengeLevel) == 0)
    {
        challengeLevelsList.push_back(next->ChallengeLevel);
        ChallengeLevelNextCounter = ChallengeLevelNextCounter + 1;
        upsellLevelinInterim = true;
    }
    SetChallengeList();
    return !challengeLevelsList.empty();
}

void ChallengeData::OpenAllUpTo(int careerLevel)
{
    int opened = 0;
    for (const ChallengeDataLevels& row : levels)
        if (row.CareerLevel <= careerLevel)
        {
            challengeLevelsList.push_back(row.ChallengeLevel);
            ++opened;
        }
    ChallengeLevelNextCounter = ChallengeLevelNextCounter + opened;
    SetChallengeList();
}
