#include "core/state/economy.h"

#include "core/state/neighbours.h"
#include "core/state/run.h"
#include "engine/core/log.h"
#include "engine/core/random.h"

namespace KRVGameConstants
{

namespace
{

constexpr int DaysOfRating = 7;

Stored<int> StarsOfDay(int day) { return {"RateUs_3_StarCountDay_" + std::to_string(day), 0}; }
Stored<bool> PopupOfDay(int day) { return {"RateUs_3_StarPopupShownDay_" + std::to_string(day), false}; }

std::string Spend(Stored<int>& earned, int amount, const char* bought)
{
    if (amount == 0) return "bought";
    const bool wasEarned = earned > 0;
    earned = earned - amount;
    return wasEarned ? "earned" : bought;
}

}

std::string IsCoinsBought(int amt) { return Spend(CoinsEarned, amt, "BOUGHT"); }
std::string IsKeysBought(int amt) { return Spend(TotalKeysEarned, amt, "bought"); }
std::string IsBlueprintsBought(int amt) { return Spend(TotalBlueprintsEarned, amt, "bought"); }

std::string IsCurrencyBought(int amt, PriceOptions currency)
{
    switch (currency)
    {
    case PriceOptions::KEYS: return IsKeysBought(amt);
    case PriceOptions::COINS: return IsCoinsBought(amt);
    case PriceOptions::BLUEPRINTS: return IsBlueprintsBought(amt);
    default: return "";
    }
}

int GetCoinMultiplier() { return CurrentCoinMultipler = random::Int(MinCoinMultiplier, MaxCoinMultiplier); }
int GetMultipliedCoinsAmount(int coins) { return coins * (GetCoinMultiplier() - 1); }

bool IS_FREE_REWARD_AVAILABLE() { return neighbours.IsFreeRewardAvailable(); }

int GetRateUs_StarCountForDay(int day) { return StarsOfDay(day); }
void SetRateUs_StarCountForDay(int day, int value) { StarsOfDay(day) = value; }
bool GetRateUs_PopUpShownStatusForDay(int day) { return PopupOfDay(day); }
void SetRateUs_PopUpShownStatusForDay(int day, bool value)
{
    log::Info("RATE_US: shown for {}", day);
    PopupOfDay(day) = value;
}

void Reset_RateUsFlags()
{
    if (!PopupOfDay(DaysOfRating).IsSet() && !RateUsDone) return;
    for (int day = 1; day <= DaysOfRating; ++day)
    {
        PopupOfDay(day).Reset();
        StarsOfDay(day).Reset();
    }
    if (RateUsDone) RateUsDone = false;
}

}
