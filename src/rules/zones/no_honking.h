#pragma once

#include "framework/localisation/localisable.h"
#include "rules/zones/judge.h"

// Honking at whoever is in the way there breaks its rule, once, as long as its object is there.
class NoHonking : public Component
{
    COMPONENT(NoHonking)

public:
    Ref<Object> at;   // a car that stands before the player's
    float reach = 25; // metres from it
    judge::Rule rule = judge::Rule::NoPassing;
    LocalisableText message;

private:
    void OnStart() override;
    void Hear();

    bool hasJudged = false;
};
