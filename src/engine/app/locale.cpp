#include "engine/app/locale.h"

#include <utility>

namespace engine::locale
{

namespace
{

std::string code = "en_US";
bool isKnown = false;

// clang-format off
constexpr std::pair<std::string_view, std::string_view> Languages[] = {
    {"af", "Afrikaans"}, {"ar", "Arabic"}, {"be", "Belarusian"}, {"bg", "Bulgarian"},
    {"ca", "Catalan"}, {"cs", "Czech"}, {"da", "Danish"}, {"de", "German"},
    {"el", "Greek"}, {"en", "English"}, {"es", "Spanish"}, {"et", "Estonian"},
    {"eu", "Basque"}, {"fi", "Finnish"}, {"fil", "Filipino"}, {"fr", "French"},
    {"he", "Hebrew"}, {"hi", "Hindi"}, {"hu", "Hungarian"}, {"id", "Indonesian"},
    {"is", "Icelandic"}, {"it", "Italian"}, {"ja", "Japanese"}, {"kk", "Kazakh"},
    {"ko", "Korean"}, {"lt", "Lithuanian"}, {"lv", "Latvian"}, {"ms", "Malay"},
    {"nb", "Norwegian"}, {"nl", "Dutch"}, {"no", "Norwegian"}, {"pl", "Polish"},
    {"pt", "Portuguese"}, {"ro", "Romanian"}, {"ru", "Russian"}, {"sk", "Slovak"},
    {"sl", "Slovenian"}, {"sv", "Swedish"}, {"th", "Thai"}, {"tr", "Turkish"},
    {"uk", "Ukrainian"}, {"vi", "Vietnamese"}, {"zh", "ChineseSimplified"}, {"zh_HK", "ChineseTraditional"},
    {"zh_TW", "ChineseTraditional"},
};
// clang-format on

// The whole code first, then its language alone.
std::string_view LanguageOf(std::string_view wanted)
{
    for (size_t length : {wanted.size(), wanted.find('_')})
        for (auto [known, name] : Languages)
            if (wanted.substr(0, length) == known) return name;
    return {};
}

}

const std::string& Code() { return code; }
std::string Language() { return std::string(LanguageOf(code)); }
bool IsKnown() { return isKnown; }

bool Set(std::string_view codeOrLanguage)
{
    for (auto [known, name] : Languages)
        if (name == codeOrLanguage)
        {
            code = known;
            return isKnown = true;
        }
    if (LanguageOf(codeOrLanguage).empty()) return false;
    code = codeOrLanguage;
    return isKnown = true;
}

}
