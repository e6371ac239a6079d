#include "older/screens/language_sizes.h"

#include "engine/core/field_types.h"
#include "engine/ui/box.h"
#include "engine/ui/canvas.h"

SCENE_FIELDS(LocalisationFixerScript, japaneseRemoveBestFit, thaiRemoveBestFit, chineseRemoveBestFit, targetTextSize,
             thaiTargetTextSize, chinesetargetTextSize, arabicFix, arabicFit, LanguageNameJapanese, LanguageNameThai)
SCENE_FIELDS(ArabicTextSizeSetter, size)
SCENE_FIELDS(FrenchlanguageFitter, width, height, anchorX, anchorY)
SCENE_FIELDS(LocalisationListener)
SCENE_FIELDS(LocaliseNames)

namespace
{
bool Speaks(std::string_view language) { return GlobalLocalisation::Language() == language; }
}

void LocalisationFixerScript::OnStart()
{
    textComponent = Get<Text>();
    FollowsLanguage::OnStart();
    if (!textComponent || !arabicFit) return;
    textComponent->bestFit = true;
    textComponent->minSize = 1;
    textComponent->size = textComponent->maxSize = 30;
}

void LocalisationFixerScript::Apply()
{
    if (!textComponent) return;
    if (japaneseRemoveBestFit || thaiRemoveBestFit || chineseRemoveBestFit) ApplySize();
    if (!arabicFix) return;
    const float spacing = std::abs(textComponent->lineSpacing);
    textComponent->lineSpacing = Canvas::readsFromRight ? -spacing : spacing;
}

float LocalisationFixerScript::TargetSize() const
{
    if (japaneseRemoveBestFit && Speaks(LanguageNameJapanese)) return targetTextSize;
    if (thaiRemoveBestFit && Speaks(LanguageNameThai)) return thaiTargetTextSize;
    const bool isChinese = GlobalLocalisation::LanguageCode().starts_with("zh");
    return chineseRemoveBestFit && isChinese ? chinesetargetTextSize : 0;
}

void LocalisationFixerScript::ApplySize()
{
    Text& text = *textComponent;
    const float target = TargetSize();
    if (target > 0 && text.bestFit)
    {
        minTextSizeBackup = text.minSize;
        maxTextSizeBackup = text.maxSize;
        currentTextSizeBackup = text.size;
        text.size = target;
        text.bestFit = false;
    }
    else if (target == 0 && !text.bestFit)
    {
        text.minSize = minTextSizeBackup;
        text.maxSize = maxTextSizeBackup;
        text.bestFit = true;
    }
}

void ArabicTextSizeSetter::OnStart()
{
    if (Canvas::readsFromRight) Owner().SetLocalScale(Vector3(size));
}

void FrenchlanguageFitter::OnStart()
{
    if (auto* box = Get<Box>(); box && Speaks("French")) box->size = {width, height};
}

void LocalisationListener::OnCreate()
{
    SubscribeType = SubscribeTypeOptions::AwakeDestroy;
    RunOnMessage::OnCreate();
    KeepAcrossScenes(Owner());
}

bool LocalisationListener::RunMethod(const LocalisationChangedMessage&)
{
    for (const auto& callback : localisationChanged) callback();
    return true;
}
