#include "engine/core/text.h"

#include <cwctype>
#include <locale.h>
#include <numeric>

namespace engine::text
{

namespace
{
// The C library's tables for all of Unicode, whatever the language of the system.
locale_t Unicode()
{
    static const locale_t locale = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    return locale;
}

bool IsLetter(char32_t c) { return iswalpha_l(c, Unicode()); }

// Turkish has two letters where others have one: i with the capital İ, and ı with the capital I.
struct Letters
{
    bool turkish;
    char32_t Upper(char32_t c) const { return turkish && c == U'i' ? U'İ' : towupper_l(c, Unicode()); }
    char32_t Lower(char32_t c) const
    {
        if (turkish && c == U'I') return U'ı';
        return turkish && c == U'İ' ? U'i' : towlower_l(c, Unicode());
    }
};

template <class F>
std::string Change(std::string_view text, std::string_view language, F change)
{
    std::u32string letters = Decode(text);
    change(letters, Letters{language == "tr"});
    return Encode(letters);
}
}

std::string ToUpper(std::string_view text, std::string_view language)
{
    return Change(text, language, [](auto& letters, Letters in) {
        for (char32_t& c : letters) c = in.Upper(c);
    });
}

std::string ToLower(std::string_view text, std::string_view language)
{
    return Change(text, language, [](auto& letters, Letters in) {
        for (char32_t& c : letters) c = in.Lower(c);
    });
}

std::string ToTitle(std::string_view text, std::string_view language)
{
    return Change(text, language, [](auto& letters, Letters in) {
        for (size_t start = 0; start < letters.size(); ++start)
        {
            if (!IsLetter(letters[start])) continue;
            size_t end = start;
            bool allCapitals = true;
            while (end < letters.size() && (IsLetter(letters[end]) || letters[end] == '\''))
            {
                allCapitals &= letters[end] == in.Upper(letters[end]);
                ++end;
            }
            if (!allCapitals)
                for (size_t i = start; i < end; ++i)
                    letters[i] = i == start ? in.Upper(letters[i]) : in.Lower(letters[i]);
            start = end;
        }
    });
}

std::string ToSentence(std::string_view text, std::string_view language)
{
    return Change(text, language, [](auto& letters, Letters in) {
        for (size_t i = 0; i < letters.size(); ++i) letters[i] = i == 0 ? in.Upper(letters[i]) : in.Lower(letters[i]);
    });
}

std::u32string Decode(std::string_view text)
{
    std::u32string letters;
    letters.reserve(text.size());
    for (size_t i = 0; i < text.size();)
    {
        unsigned char first = text[i++];
        int more = first < 0x80            ? 0
                   : first >> 5 == 0b110   ? 1
                   : first >> 4 == 0b1110  ? 2
                   : first >> 3 == 0b11110 ? 3
                                           : -1;
        char32_t letter = more <= 0 ? first : first & (0x3f >> more);
        bool broken = more < 0;
        for (; more > 0 && !broken; --more)
        {
            broken = i >= text.size() || (text[i] & 0xc0) != 0x80;
            if (!broken) letter = letter << 6 | (text[i++] & 0x3f);
        }
        letters += broken || letter > 0x10ffff ? U'\ufffd' : letter;
    }
    return letters;
}

std::string Encode(std::u32string_view text)
{
    std::string bytes;
    bytes.reserve(text.size());
    for (char32_t c : text)
    {
        if (c < 0x80)
            bytes += static_cast<char>(c);
        else if (c < 0x800)
            bytes += {static_cast<char>(0xc0 | c >> 6), static_cast<char>(0x80 | (c & 0x3f))};
        else if (c < 0x10000)
            bytes += {static_cast<char>(0xe0 | c >> 12), static_cast<char>(0x80 | (c >> 6 & 0x3f)),
                      static_cast<char>(0x80 | (c & 0x3f))};
        else
            bytes += {static_cast<char>(0xf0 | c >> 18), static_cast<char>(0x80 | (c >> 12 & 0x3f)),
                      static_cast<char>(0x80 | (c >> 6 & 0x3f)), static_cast<char>(0x80 | (c & 0x3f))};
    }
    return bytes;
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
        std::vector<size_t> row(wanted.size() + 1); // changes that lead to the first letters of the wanted word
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

}
