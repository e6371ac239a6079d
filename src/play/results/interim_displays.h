// Parts of the interim screen that others fill, or that the language decides.
#pragma once

#include "engine/ui/text.h"
#include "framework/game/newest.h"

// Where the crates show what was in them. Each count has a second one, for what a video doubles.
class InterimRewardsDisplay : public Newest<InterimRewardsDisplay>
{
    COMPONENT(InterimRewardsDisplay)

public:
    Ref<Object> rewards_mainpanel, free_reward_ready_text;
    Ref<Text> RewardsCount; // VIP crates that wait

    Ref<Object> VIP_rewards_panel, VIP_bp_panel, VIP_keys_Panel, VIP_coins_Panel, VIP_Car_Panel;
    Ref<Text> VIP_bp_count, VIP_keys_count, VIP_coins_count;
    Ref<Text> VIP_Double_bp_count, VIP_Double_keys_count, VIP_Double_coins_count;

    Ref<Object> Free_RewardsPanel, FREE_bp_panel, FREE_keys_panel, FREE_coins_Panel;
    Ref<Text> FREE_bp_count, FREE_keys_count, FREE_coins_count;
    Ref<Text> FREE_Double_bp_count, FREE_Double_keys_count, FREE_Double_coins_count;

private:
    void OnStart() override;
};

// A picture with English words gives way to a text in all other languages.
class InterimLanguageHandler : public Component
{
    COMPONENT(InterimLanguageHandler)

public:
    Ref<Object> ImageEnglish, TextLocalised;

private:
    void OnStart() override;
};
