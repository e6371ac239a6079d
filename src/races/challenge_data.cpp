#include "races/challenge_data.h"

#include "core/state/level_tables.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "engine/core/field_types.h"
#include "engine/core/random.h"
#include "engine/core/scene.h"
#include "framework/localisation/global_localisation.h"
#include "levels/level_data_manager.h"
#include "vehicle/drive/level_controller.h"

SCENE_FIELDS(ChallengeDataLevels, CareerLevel, ChallengeLevel)
SCENE_FIELDS(ChallengeRewards, type, value)
SCENE_FIELDS(ChallengeData, levels, rewardsNormal, rewardsAfterCompletion)

using KRVGameConstants::ChallengeLevelNextCounter;

// No invitation before races can be driven.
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
    LevelController::raceEnded.Add(this, &ChallengeData::RaceEnded);
}

void ChallengeData::RaceEnded(bool won)
{
    if (!won) return;
    drawn = 0;
    const int race = KRVGameConstants::LastPlayedLevelNo;
    ChallengeLevelWinCount = ChallengeLevelWinCount + 1;
    IsChallengeRewardAvailable = ChallengeLevelWinCount >= WinsForReward;
    if (std::erase(challengeLevelsList, race) == 0) return;
    TotalChallengesPlayed = TotalChallengesPlayed + 1;
    SetChallengeList();
    // A video has opened it before the career did, which must not open it again.
    if (const auto* next = NextRow(); next && next->ChallengeLevel == race)
        ChallengeLevelNextCounter = ChallengeLevelNextCounter + 1;
}

const ChallengeRewards* ChallengeData::NextReward() const
{
    const auto& steps = IsChallengescompleted ? rewardsAfterCompletion : rewardsNormal;
    const auto step =
        static_cast<size_t>(IsChallengescompleted ? ChallengeRewardCounter_after : ChallengeRewardCounter);
    return step < steps.size() ? &steps[step] : nullptr;
}

void ChallengeData::RewardPaid() const
{
    const preferences::Together paid;
    const auto& steps = IsChallengescompleted ? rewardsAfterCompletion : rewardsNormal;
    Stored<int>& step = IsChallengescompleted ? ChallengeRewardCounter_after : ChallengeRewardCounter;
    step = step + 1;
    if (step >= static_cast<int>(steps.size()))
    {
        step = 0;
        IsChallengescompleted = true;
    }
    ChallengeLevelWinCount = std::max(ChallengeLevelWinCount - WinsForReward, 0); // some were won before it was paid
    IsChallengeRewardAvailable = ChallengeLevelWinCount >= WinsForReward;
}

int ChallengeData::PrizeOf(int race)
{
    return LevelTable<int>(ChapterMode::Challenge, "_win_amount").Of(race, KRVGameConstants::Challenge_Win_Amount);
}

std::string ChallengeData::PrizeText(int race) { return GlobalLocalisation::FormatText("Race.Prize", {PrizeOf(race)}); }

// Once all are won any of them, and the same until it is over.
int ChallengeData::NextRace() const
{
    if (!challengeLevelsList.empty()) return challengeLevelsList.front();
    if (NextRow()) return 0;
    if (drawn == 0) drawn = engine::random::Int(1, Races());
    return drawn;
}

int ChallengeData::RacesWon() const
{
    int won = std::clamp(ChallengeLevelNextCounter.Get(), 0, Races());
    for (const int open : challengeLevelsList) won = std::min(won, open - 1);
    return won;
}

// The counter begins anew with each race. Where many videos are asked for, the last ones are forgiven.
bool ChallengeData::UnlockByVideo()
{
    const preferences::Together video;
    const int all = KRVGameConstants::VideosToUnlockChallengeLevel, owed = unlock_video_counter;
    if (owed >= all - owed)
    {
        unlock_video_counter = owed - 1;
        if (unlock_video_counter != 0) return false;
    }
    unlock_video_counter = all;
    const ChallengeDataLevels* next = NextRow();
    if (!next) return false;
    if (std::ranges::count(challengeLevelsList, next->ChallengeLevel) == 0)
        challengeLevelsList.push_back(next->ChallengeLevel);
    SetChallengeList();
    return true;
}

const ChallengeDataLevels* ChallengeData::NextRow() const
{
    const size_t row = std::max(ChallengeLevelNextCounter.Get(), 0);
    return row < levels.size() ? &levels[row] : nullptr;
}

bool ChallengeData::IsChallengeAvailable()
{
    const preferences::Together opened;
    // All that are due: the career also goes on after losses, without an invitation, and past a race that a video has opened.
    const int newest = levels::LastUnlocked(ChapterMode::Career);
    while (const ChallengeDataLevels* next = NextRow())
    {
        const Level* lesson = LevelOf(ChapterMode::Career, next->CareerLevel); // behind the last one none opens
        if (newest <= next->CareerLevel && !(lesson && lesson->StarsWonCount() > 0)) break;
        ChallengeLevelNextCounter = ChallengeLevelNextCounter + 1;
        if (std::ranges::count(challengeLevelsList, next->ChallengeLevel) > 0) continue;
        challengeLevelsList.push_back(next->ChallengeLevel);
        upsellLevelinInterim = true;
    }
    SetChallengeList();
    return !challengeLevelsList.empty();
}

void ChallengeData::OpenAllUpTo(int careerLevel)
{
    const preferences::Together all;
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
