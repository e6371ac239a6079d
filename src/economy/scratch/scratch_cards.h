// How many scratch cards the player has. After the last one another comes in a while, or is bought with keys.
#pragma once

#include "economy/currency.h"
#include "economy/gifts/reward_system.h"

namespace scratch_cards
{

inline Stored<int> ScratchCardsAvailableCount{"ScratchCardsAvailableCount", 1, {.least = 0}};
// What the next one holds: drawn once, so that leaving it half scratched brings no better one.
inline Stored<std::string> prizeDrawn{"scratch_prize", ""};

bool HasCard();
RewardSystem::Wait Left(); // until the next one comes by itself
void UseCard();
Amount Price();
std::optional<std::string> BuyCard(); // what Spend answers

}
