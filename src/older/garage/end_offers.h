// What older level ends show of cars and rewards.
#pragma once

#include "economy/crates/crate_prizes.h"
#include "engine/ui/group.h"
#include "engine/ui/text.h"
#include "framework/buttons/on_button_click.h"
#include "framework/game/newest.h"
#include "garage/catalogue/car_spawner.h"

// A stage for a car that was just bought, in place of the one that the popup has. The interface goes meanwhile.
class UpsellCarReveal : public Newest<UpsellCarReveal>
{
    COMPONENT(UpsellCarReveal)

public:
    Ref<Object> carSet, upsellCamera; // the stage
    Ref<Object> car;                  // the one that the screen shows otherwise
    std::vector<Ref<engine::Group>> gameOverUI;
    Ref<engine::Group> carupsellCanvas; // of the popup
    Ref<InstantiateVehicle> spawner;
    Ref<Object> upsellUnlockedCar; // the one on the stage
    std::string upsellUnlockeCarName;

    void ActivateSet(const std::string& name);
    void Drive(); // in the next level
    void Later();

private:
    void ShowStage(bool isShown) const;
};

// On a button of the level end: counts taps, with the kind of thing that was on offer.
class OnenableTriggerEndscreenEvents : public OnButtonClick
{
    COMPONENT(OnenableTriggerEndscreenEvents)

public:
    std::string buttonName;

private:
    void OnClick() override;
};

// The numbers of the crates.
class InterimRewardsDisplay : public Newest<InterimRewardsDisplay>
{
    COMPONENT(InterimRewardsDisplay)

public:
    Ref<Text> RewardsCount;
    Ref<Object> free_reward_ready_text, rewards_mainpanel;

    Ref<Object> VIP_rewards_panel, VIP_bp_panel, VIP_keys_Panel, VIP_coins_Panel, VIP_Car_Panel;
    Ref<Text> VIP_bp_count, VIP_keys_count, VIP_coins_count, VIP_Double_bp_count, VIP_Double_keys_count,
        VIP_Double_coins_count;

    Ref<Object> Free_RewardsPanel, FREE_bp_panel, FREE_keys_panel, FREE_coins_Panel;
    Ref<Text> FREE_bp_count, FREE_keys_count, FREE_coins_count, FREE_Double_bp_count, FREE_Double_keys_count,
        FREE_Double_coins_count;

private:
    void OnStart() override;
    void Fill(Crate crate, const Amount& prize);
};
