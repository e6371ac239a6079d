// What was in a crate comes a second time for a video. Each crate, currency and screen has its own button.
#pragma once

#include "ui/rewards/crate_manager.h"

class CrateSystemManager : public Component
{
    COMPONENT(CrateSystemManager)

public:
    Ref<FreeCrateManager> free;
    Ref<VIPCrateManager> vip;

    void VIP_WatchVideoToDoubleBlueprints() { Watch(Crate::VIP, PriceOptions::BLUEPRINTS, Screen::Rewards); }
    void VIP_WatchVideoToDoubleKeys() { Watch(Crate::VIP, PriceOptions::KEYS, Screen::Rewards); }
    void VIP_WatchVideoToDoubleCoins() { Watch(Crate::VIP, PriceOptions::COINS, Screen::Rewards); }
    void VIP_WatchVideoToDoubleBlueprints_interim() { Watch(Crate::VIP, PriceOptions::BLUEPRINTS, Screen::Interim); }
    void VIP_WatchVideoToDoubleKeys_interim() { Watch(Crate::VIP, PriceOptions::KEYS, Screen::Interim); }
    void VIP_WatchVideoToDoubleCoins_interim() { Watch(Crate::VIP, PriceOptions::COINS, Screen::Interim); }
    void Free_WatchVideoToDoubleBlueprints() { Watch(Crate::Free, PriceOptions::BLUEPRINTS, Screen::Rewards); }
    void Free_WatchVideoToDoubleKeys() { Watch(Crate::Free, PriceOptions::KEYS, Screen::Rewards); }
    void Free_WatchVideoToDoubleCoins() { Watch(Crate::Free, PriceOptions::COINS, Screen::Rewards); }
    void Free_WatchVideoToDoubleBlueprints_interim() { Watch(Crate::Free, PriceOptions::BLUEPRINTS, Screen::Interim); }
    void Free_WatchVideoToDoubleKeys_interim() { Watch(Crate::Free, PriceOptions::KEYS, Screen::Interim); }
    void Free_WatchVideoToDoubleCoins_interim() { Watch(Crate::Free, PriceOptions::COINS, Screen::Interim); }

private:
    enum class Screen { Rewards, Interim };
    struct Offer;
    static const Offer Offers[];

    void Watch(Crate crate, PriceOptions currency, Screen screen);
};
