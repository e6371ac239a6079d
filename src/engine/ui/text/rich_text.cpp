/*
 * Splits a tagged text into plain letters and the looks they have. Parse walks through the text,
 * keeps the current look and a stack of open tags, and lets Apply change the look for an opening
 * tag. Letters don't hold their look but an index into the list of looks. What is not understood
 * as a tag stays in the text as ordinary letters.
 */
#include "engine/ui/text/rich_text.h"

#include "engine/core/palette.h"
#include "engine/core/text.h"

#include <charconv>

namespace engine
{

bool RichText::Look::operator==(const Look& other) const
{
    return bold == other.bold && italic == other.italic && color == other.color && size == other.size &&
           share == other.share && sprite == other.sprite;
}

namespace
{
// Changes the look as an opening tag says; false for what is no tag.
bool Apply(std::string_view tag, RichText::Look& look)
{
    const size_t equals = std::min(tag.find('='), tag.size());
    const std::string_view name = tag.substr(0, equals);
    std::string_view value = tag.substr(std::min(equals + 1, tag.size()));
    if (value.size() > 1 && value.front() == '"' && value.back() == '"') value = value.substr(1, value.size() - 2);
    if (name == "b") return look.bold = true;
    if (name == "i") return look.italic = true;
    if (name == "color") return (look.color = palette::Parse(value)).has_value();
    if (name == "sprite") return look.sprite = resources::Load<Sprite>(value);
    if (name != "size") return false;
    constexpr float Largest = 1000; // no screen has room for more
    float number = 0;
    const auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), number);
    // Written as a negation so that "nan", which from_chars accepts, is refused too.
    if (error != std::errc() || !(number > 0 && number <= Largest)) return false;
    // "120%" gives the share 1.2 and no size of its own; "40" gives size 40 and the share 1. Each
    // sets both fields, so an inner size tag replaces the outer one.
    const bool isShare = end != value.data() + value.size() && *end == '%';
    look.size = isShare ? 0 : number;
    look.share = isShare ? number / 100 : 1;
    return true;
}
}

RichText RichText::Parse(std::string_view text, bool withTags)
{
    RichText rich;
    std::vector<std::pair<std::string, Look>> open; // a tag with the look before it
    Look look;
    auto add = [&](std::u32string_view letters) {
        // A look is stored when it differs from the last one stored: "a<b>b</b>c" gives three
        // looks, with the indices 0, 1, 2.
        if (rich.looks.empty() || rich.looks.back() != look) rich.looks.push_back(look);
        rich.letters += letters;
        rich.lookOf.resize(rich.letters.size(), static_cast<uint16_t>(rich.looks.size() - 1));
    };
    while (!text.empty())
    {
        const size_t end = text.find('>');
        if (!withTags || text[0] != '<' || end == std::string_view::npos)
        {
            // The search starts at 1, as a '<' at the front without any '>' is text here. So at
            // least one byte is taken in each round.
            const size_t next = withTags ? std::min(text.find('<', 1), text.size()) : text.size();
            add(text::Decode(text.substr(0, next)));
            text.remove_prefix(next);
            continue;
        }
        std::string_view tag = text.substr(1, end - 1);
        const Look before = look;
        // An end closes the innermost open tag and brings back the whole look from before it. In
        // "<b><i>x</b>" the end does not match the i, so it is shown as letters.
        if (tag.starts_with('/') && !open.empty() && open.back().first == tag.substr(1))
        {
            look = open.back().second;
            open.pop_back();
        }
        else if (Apply(tag, look))
        {
            // A sprite stands for one letter and needs no end, so its look is taken back at once.
            if (look.sprite)
            {
                add(std::u32string(1, SpriteLetter));
                look = before;
            }
            else
                open.emplace_back(tag.substr(0, tag.find('=')), before);
        }
        else
        {
            add(U"<"); // just a sign
            text.remove_prefix(1);
            continue;
        }
        text.remove_prefix(end + 1);
    }
    return rich;
}

}
