// A text that authors write as it is, or as the key of a translated one.
#pragma once

#include "framework/localisation/format_text.h"

#include <string>
#include <string_view>

namespace framework
{

struct LocalisableText
{
    bool IsLocalised = false;
    std::string Data; // the key of a localised text, else the text itself

    static LocalisableText CreateLocalised(std::string key = "") { return {true, std::move(key)}; }
    static LocalisableText CreateNonLocalised(std::string text) { return {false, std::move(text)}; }

    bool IsLocalisedWithNoKey() const { return IsLocalised && Data.empty(); }
    // In the current language unless another is named. A key without a text shows itself.
    std::string GetValue(std::string_view language = "") const;
    std::string FormatValue(const TextParameters& parameters) const;
};

}
