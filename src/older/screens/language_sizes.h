// Texts and boxes that have another size in some languages.
#pragma once

#include "engine/ui/text.h"
#include "ui/helpers/language_layout.h"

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
