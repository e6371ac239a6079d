// What scenes show of a race.
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/items/level.h"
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

// What a race is about, on a text; a lesson has none.
class RaceRules : public Component
{
    COMPONENT(RaceRules)

public:
    static std::string Of(const framework::Level& race); // "Traffic lights · Speed limit"

private:
    void OnCreate() override;
};

// The same as signs: its children are named by their texts.
class RaceSigns : public Component
{
    COMPONENT(RaceSigns)

public:
    void Show(const framework::Level& race);
};

// On the question whether to leave a race: counts it, and the answer.
class RaceExitEvents : public Component
{
    COMPONENT(RaceExitEvents)

public:
    void YesButton() const;
    void NoButton() const;

private:
    void OnStart() override;
};

class EnableDisableBasedUponMultiplayerStatus : public Component
{
    COMPONENT(EnableDisableBasedUponMultiplayerStatus)

public:
    std::vector<Ref<Object>> WinObjects, LoseObjects; // shown after a race that was won, or lost

private:
    void OnEnable() override;
};
