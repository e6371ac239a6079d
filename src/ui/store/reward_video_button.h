// An offer of the store: keys or blueprints for some videos. Then it rests.
#pragma once

#include "economy/reward_data.h"
#include "framework/buttons/on_button_click.h"
#include "framework/game/game_manager.h"
#include "ui/rewards/purse.h"

class RewardVideoButton : public OnButtonClick
{
    COMPONENT(RewardVideoButton)

public:
    PriceOptions rewardedCurrency = PriceOptions::KEYS;
    Ref<Text> rewardText, videoButtonText;
    Ref<Object> reward; // its picture, from which it flies into the purse
    Ref<Purse> purse;

    void WatchRewardedVideo();

private:
    void OnCreate() override
    {
        GameManager::SafeAddListener<LocalisationChangedMessage>(this, &RewardVideoButton::UpdateUI);
    }
    void OnEnable() override { UpdateUI(); }
    void OnClick() override { WatchRewardedVideo(); }
    void UnlockRewardbyVideo();
    void UpdateUI();
    const FreeReward& Data() const;
};
