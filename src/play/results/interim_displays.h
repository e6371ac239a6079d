// Small parts of the results.
#pragma once

#include "engine/core/component.h"
#include "engine/ui/text.h"
#include "framework/localisation/global_localisation.h"

// The coins that signs kept and coins found have brought, beside those for stars or a won race, and what the drive has cost.
// Without either it goes.
class EarnedOnTheWay : public Component
{
    COMPONENT(EarnedOnTheWay)

public:
    Ref<Text> amount;
    Ref<Text> bluePrints, carParts; // those found, each on an element of its own; may be missing

private:
    void OnCreate() override;
    void Write();

    int earned = 0, paid = 0;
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
