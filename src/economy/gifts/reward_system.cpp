#include "economy/gifts/reward_system.h"

#include "core/state/neighbours.h"
#include "core/state/remote_values.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/net/http.h"
#include "platform/settings.h"
#include "services/firebase_helper.h"

SCENE_FIELDS(RewardSystem, useWorldClock, maxRetries)
SCENE_OPERATIONS(RewardSystem, StartUpdateTimer, StopUpdateTimer)

namespace
{

Stored<std::string> lastRewardTime{"LastRewardTime", ""};

// A text that is no date counts as none: it must not keep the gift away for good.
std::optional<dates::Time> LastGift() { return dates::FromIsoText(lastRewardTime); }

RewardSystem::Wait GiftInterval()
{
    return std::chrono::duration_cast<RewardSystem::Wait>(
        std::chrono::duration<double, std::ratio<3600>>(KRVGameConstants::RewardInterval.Get()));
}

bool IsWaitOver()
{
    const auto clock = RewardSystem::Instance();
    if (clock) clock->CheckifRewardsAvailable();
    return clock && clock->isRewardAvailable();
}
bool IsAnythingThere() { return RewardSystem::IsGiftThere() || RewardSystem::IsCrateThere(); }
ANSWERS(IsFreeRewardAvailable, IsAnythingThere)

}

bool RewardSystem::IsGiftThere() { return Instance() && (IsWaitOver() || isRewardAvailablebyVideo); }
bool RewardSystem::IsCrateThere() { return Instance() && (IsWaitOver() || isCrateAvailablebyVideo); }

void RewardSystem::GameSetup()
{
    SingletonPersistant::GameSetup();
    now = time::Date();
}

void RewardSystem::OnStart()
{
    StartRoutine(AskWorldClock());
    StartUpdateTimer();
}

Routine RewardSystem::AskWorldClock()
{
    const std::string address = platform::Settings().worldClock + "/api/json/est/now";
    isActualTimeSet = true; // what is refreshed meanwhile goes by the old offset
    std::optional<dates::Time> world;
    if (useWorldClock && !platform::Settings().worldClock.empty())
        for (;; ++connectrionRetries)
        {
            KRVCrashLogging::Log("WorldClock Request: " + address);
            const net::Response answer = co_await net::Get(address, 10);
            world = answer ? dates::FromWorldClock(answer.body, time::Date()) : std::nullopt;
            if (world)
            {
                KRVCrashLogging::Log("WorldClock Success: " + address);
                break;
            }
            errorMessage = answer ? "no time in the answer" : answer.error;
            KRVCrashLogging::Log("WorldClock Error: " + address + "_" + errorMessage);
            if (connectrionRetries < maxRetries) continue;
            isErrorConnect = true;
            break;
        }
    GlobalTimeOffset = world ? *world - time::Date() : Wait{};
    now = time::Date() + GlobalTimeOffset;
    if (std::exchange(isInitialized, true)) co_return;
    if (!isErrorConnect) CheckifRewardsAvailable();
    onInitialize(isErrorConnect, isErrorConnect ? errorMessage : "");
}

void RewardSystem::StartUpdateTimer()
{
    if (!refreshing.IsRunning()) refreshing = StartRoutine(Refresh());
}
void RewardSystem::StopUpdateTimer() { refreshing.Stop(); }

Routine RewardSystem::Refresh()
{
    for (;;)
    {
        co_await RealSeconds(1); // also while the game stands still
        UpdateNowTime();
    }
}

void RewardSystem::UpdateNowTime()
{
    now = time::Date() + GlobalTimeOffset;
    if (!isActualTimeSet) StartRoutine(AskWorldClock());
}

// The player may have turned the clock meanwhile.
void RewardSystem::OnFocus(bool focused)
{
    if (!focused) isActualTimeSet = false;
}
void RewardSystem::OnPause(bool paused)
{
    SingletonPersistant::OnPause(paused);
    if (!paused) isActualTimeSet = false;
}

RewardSystem::Wait RewardSystem::GetRemainingTime() const
{
    const auto last = LastGift();
    return last ? GetRemainingTime(*last, GiftInterval()) : GiftInterval();
}

void RewardSystem::CheckifRewardsAvailable()
{
    const auto last = LastGift();
    rewardAvailable = !last || std::chrono::abs(now - *last) >= GiftInterval();
    if (isInitialized && !rewardAvailable && *last > now)
        lastRewardTime = dates::ToIsoText(now); // a clock set back lengthens no wait
}

void RewardSystem::Take(Stored<bool>& byVideo)
{
    if (byVideo) return void(byVideo = false);
    UpdateNowTime();
    const preferences::Together wait;
    lastRewardTime = dates::ToIsoText(now);
    isRewardsUnlockablebyVideo = isCrateUnlockablebyVideo = isVipUnlockablebyVideo = true;
}
