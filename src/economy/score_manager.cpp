#include "economy/score_manager.h"

#include "core/state/economy.h"
#include "core/state/progress.h"
#include "economy/currency.h"
#include "engine/storage/save_state.h"
#include "framework/game/game_manager.h"
#include "framework/items/coin_wallet.h"
#include "framework/items/player.h"
#include "services/game_services_helper.h"

namespace ScoreManager
{

namespace preferences = engine::preferences;

namespace
{

// The balance that counts is the stored one. A counter of the player shows it to the framework and keeps it within bounds.
struct Purse
{
    std::string_view counter;
    std::string_view key; // empty for race points, which only the counter keeps
};
Purse PurseOf(PriceOptions currency)
{
    const Currency* one = CurrencyOf(currency);
    return {one->counter, one->key};
}
const Purse Coins = PurseOf(PriceOptions::COINS), BluePrints = PurseOf(PriceOptions::BLUEPRINTS),
            Keys = PurseOf(PriceOptions::KEYS), AIPoints{"AIPoints", ""}, PlayerPoints{"PlayerPoints", ""};

constexpr const Purse* StoredPurses[] = {&Coins, &BluePrints, &Keys};

constexpr int BluePrintsOfACollector = 20;

framework::Player* CurrentPlayer()
{
    framework::GameManager* game = framework::GameManager::Instance();
    return game ? game->GetPlayer() : nullptr;
}

framework::Counter* CounterOf(const Purse& purse)
{
    framework::Player* player = CurrentPlayer();
    return player ? player->GetCounter(purse.counter) : nullptr;
}

int Get(const Purse& purse)
{
    if (!purse.key.empty()) return preferences::GetInt(purse.key);
    framework::Counter* counter = CounterOf(purse);
    return counter ? counter->IntAmount() : 0;
}

// Without the counter there is nothing to change, and the stored balance stays as it is.
template <class F>
void Change(const Purse& purse, bool savePlayer, F change)
{
    framework::Counter* counter = CounterOf(purse);
    if (!counter) return;
    const preferences::Together together;
    if (!purse.key.empty()) counter->Set(Get(purse)); // the counter may be that of another player
    change(*counter);
    if (!purse.key.empty()) preferences::SetInt(purse.key, counter->IntAmount());
    if (savePlayer) CurrentPlayer()->UpdatePreferences();
}

void Set(const Purse& purse, int value)
{
    Change(purse, purse.key.empty(), [&](framework::Counter& c) { c.Set(value); });
}

void Update(const Purse& purse, int change)
{
    Change(purse, true, [&](framework::Counter& c) { c.Increase(change); });
}

const Purse* ShownBy(const framework::Counter& counter)
{
    for (const Purse* purse : StoredPurses)
        if (counter.Configuration.Name == purse->counter) return purse;
    return nullptr;
}

// Of a damaged save the counter may still know a balance that is lost.
void ShowBalance(framework::Counter& counter)
{
    const Purse* purse = ShownBy(counter);
    if (!purse) return;
    const bool isLost = preferences::Has(preferences::WereBroken) && !preferences::Has(purse->key);
    isLost ? preferences::SetInt(purse->key, counter.IntAmount()) : counter.Set(Get(*purse));
}

void CounterChanged(const framework::Counter& counter)
{
    const Purse* purse = ShownBy(counter);
    if (!purse || &counter != CounterOf(*purse)) return;
    preferences::SetInt(purse->key, counter.IntAmount());
    preferences::Save();
}

[[maybe_unused]] const bool isWallet =
    (framework::coinWallet = {GetCoinBalance, UpdateCoinBalance, ShowBalance, CounterChanged}, true);

}

void ShowBalances()
{
    for (const Purse* purse : StoredPurses) Set(*purse, Get(*purse));
}

int GetCoinBalance() { return Get(Coins); }
void SetCoinBalance(int value) { Set(Coins, value); }
void UpdateCoinBalance(int change) { Update(Coins, change); }

int GetBluePrintsBalance() { return Get(BluePrints); }
void SetBluePrintsBalance(int value) { Set(BluePrints, value); }
void UpdateBluePrintBalance(int change)
{
    Update(BluePrints, change);
    if (GetBluePrintsBalance() >= BluePrintsOfACollector)
        GameServicesHelper::UnlockAchievements(KRVGameConstants::ACH_Blueprint_collector);
}

int GetKeysBalance() { return Get(Keys); }
void SetKeysBalance(int value) { Set(Keys, value); }
void UpdateKeysBalance(int change) { Update(Keys, change); }

int GetAIPointsBalance() { return Get(AIPoints); }
void SetAIPointsBalance(int value) { Set(AIPoints, value); }
void UpdateAIPointsBalance(int change) { Update(AIPoints, change); }

int GetPlayerPointsBalance() { return Get(PlayerPoints); }
void SetPlayerPointsBalance(int value) { Set(PlayerPoints, value); }
void UpdatePlayerPointsBalance(int change) { Update(PlayerPoints, change); }

}
