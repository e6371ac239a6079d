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
// a text panel of the driving display.
class ArabicUIFixer : public FollowsLanguage
{
    COMPONENT(ArabicUIFixer)

private:
    void Apply() override;
};

// On an arrow that means back or on: points the way that the text runs.
class ArabicArrow : public FollowsLanguage
{
    COMPONENT(ArabicArrow)
    void Apply() override;
};

// On a text that fits itself into its box, where letters of a language need a size of their own.
class LocalisationFixerScript : public FollowsLanguage
{
    COMPONENT(LocalisationFixerScript)

public:
    bool japaneseRemoveBestFit = false, thaiRemoveBestFit = false, chineseRemoveBestFit = false;
    float targetTextSize = 28, thaiTargetTextSize = 15, chinesetargetTextSize = 70;
    bool arabicFix = true;  // tells older screens to turn the order of the lines
    bool arabicFit = false; // any size up to 30 that fits
    std::string LanguageNameJapanese = "Japanese", LanguageNameThai = "Thai";
    float currentTextSizeBackup = 2, minTextSizeBackup = 2, maxTextSizeBackup = 20;
    Ref<Text> textComponent;

private:
    void OnStart() override;
    void Apply() override;
    void ApplySize();
    float TargetSize() const; // 0: the text fits itself
};

class ArabicTextSizeSetter : public Component
{
    COMPONENT(ArabicTextSizeSetter)

public:
    float size = 1; // scale of the object

private:
    void OnStart() override;
};

class FrenchlanguageFitter : public Component
{
    COMPONENT(FrenchlanguageFitter)

public:
    float width = 0, height = 0; // of the box, in French
    float anchorX = 0, anchorY = 0;

private:
    void OnStart() override;
};

// For code that is no component: callbacks after each change of the language.
class LocalisationListener : public RunOnMessage<LocalisationChangedMessage>
{
    COMPONENT(LocalisationListener)

public:
    static inline std::vector<std::function<void()>> localisationChanged;

private:
    void OnCreate() override;
    bool RunMethod(const LocalisationChangedMessage&) override;
};

class LocaliseNames : public Component
{
    COMPONENT(LocaliseNames)
};
