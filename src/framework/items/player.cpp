#include "framework/items/player.h"

#include "framework/items/coin_wallet.h"
#include "framework/items/item_messages.h"

namespace framework
{

SCENE_FIELDS(Player)

void Player::CustomInitialisation()
{
    for (int i = 0; Counter* counter = GetCounter(i); ++i) coinWallet.ShowBalance(*counter);
    lives = GetCounter("Lives");
    health = GetCounter("Health");
    isGameWon = GetSetting("IsGameWon", false);
    MaximumWorld = GetSetting("MaximumWorld", 0);
    MaximumLevel = GetSetting("MaxLevel", 0);
    customName = GetSetting("CustomName", std::string());
}

// The selected world and level are stored for the player too, by their managers.
void Player::UpdatePreferences()
{
    SetSetting("CustomName", customName);
    SetSetting("IsGameWon", isGameWon);
    SetSetting("MaximumWorld", MaximumWorld);
    SetSetting("MaxLevel", MaximumLevel);
    GameItem::UpdatePreferences();
}

void Player::SetCustomName(std::string name)
{
    const std::string old = std::exchange(customName, std::move(name));
    if (IsInitialised() && customName != old) GameManager::SafeQueueMessage(CustomNameChangedMessage(customName, old));
}

void Player::SetIsGameWon(bool won)
{
    const bool old = std::exchange(isGameWon, won);
    if (IsInitialised() && won && !old) GameManager::SafeQueueMessage(GameWonMessage());
}

void Player::SetLives(int amount)
{
    if (lives) lives->Set(amount);
}

void Player::SetHealth(float amount)
{
    if (health) health->Set(amount);
}

void Player::SendAmountChangedMessage(ItemAmount amount, int now, int old)
{
    QueueAmountChangedMessage(*this, amount, now, old);
}

void Player::CounterIntAmountChanged(Counter& counter, int oldAmount)
{
    if (IsInitialised()) coinWallet.CounterChanged(counter);
    if (IsInitialised() && &counter == lives)
        GameManager::SafeQueueMessage(LivesChangedMessage(counter.IntAmount(), oldAmount));
    GameItem::CounterIntAmountChanged(counter, oldAmount);
}

void Player::CounterFloatAmountChanged(Counter& counter, float oldAmount)
{
    if (IsInitialised() && &counter == health)
        GameManager::SafeQueueMessage(HealthChangedMessage(counter.FloatAmount(), oldAmount));
    GameItem::CounterFloatAmountChanged(counter, oldAmount);
}

}
