#include "modes/challenge/challenge_data.h"

#include "core/state/neighbours.h"
#include "core/state/progress.h"
#include "engine/core/field_types.h"
#include "engine/core/scene.h"
#include "play/level/game_play_manager.h"

SCENE_FIELDS(ChallengeDataLevels, CareerLevel, ChallengeLevel)
SCENE_FIELDS(ChallengeData, levels)

using KRVGameConstants::ChallengeLevelNextCounter;

namespace
{

// Nobody is invited before races can be driven.
int TakeOpenedRace()
{
    const auto ladder = ChallengeData::Instance();
    if (!ladder || ladder->challengeLevelsList.empty() || !scenes::Exists("MatchMaking")) return 0;
    return std::exchange(ChallengeData::upsellLevelinInterim, false) ? ladder->challengeLevelsList.front() : 0;
}
[[maybe_unused]] const bool answers = (KRVGameConstants::neighbours.TakeOpenedRace = &TakeOpenedRace, true);

}

void ChallengeData::GameSetup()
{
    SingletonPersistant::GameSetup();
    challengeLevelsList = ChallengeLevels;
    GamePlayManager::levelWon.Add(this, [this] { isChallengeAvailable = IsChallengeAvailable(); });
}

const ChallengeDataLevels* ChallengeData::NextRow() const
{
    const size_t row = std::max(ChallengeLevelNextCounter.Get(), 0);
    return row < levels.size() ? &levels[row] : nullptr;
}

bool ChallengeData::IsChallengeAvailable()
{
    const int frontier = KRVGameConstants::neighbours.GetLastUnlockedLevel(ChapterMode::Career);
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
