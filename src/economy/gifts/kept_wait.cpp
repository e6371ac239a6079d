#include "economy/gifts/kept_wait.h"

#include "engine/core/time.h"

namespace
{
dates::Time TimeOfRewards()
{
    const auto clock = RewardSystem::Instance();
    return clock ? clock->now : time::Date();
}
}

void KeptWait::Begin()
{
    const preferences::Together wait;
    isRunning = true;
    start = dates::ToBinaryText(TimeOfRewards());
}

RewardSystem::Wait KeptWait::Left(RewardSystem::Wait whole)
{
    if (!isRunning) return {};
    const dates::Time now = TimeOfRewards(), begin = dates::FromBinaryText(start.Get(), now);
    const auto clock = RewardSystem::Instance();
    if (begin > now && (!clock || clock->isInitialized)) Begin(); // a clock set back lengthens no wait
    return whole - (now - std::min(begin, now));
}
