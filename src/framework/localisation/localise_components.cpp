#include "framework/localisation/localise_components.h"

#include "engine/core/text.h"
#include "engine/ui/image.h"
#include "engine/ui/sprite_renderer.h"
#include "engine/ui/text.h"

namespace framework
{

SCENE_FIELDS(LocaliseText, Key, Modifier, OnPreLocalise)
SCENE_OPERATIONS(LocaliseText, Localise)
SCENE_FIELDS(LocaliseRichText)
SCENE_FIELDS(LocaliseImage, Sprite)
SCENE_FIELDS(LocaliseSpriteRenderer)

namespace
{
std::string Modified(const std::string& value, LocaliseText::ModifierType modifier)
{
    using enum LocaliseText::ModifierType;
    const std::string_view language = GlobalLocalisation::LanguageCode();
    switch (modifier)
    {
    case LowerCase: return text::ToLower(value, language);
    case UpperCase: return text::ToUpper(value, language);
    case Title: return text::ToTitle(value, language);
    case FirstCapital: return text::ToSentence(value, language);
    case None: break;
    }
    return value;
}
}

void LocaliseText::OnCreate()
{
    RunOnMessage::OnCreate();
    auto* text = Get<Text>();
    if (!text) return;
    if (Key.empty()) Key = text->text;
    // What appears in the middle of a frame is drawn once before it starts, and a key is nothing to read.
    const std::string words = Key.empty() ? "" : GlobalLocalisation::GetText(Key).value_or("");
    if (!words.empty()) text->SetText(Modified(words, Modifier));
}

void LocaliseText::OnStart()
{
    RunOnMessage::OnStart();
    Localise();
}

bool LocaliseText::RunMethod(const LocalisationChangedMessage&)
{
    Localise();
    return true;
}

void LocaliseText::Localise()
{
    if (Key.empty()) return;
    PreLocaliseValue = GlobalLocalisation::GetText(Key).value_or("");
    OnPreLocalise(this);
    auto* text = Get<Text>();
    if (text && !PreLocaliseValue.empty()) text->SetText(Modified(PreLocaliseValue, Modifier));
}

void LocaliseImage::OnCreate()
{
    RunOnMessage::OnCreate();
    Show();
}

bool LocaliseImage::RunMethod(const LocalisationChangedMessage&)
{
    Show();
    return true;
}

void LocaliseImage::Show()
{
    if (auto* image = Get<Image>()) image->SetSprite(Sprite.GetObject());
    if (auto* renderer = Get<SpriteRenderer>()) renderer->SetSprite(Sprite.GetObject());
}

}
