// How the framework reaches the player's coins. The economy keeps them and sets this
// (economy/score_manager.cpp).
#pragma once

namespace framework
{

struct CoinWallet
{
    int (*GetCoinBalance)();
    void (*UpdateCoinBalance)(int change); // negative to spend; the preferences are saved
};
inline constinit CoinWallet coinWallet{};

}
