// After a drive, on the card of a car that is the player's: it tries on something new, and says what that costs. Stands beside
// a CarCustomisationUI without tabs.
#pragma once

#include "engine/core/component.h"
#include "engine/core/object.h"
#include "engine/core/routine.h"
#include "engine/ui/text.h"
#include "garage/customise/looks_offer.h"

std::string NameOfOffer(CustomiseOptions kind); // in statistics

class GameOverCustomizationHandler : public Component
{
    COMPONENT(GameOverCustomizationHandler)

public:
    Ref<Object> otherwise; // shown where nothing is left to offer
    Ref<Text> title;
    // The first time there is one thing to choose, which glows, and a few words about it.
    Ref<Object> onBoardingSelectedGlow, tutorial;

    static inline Event<> presented; // something is on offer, the first time before the player counts as knowing that

    void ShowCustomizationOption();

private:
    void OnCreate() override;
    void OnEnable() override { StartRoutine(ShowOnceCarIsThere()); }
    Routine ShowOnceCarIsThere();
    void Introduce(const LooksOffer& offer);
    Routine ShowTutorial();
    void WriteTitle();

    CustomiseOptions offered = CustomiseOptions::NEONS;
};
