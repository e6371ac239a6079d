#include "older/rewards/reveal_helpers.h"

#include "economy/currency.h"
#include "engine/audio/audio.h"
#include "engine/core/field_types.h"
#include "engine/core/scene.h"
#include "engine/render/particle_emitter.h"
#include "engine/ui/box.h"
#include "engine/ui/group.h"
#include "levels/show.h"
#include "ui/rewards/crate_manager.h"

SCENE_FIELDS(EnableRewardObject, RewardDisplay, interimBack)
SCENE_OPERATIONS(EnableRewardObject, DisplayReward, LoadCarScene, ActivateAnims, EnableTopBars, PlayExtra)
SCENE_FIELDS(DisableRewardObject, Panel, Rewards_Panel, extra, glow_slight, glow_Full, topbars)
SCENE_OPERATIONS(DisableRewardObject, DisablePanel, PlayExtra, StopExtra, Activate_SlightGlow, Activate_FullGlow)
SCENE_FIELDS(EnableTopBar)
SCENE_FIELDS(EnableBackButtonInterimRewards, backButton)
SCENE_FIELDS(AnimateClaimButton, anim)
SCENE_OPERATIONS(AnimateClaimButton, Animate)

namespace
{

void StopAnimation(const Object& object)
{
    if (auto* animation = object.Get<Animator>()) animation->SetEnabled(false);
}

// Texts of the store that older scenes tag by the currency.
void WriteBalances()
{
    constexpr std::pair<const char*, PriceOptions> Tags[] = {{"storecoins_text", PriceOptions::COINS},
                                                             {"storebp_text", PriceOptions::BLUEPRINTS},
                                                             {"storekeys_text", PriceOptions::KEYS}};
    for (Text* text : FindComponents<Text>(true))
        for (const auto& [tag, currency] : Tags)
            if (text->Owner().HasTag(tag)) text->SetText(CurrencyOf(currency)->Balance());
}

}

void ShowTopBars(bool shown)
{
    for (const Box* bar : FindComponents<Box>(true))
        if (bar->Owner().HasTag("topbar")) bar->Owner().SetActive(shown);
}

Routine EnableRewardObject::DisplayReward()
{
    co_await Seconds(1);
    Show(RewardDisplay, true);
    StopAnimation(Owner());
    if (Owner().name == "SliderAnimationPanel_Car")
    {
        LoadCarScene();
        const auto* crate = FindComponent<VIPCrateManager>();
        if (auto* sound = crate ? crate->Owner().GetInChildren<AudioSource>() : nullptr) sound->Play();
    }
    else
    {
        ShowTopBars(true);
        WriteBalances();
    }
    Show(interimBack, true);
    if (Object* parent = Owner().Parent()) parent->SetActive(false);
    Owner().SetActive(false); // which ends this routine
}

void EnableRewardObject::LoadCarScene()
{
    const auto* crate = FindComponent<VIPCrateManager>();
    if (auto* screen = crate ? crate->Owner().GetInParents<engine::Group>() : nullptr) screen->SetShown(false);
}

// Each takes those of them that its controller knows.
void EnableRewardObject::ActivateAnims() const
{
    const auto* crate = FindComponent<VIPCrateManager>();
    if (!crate) return;
    for (Animator* part : crate->Owner().GetAllInChildren<Animator>(true))
    {
        part->SetTrigger("moveUp");
        part->SetBool("MoveForward", true);
        part->SetBool("Activate", true);
    }
}

Routine EnableRewardObject::EnableTopBars() { co_await Seconds(3); }

Routine DisableRewardObject::DisablePanel()
{
    co_await Seconds(0.5f);
    Show(Rewards_Panel, true);
    StopAnimation(Owner());
    Show(glow_slight, false);
    Show(glow_Full, false);
}

void DisableRewardObject::PlayExtra() const { Show(extra, true); }

void DisableRewardObject::StopExtra() const
{
    Show(extra, false);
    ShowTopBars(false);
}

void DisableRewardObject::Glow(const Ref<Object>& glow)
{
    Show(glow, true);
    if (!glow) return;
    for (ParticleEmitter* effect : glow->GetAllInChildren<ParticleEmitter>()) effect->Play();
}

void AnimateClaimButton::Animate(bool on)
{
    if (!anim) anim = Get<Animator>();
    if (anim) anim->SetBool("Animate", on);
}
