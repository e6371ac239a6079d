// What the animations of older gifts and crates called as a box opened. Today UI/Rewards/Reveal does all of it.
#pragma once

#include "engine/animation/animator.h"
#include "framework/game/newest.h"

// Purses and back buttons that make room for a prize: all that is tagged "topbar".
void ShowTopBars(bool shown);

// At the end of the opening.
class EnableRewardObject : public Component
{
    COMPONENT(EnableRewardObject)

public:
    Ref<Object> RewardDisplay, interimBack;

    Routine DisplayReward();
    void LoadCarScene(); // the crate makes room for the car that was in it
    void ActivateAnims() const;
    Routine EnableTopBars();
    void PlayExtra() {} // does nothing
};

// While it opens.
class DisableRewardObject : public Component
{
    COMPONENT(DisableRewardObject)

public:
    Ref<Object> Panel, Rewards_Panel, extra, glow_slight, glow_Full;
    std::vector<Ref<Object>> topbars;

    Routine DisablePanel();
    void PlayExtra() const;
    void StopExtra() const;
    void Activate_SlightGlow() const { Glow(glow_slight); }
    void Activate_FullGlow() const { Glow(glow_Full); }

private:
    static void Glow(const Ref<Object>& glow);
};

// On a panel: the bars come back as it closes.
class EnableTopBar : public Component
{
    COMPONENT(EnableTopBar)
    void OnDisable() override { ShowTopBars(true); }
};

class EnableBackButtonInterimRewards : public framework::Newest<EnableBackButtonInterimRewards>
{
    COMPONENT(EnableBackButtonInterimRewards)

public:
    Ref<Object> backButton;
};

class AnimateClaimButton : public Component
{
    COMPONENT(AnimateClaimButton)

public:
    Ref<Animator> anim; // none: the one beside it

    void Animate(bool on);

private:
    void OnEnable() override { Animate(true); }
};
