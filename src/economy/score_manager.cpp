#include "economy/score_manager.h"

#include "core/state/economy.h"
#include "core/state/progress.h"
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
struct Currency
{
    std::string_view counter;
    std::string_view key; // empty for race points, which only the counter keeps
};
constexpr Currency Coins{"Coins", KRVGameConstants::KEY_COINBALANCE},
    BluePrints{"BluePrints", KRVGameConstants::KEY_BLUEPRINTBALANCE}, Keys{"Keys", KRVGameConstants::KEY_KEYSBALANCE},
    AIPoints{"AIPoints", ""}, PlayerPoints{"PlayerPoints", ""};

constexpr const Currency* StoredCurrencies[] = {&Coins, &BluePrints, &Keys};

constexpr int BluePrintsOfACollector = 20;

framework::Player* CurrentPlayer()
{
    framework::GameManager* game = framework::GameManager::Instance();
    return game ? game->GetPlayer() : nullptr;
}

framework::Counter* CounterOf(const Currency& currency)
{
    framework::Player* player = CurrentPlayer();
    return player ? player->GetCounter(currency.counter) : nullptr;
}

int Get(const Currency& currency)
{
    if (!currency.key.empty()) return preferences::GetInt(currency.key);
    framework::Counter* counter = CounterOf(currency);
    return counter ? counter->IntAmount() : 0;
}

// Without the counter there is nothing to change, and the stored balance stays as it is.
template <class F>
void Change(const Currency& currency, bool savePlayer, F change)
{
    framework::Counter* counter = CounterOf(currency);
    if (!counter) return;
    const preferences::Together together;
    if (!currency.key.empty()) counter->Set(Get(currency)); // the counter may be that of another player
    change(*counter);
    if (!currency.key.empty()) preferences::SetInt(currency.key, counter->IntAmount());
    if (savePlayer) CurrentPlayer()->UpdatePreferences();
}

void Set(const Currency& currency, int value)
{
    Change(currency, currency.key.empty(), [&](framework::Counter& c) { c.Set(value); });
}

void Update(const Currency& currency, int change)
{
    Change(currency, true, [&](framework::Counter& c) { c.Increase(change); });
}

const Currency* ShownBy(const framework::Counter& counter)
{
    for (const Currency* currency : StoredCurrencies)
        if (counter.Configuration.Name == currency->counter) return currency;
    return nullptr;
}

void ShowBalance(framework::Counter& counter)
{
    if (const Currency* currency = ShownBy(counter)) counter.Set(Get(*currency));
}

void CounterChanged(const framework::Counter& counter)
{
    const Currency* currency = ShownBy(counter);
    if (!currency || &counter != CounterOf(*currency)) return;
    preferences::SetInt(currency->key, counter.IntAmount());
    preferences::Save();
}

[[maybe_unused]] const bool isWallet =
    (framework::coinWallet = {GetCoinBalance, UpdateCoinBalance, ShowBalance, CounterChanged}, true);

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
