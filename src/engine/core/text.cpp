#include "engine/core/text.h"

#include <numeric>
#include <unicode/locid.h>
#include <unicode/uchar.h>
#include <unicode/unistr.h>

namespace engine::text
{

namespace
{
icu::UnicodeString From(std::string_view text)
{
    return icu::UnicodeString::fromUTF8({text.data(), static_cast<int32_t>(text.size())});
}

std::string Utf8(const icu::UnicodeString& text)
{
    std::string bytes;
    return text.toUTF8String(bytes);
}

icu::Locale In(std::string_view language) { return icu::Locale(std::string(language).c_str()); }
}

std::string ToUpper(std::string_view text, std::string_view language) { return Utf8(From(text).toUpper(In(language))); }
std::string ToLower(std::string_view text, std::string_view language) { return Utf8(From(text).toLower(In(language))); }

std::string ToTitle(std::string_view text, std::string_view language)
{
    const std::u32string letters = Decode(text);
    auto isOfWord = [&](size_t i) { return i < letters.size() && (u_isalpha(letters[i]) || letters[i] == '\''); };
    std::string title;
    for (size_t end, start = 0; start < letters.size(); start = end)
    {
        for (end = start + 1; isOfWord(start) && isOfWord(end);) ++end;
        const std::string word = Encode(letters.substr(start, end - start));
        title += word == ToUpper(word, language) ? word : ToSentence(word, language);
    }
    return title;
}

std::string ToSentence(std::string_view text, std::string_view language)
{
    const icu::UnicodeString all = From(text);
    const int32_t first = all.moveIndex32(0, 1);
    return Utf8(all.tempSubString(0, first).toUpper(In(language)) + all.tempSubString(first).toLower(In(language)));
}

std::u32string Decode(std::string_view text)
{
    const icu::UnicodeString all = From(text);
    std::u32string letters(all.countChar32(), 0);
    UErrorCode error = U_ZERO_ERROR;
    all.toUTF32(reinterpret_cast<UChar32*>(letters.data()), static_cast<int32_t>(letters.size()), error);
    return letters;
}

std::string Encode(std::u32string_view text)
{
    return Utf8(icu::UnicodeString::fromUTF32(reinterpret_cast<const UChar32*>(text.data()),
                                              static_cast<int32_t>(text.size())));
}

std::vector<std::string> Split(std::string_view text, char separator)
{
    std::vector<std::string> parts;
    while (true)
    {
        size_t end = text.find(separator);
        parts.emplace_back(text.substr(0, end));
        if (end == std::string_view::npos) return parts;
        text.remove_prefix(end + 1);
    }
}

std::string Trim(std::string_view text)
{
    constexpr std::string_view Blank = " \t\r\n";
    size_t first = text.find_first_not_of(Blank);
    if (first == std::string_view::npos) return "";
    return std::string(text.substr(first, text.find_last_not_of(Blank) - first + 1));
}

std::string Replace(std::string text, std::string_view what, std::string_view with)
{
    for (size_t at = 0; !what.empty() && (at = text.find(what, at)) != std::string::npos; at += with.size())
        text.replace(at, what.size(), with);
    return text;
}

// By the letters that must be added, taken away or exchanged; capitals don't count.
std::string Nearest(std::string_view misspelt, const std::vector<std::string>& names)
{
    const std::string wanted = ToLower(misspelt);
    size_t least = wanted.size() / 4 + 2; // from here on it is another word
    std::string nearest;
    for (const std::string& name : names)
    {
        const std::string one = ToLower(name);
        if (one.ends_with("/" + wanted)) return name; // only its folder is missing
        std::vector<size_t> row(wanted.size() + 1);   // changes that lead to the first letters of the wanted word
        std::iota(row.begin(), row.end(), 0);
        for (char letter : one)
        {
            size_t before = row[0]++;
            for (size_t i = 1; i < row.size(); ++i)
                before = std::exchange(
                    row[i], std::min({row[i] + 1, row[i - 1] + 1, before + (wanted[i - 1] == letter ? 0 : 1)}));
        }
        if (row.back() >= least) continue;
        least = row.back();
        nearest = name;
    }
    return nearest;
}

std::string DidYouMean(std::string_view nearest)
{
    return nearest.empty() ? "" : "; did you mean \"" + std::string(nearest) + "\"?";
}

}
