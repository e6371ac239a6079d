#include "economy/currency.h"

#include "core/state/economy.h"
#include "economy/score_manager.h"
#include "engine/core/text.h"
#include "services/firebase_helper.h"

using namespace KRVGameConstants;

namespace
{

constexpr std::array<Currency, 3> Currencies{{
    {PriceOptions::COINS, "coins", "coins", StorePreference::COINS, "Coins", "UI/Icons/Coin", KEY_COINBALANCE,
     CoinsEarned, CoinsSpent},
    {PriceOptions::BLUEPRINTS, "blueprints", "bps", StorePreference::BLUEPRINTS, "BluePrints", "UI/Icons/Blueprint",
     KEY_BLUEPRINTBALANCE, TotalBlueprintsEarned, BlueprintsSpent},
    {PriceOptions::KEYS, "keys", "keys", StorePreference::KEYS, "Keys", "UI/Pictures/Key", KEY_KEYSBALANCE,
     TotalKeysEarned, KeysSpent},
}};

void Update(PriceOptions currency, int change)
{
    switch (currency)
    {
    case PriceOptions::COINS: return ScoreManager::UpdateCoinBalance(change);
    case PriceOptions::BLUEPRINTS: return ScoreManager::UpdateBluePrintBalance(change);
    case PriceOptions::KEYS: return ScoreManager::UpdateKeysBalance(change);
    case PriceOptions::VIDEO: break;
    }
}

void Count(Stored<int>& total, int amount, const char* userProperty)
{
    total = total + amount;
    KRVFirebaseHelper::UserProperty(userProperty, std::to_string(total));
}

}

int Currency::Balance() const { return preferences::GetInt(key); }

const Currency* CurrencyOf(PriceOptions option)
{
    const auto found = std::ranges::find(Currencies, option, &Currency::option);
    return found == Currencies.end() ? nullptr : &*found;
}

bool CanSpend(const Amount& price)
{
    const Currency* currency = CurrencyOf(price.currency);
    return currency && price.count <= currency->Balance();
}

std::optional<std::string> Spend(const Amount& price, SpentOn what)
{
    if (!CanSpend(price) || price.count < 0) return {};
    const preferences::Together purchase;
    Update(price.currency, -price.count);
    if (price.currency == PriceOptions::COINS)
    {
        Count(CoinsSpent, price.count, "total_coins_spent");
        if (what == SpentOn::Cars) Count(CoinsSpentOnCars, price.count, "coins_spent_cars");
        if (what == SpentOn::Chapters) Count(CoinsSpentOnChapter, price.count, "coins_spent_chapters");
    }
    else if (what == SpentOn::Looks)
    {
        Stored<int>& spent = CurrencyOf(price.currency)->spent;
        spent = spent + price.count;
    }
    return text::ToLower(IsCurrencyBought(price.count, price.currency));
}

void PayOut(const Amount& prize)
{
    const Currency* currency = CurrencyOf(prize.currency);
    if (!currency || prize.count <= 0) return;
    const preferences::Together reward;
    Update(prize.currency, prize.count);
    currency->earned = currency->earned + prize.count;
}
