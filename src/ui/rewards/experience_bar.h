// The way to the next level of experience, as a bar that fills and starts anew.
#pragma once

#include "engine/core/event.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/localisation/global_localisation.h"
#include "framework/messaging/run_on_message.h"
#include "ui/helpers/language_layout.h"

class CalculateXP : public Component
{
    COMPONENT(CalculateXP)

public:
    Ref<Image> XPFillSlider;
    Ref<Text> XPLevelText;
    Ref<Object> XPBarGlow; // while it fills
    float duration = 3;    // seconds
    bool waits = false;    // until it is told to fill
    Event<> filled;        // also where there was nothing new

    void UpdateXP(); // fills up to what the player has now
    void Finish();   // it is full at once

private:
    void OnStart() override;
    Routine Fill(float from, float to);
    void Show(float experience);
    void ShowFull();
};

// On a text: the player's title.
class ShowXPSkilllevel : public framework::RunOnMessage<framework::LocalisationChangedMessage>
{
    COMPONENT(ShowXPSkilllevel)

public:
    void Show();

private:
    void OnEnable() override;
    bool RunMethod(const framework::LocalisationChangedMessage&) override;
};

// How much of the career is done.
class CalculateCareerProgress : public FollowsLanguage
{
    COMPONENT(CalculateCareerProgress)

public:
    Ref<Text> percentageText;
    Ref<Image> progressSlider; // none, or a bar

    static int GetPercentage();

private:
    void Apply() override;
};
