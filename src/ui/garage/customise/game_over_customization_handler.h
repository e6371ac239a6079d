// After a drive, on the card of a car that is the player's: it tries on something new, and says what that costs. Stands beside
// a CarCustomisationUI without tabs.
#pragma once

#include "engine/core/component.h"
#include "engine/core/object.h"
#include "engine/core/routine.h"
#include "engine/ui/text.h"
#include "garage/customise/looks_offer.h"

class GameOverCustomizationHandler : public Component
{
    COMPONENT(GameOverCustomizationHandler)

public:
    Ref<Object> otherwise; // shown where nothing is left to offer
    Ref<Text> title;
    // The first time there is one thing to choose, which glows, and a few words about it.
    Ref<Object> onBoardingSelectedGlow, tutorial;

    // Something is on offer for the player's car, and whether that is new to him.
    static inline Event<CustomiseOptions, bool> presented;

    void ShowCustomizationOption();

private:
    void OnCreate() override;
    void OnEnable() override { StartRoutine(ShowOnceCarIsThere()); }
    Routine ShowOnceCarIsThere();
    void Introduce();
    Routine ShowTutorial();
    void WriteTitle();

    CustomiseOptions offered = CustomiseOptions::NEONS;
};
