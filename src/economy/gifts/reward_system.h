// The clock behind all that waits: gifts, crates, videos of the store, the pass of the free drive. Turning the device's
// clock forward gains nothing, since the time comes from outside where that can be asked.
//
//     if (RewardSystem::Instance()->GetRemainingTime(since, wait) <= 0s) ...
//
// It also knows when the free gift was taken last, and whether the next one is there.
#pragma once

#include "core/services/binary_date.h"
#include "engine/core/event.h"
#include "engine/storage/stored.h"
#include "framework/game/singleton.h"

class RewardSystem : public SingletonPersistant<RewardSystem>
{
    COMPONENT(RewardSystem)

public:
    using Wait = std::chrono::system_clock::duration;

    bool useWorldClock = true;
    int maxRetries = 3; // in the whole run

    dates::Time now;            // corrected, and refreshed each second
    Wait GlobalTimeOffset{};    // of the world's time to the device's
    bool isInitialized = false; // the world clock has answered, or was given up
    bool isErrorConnect = false;
    std::string errorMessage;
    static inline Event<bool, std::string> onInitialize; // whether there was an error, and which

    // Screens that show a wait start it, the last one to go may stop it.
    void StartUpdateTimer();
    void StopUpdateTimer();
    void UpdateNowTime();

    // 0 and below: it is over.
    Wait GetRemainingTime() const; // until the next free gift
    Wait GetRemainingTime(dates::Time start, Wait interval) const { return interval - (now - start); }

    // ---- The free gift, and the crate that shares its wait. A video opens only the one that it was watched for.

    static bool IsGiftThere();
    static bool IsCrateThere();

    bool isRewardAvailable() const { return rewardAvailable; }
    void CheckifRewardsAvailable(); // asks when it was taken last
    // One of the two is taken, and the next wait begins. What a video has opened goes first, and leaves the wait alone.
    void Take(Stored<bool>& byVideo);
    static inline Stored<bool> isRewardAvailablebyVideo{"isRewardAvailablebyVideo", false};
    static inline Stored<bool> isCrateAvailablebyVideo{"isCrateAvailablebyVideo", false};
    // Videos open each once, until the next free gift is taken.
    static inline Stored<bool> isRewardsUnlockablebyVideo{"isRewardsUnlockablebyVideo", true};
    static inline Stored<bool> isCrateUnlockablebyVideo{"isCrateUnlockablebyVideo", true};
    static inline Stored<bool> isVipUnlockablebyVideo{"isVipUnlockablebyVideo", true};

private:
    void GameSetup() override;
    void OnStart() override;
    void OnFocus(bool focused) override;
    void OnPause(bool paused) override;
    Routine AskWorldClock();
    Routine Refresh();

    int connectrionRetries = 0;
    bool isActualTimeSet = false; // else the world clock is asked again
    bool rewardAvailable = false;
    RoutineHandle refreshing;
};
