// How many scratch cards the player has. Whoever has used up his last one gets another after a while, or buys one with keys.
#pragma once

#include "economy/currency.h"
#include "economy/gifts/reward_system.h"

namespace scratch_cards
{

inline const Stored<int> ScratchCardsAvailableCount{"ScratchCardsAvailableCount", 1, {.least = 0}};
// What the next one holds: drawn once, so that nobody gets a better one by leaving it half scratched.
inline const Stored<std::string> prizeDrawn{"scratch_prize", ""};

bool HasCard();
RewardSystem::Wait Left(); // until the next one comes by itself
void UseCard();
Amount Price();
std::optional<std::string> BuyCard(); // what Spend answers

}
