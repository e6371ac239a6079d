// How the framework reaches the player's coins. The economy keeps them and sets this
// (economy/score_manager.cpp).
#pragma once

namespace framework
{

class Counter;

struct CoinWallet
{
    int (*GetCoinBalance)();
    void (*UpdateCoinBalance)(int change); // negative to spend; the preferences are saved

    // Some counters of the player show a balance. They take it over when the game starts, and a change of such a counter
    // later changes the balance.
    void (*ShowBalance)(Counter& counter);
    void (*CounterChanged)(const Counter& counter);
};
inline constinit CoinWallet coinWallet{};

}
