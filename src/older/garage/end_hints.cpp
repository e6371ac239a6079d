#include "older/garage/end_hints.h"

#include "engine/core/field_types.h"
#include "garage/offers/first_offers.h"
#include "ui/garage/customise/game_over_customization_handler.h"

SCENE_FIELDS(GameOverTutorial)
SCENE_FIELDS(GameOverHandTapDrive)
SCENE_FIELDS(GameOverHandTapPrice)
SCENE_FIELDS(DisableAlpha, color, image, outline, animator)
SCENE_FIELDS(DisableForOnboarding, kind, childsCount, layoutGroup, vertical)
SCENE_OPERATIONS(DisableForOnboarding, Onboarding)
SCENE_FIELDS(DisablePricingPanelOnbording, pricingpanel)

void DisableAlpha::OnCreate()
{
    if (first_offers::AreKnown()) return;
    if (!image) image = Get<Image>();
    if (!outline) outline = image;
    if (!animator) animator = Get<Animator>();
    if (image) image->color = color;
    if (outline) outline->strokeColor = color;
    if (animator) animator->SetEnabled(false);
}

void DisableForOnboarding::OnCreate()
{
    Newest::OnCreate();
    if (!vertical) vertical = Get<VerticalLayout>();
    if (!layoutGroup) layoutGroup = vertical;
    GameOverCustomizationHandler::presented.Add(this, [this](CustomiseOptions, bool isFirst) {
        if (isFirst) ShowOneOption();
    });
}

void DisableForOnboarding::Onboarding()
{
    if (!first_offers::AreKnown()) ShowOneOption();
}

void DisableForOnboarding::ShowOneOption() const
{
    if (layoutGroup) layoutGroup->SetEnabled(false); // else the option that is left would move
    for (const Ref<Object>& option : childsCount)
        if (option) option->SetActive(false);
    if (kind != "color" || childsCount.empty() || !childsCount.front()) return;
    const auto& options = childsCount.front()->Parent()->Children();
    auto *second = options.size() > 1 ? options[1]->Get<Box>() : nullptr, *first = childsCount.front()->Get<Box>();
    if (first && second) second->position = first->position;
}
