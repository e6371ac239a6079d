#include "play/results/interim_displays.h"

#include "core/state/economy.h"
#include "engine/core/field_types.h"
#include "framework/localisation/global_localisation.h"

using namespace KRVGameConstants;

SCENE_FIELDS(InterimRewardsDisplay, rewards_mainpanel, free_reward_ready_text, RewardsCount, VIP_rewards_panel,
             VIP_bp_panel, VIP_keys_Panel, VIP_coins_Panel, VIP_Car_Panel, VIP_bp_count, VIP_keys_count,
             VIP_coins_count, VIP_Double_bp_count, VIP_Double_keys_count, VIP_Double_coins_count, Free_RewardsPanel,
             FREE_bp_panel, FREE_keys_panel, FREE_coins_Panel, FREE_bp_count, FREE_keys_count, FREE_coins_count,
             FREE_Double_bp_count, FREE_Double_keys_count, FREE_Double_coins_count)
SCENE_FIELDS(InterimLanguageHandler, ImageEnglish, TextLocalised)
SCENE_NEEDS(InterimLanguageHandler, ImageEnglish, TextLocalised)

void InterimRewardsDisplay::OnStart()
{
    if (RewardsCount) RewardsCount->SetText(VIP_rewardsCount);
    if (free_reward_ready_text) free_reward_ready_text->SetActive(IS_FREE_REWARD_AVAILABLE());
    for (const auto& panel : {VIP_bp_panel, VIP_keys_Panel, FREE_bp_panel, FREE_keys_panel, FREE_coins_Panel})
        if (panel) panel->SetActive(false);
}

void InterimLanguageHandler::OnStart()
{
    const bool isEnglish = GlobalLocalisation::Language() == "English";
    ImageEnglish->SetActive(isEnglish);
    TextLocalised->SetActive(!isEnglish);
}
