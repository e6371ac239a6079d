// The players of this device. Every other item is stored for its player.
#pragma once

#include "framework/items/game_item.h"

namespace framework
{

class Player : public GameItem
{
    SCENE_CLASS(Player)

public:
    static constexpr GameItemKind Kind{"Player", "P", &GameConfiguration::PlayerCounterConfiguration};
    Player() : GameItem(Kind) {}

    int MaximumWorld = 0, MaximumLevel = 0; // the furthest reached

    const std::string& CustomName() const { return customName; }
    void SetCustomName(std::string name);
    bool IsGameWon() const { return isGameWon; }
    void SetIsGameWon(bool won);

    int Lives() const { return lives ? lives->IntAmount() : 0; }
    void SetLives(int amount);
    float Health() const { return health ? health->FloatAmount() : 0; } // 0..1
    void SetHealth(float amount);

    void UpdatePreferences() override;

protected:
    void CustomInitialisation() override;
    void SendAmountChangedMessage(ItemAmount amount, int now, int old) override;
    void CounterIntAmountChanged(Counter& counter, int oldAmount) override;
    void CounterFloatAmountChanged(Counter& counter, float oldAmount) override;

private:
    std::string customName;
    bool isGameWon = false;
    Counter* lives = nullptr;
    Counter* health = nullptr;
};

}
