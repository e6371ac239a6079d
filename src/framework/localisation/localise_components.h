// Components that keep texts and pictures in the player's language.
#pragma once

#include "engine/core/event.h"
#include "framework/localisation/localisable.h"
#include "framework/messaging/run_on_message.h"

namespace framework
{

// Writes the text of a key into the Text of its object.
class LocaliseText : public RunOnMessage<LocalisationChangedMessage>
{
    COMPONENT(LocaliseText)

public:
    LocaliseText() { SubscribeType = SubscribeTypeOptions::AwakeDestroy; } // hidden texts change too

    enum class ModifierType { None, LowerCase, UpperCase, Title, FirstCapital };

    std::string Key; // empty: what the text component shows at first
    ModifierType Modifier = ModifierType::None;
    Event<LocaliseText*> OnPreLocalise; // may replace PreLocaliseValue
    std::string PreLocaliseValue;

    void Localise();

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    bool RunMethod(const LocalisationChangedMessage& message) override;
};

// The same: a Text understands formatted words too.
class LocaliseRichText : public LocaliseText
{
    COMPONENT(LocaliseRichText)
};

// Shows the picture for the language in the Image or the SpriteRenderer of its object.
class LocaliseImage : public RunOnMessage<LocalisationChangedMessage>
{
    COMPONENT(LocaliseImage)

public:
    LocaliseImage() { SubscribeType = SubscribeTypeOptions::AwakeDestroy; }

    LocalisableSprite Sprite;

protected:
    void OnCreate() override;

private:
    bool RunMethod(const LocalisationChangedMessage& message) override;
    void Show();
};

class LocaliseSpriteRenderer : public LocaliseImage
{
    COMPONENT(LocaliseSpriteRenderer)
};

}
