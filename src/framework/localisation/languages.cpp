#include "framework/localisation/languages.h"

#include <algorithm>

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

const LanguageDefinition* FindByCode(std::string_view code)
{
    constexpr std::pair<std::string_view, std::string_view> Others[] = {
        {"he", "iw"},       {"nb", "no"},       {"nn", "no"},   {"zh_HK", "zh-TW"},
        {"zh_MO", "zh-TW"}, {"zh_TW", "zh-TW"}, {"zh", "zh-CN"}};
    // The whole code first, then its language alone.
    for (const std::string_view wanted : {code, code.substr(0, code.find('_'))})
    {
        const auto* other = std::ranges::find(Others, wanted, [](const auto& pair) { return pair.first; });
        const std::string_view known = other == std::end(Others) ? wanted : other->second;
        const auto* found = std::ranges::find(Table, known, &LanguageDefinition::Code);
        if (found != std::end(Table)) return found;
    }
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
