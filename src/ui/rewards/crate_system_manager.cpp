#include "ui/rewards/crate_system_manager.h"

#include "core/open_screens.h"
#include "engine/core/field_types.h"
#include "services/firebase_events_manager.h"
#include "services/rewarded_ad_placements.h"

using namespace RewardedAdPlacements;

SCENE_FIELDS(CrateSystemManager, free, vip)
SCENE_NEEDS(CrateSystemManager, free, vip)
SCENE_OPERATIONS(CrateSystemManager, VIP_WatchVideoToDoubleBlueprints, VIP_WatchVideoToDoubleKeys,
                 VIP_WatchVideoToDoubleCoins, VIP_WatchVideoToDoubleBlueprints_interim,
                 VIP_WatchVideoToDoubleKeys_interim, VIP_WatchVideoToDoubleCoins_interim,
                 Free_WatchVideoToDoubleBlueprints, Free_WatchVideoToDoubleKeys, Free_WatchVideoToDoubleCoins,
                 Free_WatchVideoToDoubleBlueprints_interim, Free_WatchVideoToDoubleKeys_interim,
                 Free_WatchVideoToDoubleCoins_interim)

struct CrateSystemManager::Offer
{
    Crate crate;
    PriceOptions currency;
    Screen screen;
    const char *button, *placement; // in statistics
};
constexpr CrateSystemManager::Offer CrateSystemManager::Offers[] = {
    {Crate::VIP, PriceOptions::BLUEPRINTS, Screen::Rewards, "vip_double_bp_video", VIP_Rewards_RV_double_reward},
    {Crate::VIP, PriceOptions::KEYS, Screen::Rewards, "vip_double_keys_video", VIP_Rewards_RV_double_reward},
    {Crate::VIP, PriceOptions::COINS, Screen::Rewards, "vip_double_coins_video", VIP_Rewards_RV_double_reward},
    {Crate::VIP, PriceOptions::BLUEPRINTS, Screen::Interim, "vip_double_bp_video", VIP_interim_RV_double_reward},
    {Crate::VIP, PriceOptions::KEYS, Screen::Interim, "vip_double_keys_video", VIP_interim_RV_double_reward},
    {Crate::VIP, PriceOptions::COINS, Screen::Interim, "vip_double_coins_video", VIP_interim_RV_double_reward},
    {Crate::Free, PriceOptions::BLUEPRINTS, Screen::Rewards, "free_double_bp_video", Freegift_Rewards_Video},
    {Crate::Free, PriceOptions::KEYS, Screen::Rewards, "free_double_keys_video", Freegift_Rewards_Video},
    {Crate::Free, PriceOptions::COINS, Screen::Rewards, "free_double_coins_video", Freegift_Rewards_Video},
    {Crate::Free, PriceOptions::BLUEPRINTS, Screen::Interim, "free_double_bp_video", Free_interim_RV_double_reward},
    {Crate::Free, PriceOptions::KEYS, Screen::Interim, "free_double_keys_video", Free_interim_RV_double_reward},
    {Crate::Free, PriceOptions::COINS, Screen::Interim, "free_double_coins_video", Free_interim_RV_double_reward},
};

void CrateSystemManager::Watch(Crate crate, PriceOptions currency, Screen screen)
{
    const Offer& offer = *std::ranges::find_if(Offers, [&](const Offer& one) {
        return one.crate == crate && one.currency == currency && one.screen == screen;
    });
    KRVFirebaseEventsManager::TapScreenButton(offer.button, OpenScreens::Asking());
    const bool isVip = crate == Crate::VIP;
    const CrateManager& opened = isVip ? static_cast<CrateManager&>(*vip) : *free;
    opened.rewardsPanel->WatchVideoToDouble({offer.placement, isVip ? "vipgift" : "freegift", offer.placement,
                                             "giftbox", isVip ? "crate_vip_doubleit" : "crate_free_doubleit"});
}
