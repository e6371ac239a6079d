// The ladder of races: which of them the player has opened and not yet won. The career opens one after the other.
#pragma once

#include "core/state/modes.h"
#include "core/state/room_settings.h"
#include "engine/storage/stored.h"
#include "framework/game/singleton.h"

struct ChallengeDataLevels
{
    int CareerLevel = 0;    // whose win opens the race
    int ChallengeLevel = 0; // the race, from 1
};

// What every fifth won race brings.
struct ChallengeRewards
{
    std::string type, value; // "coins", "blueprints" or "keys" and how many, or "car" and its id
};

class ChallengeData : public SingletonPersistant<ChallengeData>
{
    COMPONENT(ChallengeData)

public:
    std::vector<ChallengeDataLevels> levels;              // by rising CareerLevel, one for each race
    std::vector<ChallengeRewards> rewardsNormal;          // one after the other, each once
    std::vector<ChallengeRewards> rewardsAfterCompletion; // then these, for ever
    std::vector<int> challengeLevelsList; // open races in the order in which they opened; the first one is next

    static int TakeOpened(); // the race that the last win has opened, told once; 0: none

    int NextRace() const; // the one that the player is offered; 0: the career has to open one first
    int Races() const { return static_cast<int>(levels.size()); }
    int RacesWon() const;                       // all up to this one
    const ChallengeDataLevels* NextRow() const; // the one that opens next; none once all are open
    static int PrizeOf(int race);
    static std::string PrizeText(int race);

    static constexpr int WinsForReward = 5;
    const ChallengeRewards* NextReward() const;
    void RewardPaid() const; // on to the next one

    bool UnlockByVideo(); // counts one; true where it was the last that was owed, and the next race is open

    void SetChallengeList() const { ChallengeLevels = challengeLevelsList; }
    // After each won level: opens the races whose time has come. True where one is open.
    bool IsChallengeAvailable();
    // The races that a career of this length has opened; for saves from before there was a ladder.
    void OpenAllUpTo(int careerLevel);

    static inline Stored<std::vector<int>> ChallengeLevels{"ChallengeList", std::vector<int>()};
    static inline Stored<int> unlock_video_counter{
        "c_video_counter", [] { return KRVGameConstants::VideosToUnlockChallengeLevel.Get(); }, Saves::Later};
    static inline Stored<int> TotalChallengesPlayed{"TotalChallengesPlayed", 0};   // and won
    static inline Stored<int> ChallengeLevelWinCount{"ChallengeLevelWinCount", 0}; // since the last reward
    static inline Stored<int> ChallengeRewardCounter{"ChallengeRewardCounter", 0}; // steps that are paid
    static inline Stored<int> ChallengeRewardCounter_after{"Ch_r_after", 0};       // of the second list
    static inline Stored<bool> IsChallengeRewardAvailable{"isChallengeRewardCounter", false};
    static inline Stored<bool> IsChallengescompleted{"IsChallengescompleted", false}; // all their rewards are paid
    static inline bool upsellLevelinInterim = false;                                  // one has just opened
    static inline bool isChallengeAvailable = false;                                  // at the last win

private:
    void GameSetup() override;
    void RaceEnded(bool won);

    mutable int drawn = 0; // the race that is offered once all are won; 0: none yet
};
