// What changes in a screen with the player's language: the order of a row, the size of a text, the way of an arrow.
#pragma once

#include "engine/ui/text.h"
#include "framework/localisation/global_localisation.h"
#include "framework/messaging/run_on_message.h"

// Does something when its object starts, and again with every other language.
class FollowsLanguage : public RunOnMessage<LocalisationChangedMessage>
{
protected:
    FollowsLanguage() { SubscribeType = SubscribeTypeOptions::StartDestroy; }
    virtual void Apply() = 0;
    void OnStart() override;

private:
    bool RunMethod(const LocalisationChangedMessage&) final;
};

// Screens turn round by themselves for languages read from the right. This does it for a part of one that stays as it is:
// a text panel of the driving display, a camera that looks past the cards, a car on show beside the buttons.
class ArabicUIFixer : public FollowsLanguage
{
    COMPONENT(ArabicUIFixer)

private:
    void Apply() override;

    bool isMirrored = false; // what has no box
};

// On an arrow that means back or on: points the way that the text runs.
class ArabicArrow : public FollowsLanguage
{
    COMPONENT(ArabicArrow)
    void Apply() override;
};
