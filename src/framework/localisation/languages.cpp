#include "framework/localisation/languages.h"

namespace framework::Languages
{

namespace
{
// Hebrew keeps the older code: devices report it.
constexpr LanguageDefinition Table[] = {
    {"Afrikaans", "af"},
    {"Arabic", "ar"},
    {"Basque", "eu"},
    {"Belarusian", "be"},
    {"Bulgarian", "bg"},
    {"Catalan", "ca"},
    {"Chinese(Simplified)", "zh-CN"},
    {"Chinese(Traditional)", "zh-TW"},
    {"Czech", "cs"},
    {"Danish", "da"},
    {"Dutch", "nl"},
    {"English", "en"},
    {"Estonian", "et"},
    {"Finnish", "fi"},
    {"French", "fr"},
    {"German", "de"},
    {"Greek", "el"},
    {"Hebrew", "iw"},
    {"Hungarian", "hu"},
    {"Icelandic", "is"},
    {"Indonesian", "id"},
    {"Italian", "it"},
    {"Japanese", "ja"},
    {"Korean", "ko"},
    {"Latvian", "lv"},
    {"Lithuanian", "lt"},
    {"Malay", "ms"},
    {"Norwegian", "no"},
    {"Polish", "pl"},
    {"Portuguese", "pt"},
    {"Romanian", "ro"},
    {"Russian", "ru"},
    {"Serbian", "sr"},
    {"Slovak", "sk"},
    {"Slovenian", "sl"},
    {"Spanish", "es"},
    {"Swedish", "sv"},
    {"Thai", "th"},
    {"Turkish", "tr"},
    {"Ukrainian", "uk"},
    {"Vietnamese", "vi"},
};
}

std::span<const LanguageDefinition> All() { return Table; }

const LanguageDefinition* Find(std::string_view name)
{
    for (const LanguageDefinition& language : Table)
        if (language.Name == name) return &language;
    return nullptr;
}

std::vector<std::string_view> GetLanguageCodes()
{
    std::vector<std::string_view> codes;
    for (const LanguageDefinition& language : Table) codes.push_back(language.Code);
    return codes;
}

bool RunsFromRight(std::string_view code) { return code == "ar" || code == "iw"; }

}
