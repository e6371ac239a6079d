// A sentence of the instructor, for the player and, in English, for the statistics. Without the latter nothing is counted.
#pragma once

#include "engine/core/text.h"
#include "framework/localisation/localisable.h"

#include <string>

struct Notice
{
    std::string message, messageEnglish;

    static Notice Of(const LocalisableText& text) { return {text.FormatValue(), text.GetValue("English")}; }
    static Notice Plain(const std::string& text) { return {text, text}; }
    static Notice InCapitals(const LocalisableText& text)
    {
        return {engine::text::ToUpper(text.FormatValue(), GlobalLocalisation::LanguageCode()),
                engine::text::ToUpper(text.GetValue("English"))};
    }
};
