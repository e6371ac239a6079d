#include "freedrive/pass/entry_pass.h"

#include "core/state/neighbours.h"
#include "core/state/progress.h"
#include "core/state/room_settings.h"
#include "economy/experience/reward_unlock_config.h"
#include "engine/core/time.h"

using namespace OpenWorldVariables;

namespace
{

const Stored<std::string> StartTime{"FreeDriveInterval_startTime", ""};
const Stored<int> FirstWaitIsOver{"entry_ow_ftue", 0};

dates::Time Now()
{
    const auto clock = RewardSystem::Instance();
    return clock ? clock->now : time::Date();
}

RewardSystem::Wait WholeWait()
{
    const float minutes = FirstWaitIsOver.IsSet() ? OpenWorldentry_second_timer : OpenWorldentry_first_timer;
    return std::chrono::duration_cast<RewardSystem::Wait>(std::chrono::duration<double, std::ratio<60>>(minutes));
}

void Leave()
{
    FirstWaitIsOver = 1;
    entry_pass::StartTimer();
}
[[maybe_unused]] const bool answers = (KRVGameConstants::neighbours.FreeDriveLeft = &Leave, true);

}

void entry_pass::StartTimer()
{
    if (IsTimerActive) return;
    const preferences::Together wait;
    IsTimerActive = true;
    StartTime = dates::ToBinaryText(Now());
}

RewardSystem::Wait entry_pass::Remaining()
{
    const dates::Time now = Now();
    const dates::Time start = dates::FromBinaryText(StartTime.Get(), now);
    if (start > now) StartTime = dates::ToBinaryText(now); // the clock was set back, which lengthens no wait
    return WholeWait() - (now - std::min(start, now));
}

bool entry_pass::EndIfOver()
{
    if (!IsTimerActive || Remaining() > RewardSystem::Wait{}) return false;
    const preferences::Together end;
    FirstWaitIsOver = 1;
    IsTimerActive = false;
    KRVGameConstants::OpenworldGamePlayCount = 0;
    return true;
}

void entry_pass::ReadPrices()
{
    RewardUnlockConfigSO prices;
    if (OpenWorldUnlockData != "") prices.Init(OpenWorldUnlockData);
    if (prices.data.empty()) return;
    const preferences::Together taken;
    OpenWorldentry_first_timer = static_cast<float>(prices.CountForKey("first_entry_time"));
    OpenWorldentry_second_timer = static_cast<float>(prices.CountForKey("second_entry_time"));
    OpenWorldentry_videos_count = prices.CountForKey("videos_count");
    OpenWorldentry_coins_count = prices.CountForKey("coins_count");
}
