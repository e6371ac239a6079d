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

class EnableDisableBasedUponMultiplayerStatus : public Component
{
    COMPONENT(EnableDisableBasedUponMultiplayerStatus)

public:
    std::vector<Ref<Object>> WinObjects, LoseObjects; // shown after a race that was won, or lost

private:
    void OnEnable() override;
};
