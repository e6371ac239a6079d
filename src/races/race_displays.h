// What scenes show of a race.
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/localisation/localisable.h"

// The opponent's flag, on an image.
class SetAiFlag : public Component
{
    COMPONENT(SetAiFlag)

private:
    void OnStart() override;
};

// The kind of the race and its prize, on a text: {0} and {1}. Nothing of a challenge.
class ShowRaceModeInfo : public Component
{
    COMPONENT(ShowRaceModeInfo)

public:
    LocalisableText TextFormat;

private:
    void OnEnable() override;
};

// On the text that asks for the belt: a race pays for it, which the opponent has earned already.
class BeltInRace : public Component
{
    COMPONENT(BeltInRace)

public:
    std::string key; // of the text for races; {0}: per cent of the score

private:
    void OnCreate() override;
};

class EnableDisableBasedUponMultiplayerStatus : public Component
{
    COMPONENT(EnableDisableBasedUponMultiplayerStatus)

public:
    std::vector<Ref<Object>> WinObjects, LoseObjects; // shown after a race that was won, or lost

private:
    void OnEnable() override;
};
