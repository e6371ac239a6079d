// A part of the interim screen that the language decides.
#pragma once

#include "engine/core/component.h"

// A picture with English words gives way to a text in all other languages.
class InterimLanguageHandler : public Component
{
    COMPONENT(InterimLanguageHandler)

public:
    Ref<Object> ImageEnglish, TextLocalised;

private:
    void OnStart() override;
};
