#include "older/rewards/coin_flow.h"

#include "core/state/drive_result.h"
#include "economy/score_manager.h"
#include "engine/core/field_types.h"
#include "framework/localisation/localise_components.h"

SCENE_FIELDS(CoinFlow, EarnedCoins, DoubleCoins, TotalCoinsDisplay)
SCENE_NEEDS(CoinFlow, TotalCoinsDisplay)
SCENE_OPERATIONS(CoinFlow, StartEarnedCoinAnimation, StartDoubleCoinAnimation)
SCENE_FIELDS(Redirector, _coinFlipper)
SCENE_OPERATIONS(Redirector, CallFunction)
SCENE_FIELDS(CurrencyPurchaseButton, button, icon, value, updateButtonStatus, price, OnPurchaseComplete)
SCENE_OPERATIONS(CurrencyPurchaseButton, Disable, PurchaseResult, VideoPurchaseResult)
SCENE_FIELDS(InterimDoubleRewardManager)

void CoinFlow::OnStart()
{
    TotalCoinsDisplay->SetText(ScoreManager::GetCoinBalance() - KRVGameConstants::driveResult.ExtraEarnings);
}

Routine CoinFlow::Count(Ref<ParticleEmitter> effect, int coins)
{
    constexpr int Step = 10; // coins in a frame
    const int target = ScoreManager::GetCoinBalance();
    if (effect) effect->Play();
    for (int shown = target - coins; coins > 0; coins -= Step)
    {
        shown = std::clamp(shown + Step, 0, target);
        TotalCoinsDisplay->SetText(shown);
        co_await NextFrame();
    }
    while (effect && effect->IsPlaying() && !effect->loop) co_await NextFrame();
    TotalCoinsDisplay->SetText(target);
    if (effect) effect->Stop();
}

void Redirector::OnCreate()
{
    const Object* parent = Owner().Parent();
    if (!_coinFlipper && parent) _coinFlipper = parent->Get<CoinFlipper>();
}

void Redirector::CallFunction(const std::string& MethodName) const
{
    if (_coinFlipper) CallOperation(*_coinFlipper, MethodName);
}

void CurrencyPurchaseButton::Disable() const
{
    if (button) button->interactable = false;
}

void CurrencyPurchaseButton::End(bool isSuccess, bool isSold) const
{
    if (isSold && updateButtonStatus)
    {
        if (auto* name = value ? value->Get<framework::LocaliseText>() : nullptr) name->SetEnabled(true);
        if (icon) icon->SetEnabled(false);
        Disable();
    }
    OnPurchaseComplete(isSuccess);
}
