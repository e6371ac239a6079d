#include "economy/scratch/scratch_cards.h"

#include "core/state/room_settings.h"
#include "economy/gifts/kept_wait.h"

using namespace ScratchCardVariables;

namespace
{
Stored<bool> isAvailableByTime{"iSscratchAvailableByTime", false}; // the wait is over, and its card untouched
KeptWait wait{"Scratch_istimer_active", "scratch_startTime"};
}

RewardSystem::Wait scratch_cards::Left() { return wait.Left(std::chrono::minutes(ScratchCardAvalableInterval)); }

bool scratch_cards::HasCard()
{
    if (ScratchCardsAvailableCount > 0 || isAvailableByTime) return true;
    if (!wait.IsRunning()) wait.Begin();
    if (Left() > RewardSystem::Wait{}) return false;
    const preferences::Together over;
    wait.End();
    isAvailableByTime = true;
    return true;
}

void scratch_cards::UseCard()
{
    const preferences::Together used;
    prizeDrawn.Reset();
    if (ScratchCardsAvailableCount > 0)
        ScratchCardsAvailableCount = ScratchCardsAvailableCount - 1;
    else
        isAvailableByTime = false;
    if (ScratchCardsAvailableCount == 0 && !isAvailableByTime && !wait.IsRunning()) wait.Begin();
}

Amount scratch_cards::Price() { return {PriceOptions::KEYS, KeysToUnlockScratch}; }

std::optional<std::string> scratch_cards::BuyCard()
{
    const preferences::Together purchase;
    const auto source = Spend(Price());
    if (source) ScratchCardsAvailableCount = ScratchCardsAvailableCount + 1;
    return source;
}
