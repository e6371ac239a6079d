// The player's currencies as one table, and the two ways in which they move:
//
//     PayOut({PriceOptions::KEYS, 3});
//     if (const auto source = Spend({PriceOptions::COINS, 500}, SpentOn::Cars)) ...
//
// The wallet and the totals change together, and are saved before either returns.
#pragma once

#include "core/state/modes.h"
#include "engine/storage/stored.h"

struct Currency
{
    PriceOptions option;
    std::string_view word;              // in statistics: "blueprints"
    std::string_view giftWord;          // in those of gifts and crates: "bps"
    StorePreference tab;                // of the store, where there is more
    std::string_view counter;           // of the player, which screens show
    std::string_view icon;              // its drawing
    const char* key;                    // of the stored balance, the one that counts
    engine::Stored<int>&earned, &spent; // totals since the installation

    int Balance() const;
};

// None for videos, which can't be owned.
const Currency* CurrencyOf(PriceOptions option);

struct Amount
{
    PriceOptions currency = PriceOptions::COINS;
    int count = 0;
};

bool CanSpend(const Amount& price); // never for videos

enum class SpentOn { Other, Cars, Chapters, Looks };
// Where it came from, for statistics: "earned" or "bought". None, and nothing happens, where there isn't enough.
std::optional<std::string> Spend(const Amount& price, SpentOn what = SpentOn::Other);

void PayOut(const Amount& prize);
