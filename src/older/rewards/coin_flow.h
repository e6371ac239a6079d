// Coins and purchases as the results of older levels showed them.
#pragma once

#include "engine/render/particle_emitter.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/game/newest.h"
#include "play/results/coin_flipper.h"
#include "ui/rewards/crate_system_manager.h"

// Counts the purse up while coins fly. They are paid already.
class CoinFlow : public framework::Newest<CoinFlow>
{
    COMPONENT(CoinFlow)

public:
    Ref<ParticleEmitter> EarnedCoins, DoubleCoins;
    Ref<Text> TotalCoinsDisplay;

    void StartEarnedCoinAnimation(int coins) { StartRoutine(Count(EarnedCoins, coins)); }
    void StartDoubleCoinAnimation(int coins) { StartRoutine(Count(DoubleCoins, coins)); }

private:
    void OnStart() override;
    Routine Count(Ref<ParticleEmitter> effect, int coins);
};

// On the animated part of a coin: what its animation calls reaches the coin's own object.
class Redirector : public Component
{
    COMPONENT(Redirector)

public:
    Ref<CoinFlipper> _coinFlipper; // none: the one above it

    void CallFunction(const std::string& MethodName) const;

private:
    void OnCreate() override;
};

// Shows how a purchase ended.
class CurrencyPurchaseButton : public Component
{
    COMPONENT(CurrencyPurchaseButton)

public:
    Ref<Button> button;
    Ref<Image> icon;
    Ref<Text> value; // the price; its LocaliseText names what was bought, once it is
    bool updateButtonStatus = false;
    int price = 0;
    Event<bool> OnPurchaseComplete;

    void Disable() const;
    void PurchaseResult(bool isSuccess) const { End(isSuccess, isSuccess); }
    void VideoPurchaseResult(bool isSuccess, int pricePayed) const { End(isSuccess, isSuccess && pricePayed == price); }
    void VideoPurchaseResult(int pricePayed) const { VideoPurchaseResult(true, pricePayed); } // for scenes

private:
    void End(bool isSuccess, bool isSold) const;
};

// The same as on the other screens, under a name of its own.
class InterimDoubleRewardManager : public CrateSystemManager
{
    COMPONENT(InterimDoubleRewardManager)
};
