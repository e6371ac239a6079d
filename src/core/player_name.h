// The player's name, as written in the settings.
#pragma once

#include "engine/core/event.h"
#include "engine/ui/text.h"
#include "framework/items/item_messages.h"
#include "framework/localisation/localisable.h"

std::string NameOfPlayer(); // empty until one is written. Plain text: show it without tags
inline engine::Event<> playerRenamed;

// Shows it on its text.
class ShowPlayerName : public engine::Component
{
    COMPONENT(ShowPlayerName)

public:
    LocalisableText withoutName; // until then

private:
    void OnCreate() override;
    void OnEnable() override { Show(); }
    void Show();
};
