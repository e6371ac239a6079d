// A sentence of the instructor, for the player and, in English, for the statistics. Without the latter nothing is counted.
#pragma once

#include "core/state/modes.h"
#include "engine/core/text.h"
#include "framework/localisation/localisable.h"

#include <string>

struct Notice
{
    std::string message, messageEnglish;
    LocalisableText text; // where it comes from, if from anywhere

    // In the language of now: the player may have chosen another since.
    std::string Words() const { return text.IsLocalised ? text.FormatValue() : message; }

    static Notice Of(const LocalisableText& text) { return {text.FormatValue(), text.GetValue("English"), text}; }
    static Notice Of(const char* key) { return Of(LocalisableText::CreateLocalised(key)); }
    static Notice Plain(const std::string& text) { return {text, text}; }
    static Notice InCapitals(const LocalisableText& text)
    {
        return {engine::text::ToUpper(text.FormatValue(), GlobalLocalisation::LanguageCode()),
                engine::text::ToUpper(text.GetValue("English")), text};
    }
};
