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
    const dates::Time now = TimeOfRewards(), begin = dates::FromBinaryText(start.Get(), dates::Time::max());
    const auto clock = RewardSystem::Instance();
    // A clock set back lengthens no wait, nor does a damaged save.
    if (begin > now && (!clock || clock->isInitialized)) Begin();
    return whole - (now - std::min(begin, now));
}
