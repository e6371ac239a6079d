#include "older/garage/end_offers.h"

#include "core/state/economy.h"
#include "engine/core/field_types.h"
#include "engine/core/text.h"
#include "garage/car_turn.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "levels/show.h"
#include "play/results/car_upsell_popup.h"
#include "play/results/rewards_drive_manager.h"
#include "services/firebase_events_manager.h"
#include "ui/garage/customise/car_customisation_ui.h"
#include "ui/rewards/crate_manager.h"

SCENE_FIELDS(UpsellCarReveal, carSet, upsellCamera, car, gameOverUI, carupsellCanvas, spawner, upsellUnlockedCar,
             upsellUnlockeCarName)
SCENE_NEEDS(UpsellCarReveal, carSet, spawner)
SCENE_OPERATIONS(UpsellCarReveal, ActivateSet, Drive, Later)
SCENE_FIELDS(OnenableTriggerEndscreenEvents, buttonName)
SCENE_FIELDS(InterimRewardsDisplay, RewardsCount, free_reward_ready_text, rewards_mainpanel, VIP_rewards_panel,
             VIP_bp_panel, VIP_keys_Panel, VIP_coins_Panel, VIP_Car_Panel, VIP_bp_count, VIP_keys_count,
             VIP_coins_count, VIP_Double_bp_count, VIP_Double_keys_count, VIP_Double_coins_count, Free_RewardsPanel,
             FREE_bp_panel, FREE_keys_panel, FREE_coins_Panel, FREE_bp_count, FREE_keys_count, FREE_coins_count,
             FREE_Double_bp_count, FREE_Double_keys_count, FREE_Double_coins_count)

using namespace KRVGameConstants;

namespace
{
[[maybe_unused]] const bool reveals = (
    CarUpsellPopupUIHandler::RevealsElsewhere =
        [](CarUpsellPopupUIHandler& popup, const std::string& car) {
            const auto stage = UpsellCarReveal::Instance();
            if (!stage) return false;
            if (!stage->carupsellCanvas) stage->carupsellCanvas = popup.Get<engine::Group>();
            stage->ActivateSet(car);
            return true;
        },
    true);
}

// ---- The stage of a new car

void UpsellCarReveal::ActivateSet(const std::string& name)
{
    spawner->InstantiateVehiclePrefab(name, [this, name](Object& spawned) {
        if (upsellUnlockedCar) upsellUnlockedCar->Destroy();
        upsellUnlockedCar = spawned;
        upsellUnlockeCarName = name;
        ShowStage(true);
        if (carupsellCanvas) carupsellCanvas->SetShown(false);
    });
}

void UpsellCarReveal::ShowStage(bool isShown) const
{
    ::Show(carSet, isShown);
    ::Show(upsellCamera, isShown);
    ::Show(car, !isShown);
    for (const auto& group : gameOverUI)
        if (group) group->SetShown(!isShown);
}

void UpsellCarReveal::Drive()
{
    car_turn::Choose(upsellUnlockeCarName);
    RewardsDriveManager::NextLevel();
}

void UpsellCarReveal::Later()
{
    ShowStage(false);
    if (upsellUnlockedCar) upsellUnlockedCar->Destroy();
    // The popup is over, too: one that is only hidden would hold the back key.
    auto* popup = carupsellCanvas ? carupsellCanvas->Get<DialogInstance>() : nullptr;
    if (popup) popup->DoneCancel();
}

// ---- Taps

void OnenableTriggerEndscreenEvents::OnClick()
{
    const auto car = CarDynamicData::Find(CurrentCar);
    if (!car) return;
    const auto shop = CarCustomisationUI::Instance();
    const auto kind = shop ? shop->CurrentMode() : std::nullopt;
    auto event = KRVFirebaseEventsManager::LevelEvent("display_upsell_levelend");
    event.With("button_name", buttonName);
    if (kind) event.With("item_type", KindOf(*kind).OfferName());
    event.With("item_name", text::ToLower(car->CarName))
        .With("item_no", car->CarNumbInGarage)
        .With("item_category", car->CategoryWord())
        .With("action", "tap")
        .Send();
}

// ---- The numbers of the crates

void InterimRewardsDisplay::OnStart()
{
    if (RewardsCount) RewardsCount->SetText(VIP_rewardsCount.Get());
    ::Show(free_reward_ready_text, IS_FREE_REWARD_AVAILABLE());
    for (const auto* panel : {&VIP_bp_panel, &VIP_keys_Panel, &FREE_bp_panel, &FREE_keys_panel, &FREE_coins_Panel})
        ::Show(*panel, false);
    CrateManager::opened.Add(this, &InterimRewardsDisplay::Fill);
}

void InterimRewardsDisplay::Fill(Crate crate, const Amount& prize)
{
    const struct
    {
        PriceOptions currency;
        const Ref<Object>& panel;
        const Ref<Text>&count, &doubled; // the second says what a video would bring
    } rows[2][3]{{{PriceOptions::COINS, FREE_coins_Panel, FREE_coins_count, FREE_Double_coins_count},
                  {PriceOptions::BLUEPRINTS, FREE_bp_panel, FREE_bp_count, FREE_Double_bp_count},
                  {PriceOptions::KEYS, FREE_keys_panel, FREE_keys_count, FREE_Double_keys_count}},
                 {{PriceOptions::COINS, VIP_coins_Panel, VIP_coins_count, VIP_Double_coins_count},
                  {PriceOptions::BLUEPRINTS, VIP_bp_panel, VIP_bp_count, VIP_Double_bp_count},
                  {PriceOptions::KEYS, VIP_keys_Panel, VIP_keys_count, VIP_Double_keys_count}}};
    const bool isVip = crate == Crate::VIP;
    ::Show(rewards_mainpanel, true);
    ::Show(isVip ? VIP_rewards_panel : Free_RewardsPanel, true);
    if (isVip) ::Show(VIP_Car_Panel, prize.count == 0);
    for (const auto& [currency, panel, count, doubled] : rows[isVip])
    {
        const bool isIt = prize.count > 0 && prize.currency == currency;
        ::Show(panel, isIt);
        if (isIt && count) count->SetText(prize.count);
        if (isIt && doubled) doubled->SetText(2 * prize.count);
    }
}
