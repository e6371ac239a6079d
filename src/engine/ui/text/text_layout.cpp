/*
 * Breaks a text into lines and places its glyphs. SetText parses the tags and calls Shape, which
 * cuts the letters into runs of one font, look and direction and shapes them in ems. Fill then
 * builds lines at a given size, so FindSize can try many sizes without shaping each time. Shorten
 * and Align work on the filled lines and come after it. CaretAt and AreasOf read the result.
 * Places count from the upper left corner, with y falling below 0.
 */
#include "engine/ui/text/text_layout.h"

#include "engine/ui/text/font_face.h"

#include <fribidi.h>
#include <hb.h>
#include <unicode/ubrk.h>
#include <unicode/uchar.h>
#include <unicode/uscript.h>
#include <unicode/ustring.h>

namespace engine
{

namespace
{

constexpr float PictureHeight = 1.2f, PictureDepth = 0.25f; // of sprites among letters, ems

// Marks where a break may come before a letter: lines may break there, or clusters of letters begin.
std::vector<bool> FindBreaks(UBreakIteratorType kind, const std::u32string& letters, const std::string& language)
{
    // One more than there are letters, for the break at the very end.
    std::vector<bool> breaks(letters.size() + 1);
    std::u16string text;
    // ICU counts in UTF-16 units, this code in letters. A letter beyond U+FFFF takes two units,
    // and both lead back to its index; one that can't be encoded adds no unit.
    std::vector<size_t> letterAt;
    for (size_t i = 0; i < letters.size(); ++i)
    {
        char16_t units[2];
        int32_t count = 0;
        UBool failed = false;
        U16_APPEND(units, count, 2, static_cast<UChar32>(letters[i]), failed);
        text.append(units, failed ? 0 : count);
        letterAt.resize(text.size(), i);
    }
    letterAt.push_back(letters.size());

    static std::map<std::pair<int, std::string>, UBreakIterator*> iterators; // finding the rules takes long
    UErrorCode error = U_ZERO_ERROR;
    UBreakIterator*& iterator = iterators[{kind, language}];
    if (!iterator) iterator = ubrk_open(kind, language.empty() ? "en" : language.c_str(), nullptr, 0, &error);
    if (iterator) ubrk_setText(iterator, text.data(), static_cast<int32_t>(text.size()), &error);
    // If ICU reports an error, no break is marked and the text counts as one word.
    if (U_SUCCESS(error))
        for (int32_t at = ubrk_first(iterator); at != UBRK_DONE; at = ubrk_next(iterator)) breaks[letterAt[at]] = true;
    return breaks;
}

// The bidirectional level of each letter: how deep it stands in text of the other direction.
std::vector<FriBidiLevel> FindBidiLevels(const std::u32string& letters, TextStyle::Direction direction,
                                         bool& rightToLeft)
{
    std::vector<FriBidiLevel> levels(letters.size());
    rightToLeft = direction == TextStyle::Direction::RightToLeft;
    constexpr char32_t FirstRightToLeft = 0x590;
    // No letter below this one runs from right to left, so plain Latin text keeps its levels of 0
    // and skips the costly part.
    if (!rightToLeft && std::ranges::none_of(letters, [](char32_t c) { return c >= FirstRightToLeft; })) return levels;

    const auto count = static_cast<FriBidiStrIndex>(letters.size());
    const auto* text = reinterpret_cast<const FriBidiChar*>(letters.data());
    std::vector<FriBidiCharType> types(letters.size());
    std::vector<FriBidiBracketType> brackets(letters.size());
    fribidi_get_bidi_types(text, count, types.data());
    fribidi_get_bracket_types(text, count, types.data(), brackets.data());
    if (direction == TextStyle::Direction::Auto)
        rightToLeft = FRIBIDI_IS_RTL(fribidi_get_par_direction(types.data(), count));
    // Levels are found paragraph by paragraph, each with its line feed, but with one base
    // direction for the whole text. "ab\ncd" is split into 0 to 3 and 3 to 5; without a further
    // line feed, find gives npos and the minimum leads to the end.
    for (FriBidiStrIndex begin = 0; begin < count;)
    {
        const auto end = static_cast<FriBidiStrIndex>(std::min(letters.find(U'\n', begin), letters.size() - 1) + 1);
        FriBidiParType base = rightToLeft ? FRIBIDI_PAR_RTL : FRIBIDI_PAR_LTR;
        const FriBidiLevel highest = fribidi_get_par_embedding_levels_ex(types.data() + begin, brackets.data() + begin,
                                                                         end - begin, &base, levels.data() + begin);
        // FriBidi returns the highest level plus one, so 0 means that it failed.
        if (highest == 0) throw std::bad_alloc();
        begin = end;
    }
    return levels;
}

// Signs that all scripts share, and marks on letters, stay in the font of what stands before them.
bool FollowsPrevious(char32_t letter)
{
    UErrorCode error = U_ZERO_ERROR;
    const UScriptCode script = uscript_getScript(static_cast<UChar32>(letter), &error);
    // ASCII is left out: its spaces and digits choose their face anew.
    return letter > 0x7f && (script == USCRIPT_COMMON || script == USCRIPT_INHERITED);
}

bool IsSpace(char32_t letter) { return letter == ' ' || letter == '\t' || letter == U'\u3000'; }

}

void TextLayout::SetText(std::string_view text, const TextStyle& wanted, float base)
{
    // A shortened text has lost letters, so it is parsed again even when nothing else changed.
    if (source == text && style == wanted && baseSize == base && !isShortened) return;
    source = text;
    style = wanted;
    baseSize = base;
    // A new text starts with whole words again; Fill cuts them into letters if one proves too
    // wide.
    isShortened = inLetters = false;
    rich = RichText::Parse(text, style.withTags);
    Shape();
}

// Cuts the letters into runs and shapes them. Runs point into rich.looks, and glyphs carry these
// pointers on, so that list must not change while they are in use.
void TextLayout::Shape()
{
    runs.clear();
    const std::u32string& text = rich.letters;
    const auto levels = FindBidiLevels(text, style.direction, rightToLeft);
    const auto lineBreaks = FindBreaks(UBRK_LINE, text, style.language);
    const auto letterBreaks = inLetters ? FindBreaks(UBRK_CHARACTER, text, style.language) : std::vector<bool>();
    const Typeface& font = Font();
    FontFace* face = nullptr;
    for (uint32_t i = 0; i < text.size(); ++i)
    {
        const RichText::Look* look = &rich.looks[rich.lookOf[i]];
        const bool isSpace = IsSpace(text[i]), isLineFeed = text[i] == '\n';
        if (!face || !FollowsPrevious(text[i]) || !face->Has(text[i]))
            face = &font.FaceFor(isLineFeed ? U' ' : text[i], style.bold || look->bold);
        const Run* last = runs.empty() ? nullptr : &runs.back();
        // A run ends where font, look, direction or kind changes, and wherever a line may break,
        // so lines can be built from whole runs. Sprites and line feeds stand alone. Cuts between
        // letters do not set mayStart, so the pieces still count as one word.
        const bool joins = last && last->face == face && last->look == look && last->level == levels[i] &&
                           last->isSpace == isSpace && !isLineFeed && !last->isLineFeed && !look->sprite &&
                           !lineBreaks[i] && !(inLetters && letterBreaks[i]);
        if (joins)
            runs.back().end = i + 1;
        else
            runs.push_back({i, i + 1, face, look, static_cast<uint8_t>(levels[i]), lineBreaks[i], isSpace, isLineFeed});
    }
    for (Run& run : runs) ShapeRun(run);
}

void TextLayout::ShapeRun(Run& run) const
{
    if (run.isLineFeed) return;
    if (const Sprite* sprite = run.look->sprite)
    {
        // In ems, like all widths of runs: a picture of 64 by 32 is 1.2 * 64 / 32 = 2.4 wide. The
        // lower limit of 1 avoids a division by zero.
        run.width = PictureHeight * sprite->Size().x / std::max(sprite->Size().y, 1.0f);
        return;
    }
    static hb_buffer_t* buffer = hb_buffer_create();
    hb_buffer_reset(buffer);
    // The letters around the run decide how its first and last join.
    hb_buffer_add_utf32(buffer, reinterpret_cast<const uint32_t*>(rich.letters.data()),
                        static_cast<int>(rich.letters.size()), run.begin, static_cast<int>(run.end - run.begin));
    // Odd levels run from right to left.
    hb_buffer_set_direction(buffer, run.level % 2 ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    hb_buffer_guess_segment_properties(buffer);
    if (!style.language.empty()) hb_buffer_set_language(buffer, hb_language_from_string(style.language.c_str(), -1));
    hb_shape(run.face->Shaper(), buffer, nullptr, 0);

    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
    const float em = 1 / run.face->UnitsPerEm();
    run.heavier = Font().HeavierFor(*run.face, style.bold || run.look->bold);
    const float gap = run.heavier / 2; // thicker letters need more room
    for (unsigned i = 0; i < count; ++i)
    {
        // A mark without an advance gets no gap either, or it would push the next letter away.
        const float advance = places[i].x_advance ? places[i].x_advance * em + gap : 0;
        run.glyphs.push_back(
            {infos[i].codepoint, infos[i].cluster, advance, places[i].x_offset * em, places[i].y_offset * em});
        run.width += advance;
    }
}

const Typeface& TextLayout::Font() const { return style.font ? *style.font : Typeface::Default(); }

float TextLayout::SizeOf(const Run& run) const
{
    // Sizes from tags keep their proportion to the base when the text shrinks: with base 36 and a
    // tag of 72, a layout at 18 shows these letters at 36.
    return size * run.look->share * (run.look->size > 0 ? run.look->size / baseSize : 1);
}

// Returns the run after the word that starts at first, and gives its width without the spaces at
// its end, which may hang over the line's edge. Spaces are held back and count once something
// follows them within the word. At least one run is taken, so first has to be a valid index.
size_t TextLayout::EndOfWord(size_t first, float& width) const
{
    float spaces = width = 0;
    size_t end = first;
    do {
        const float own = WidthOf(runs[end]);
        if (!runs[end].isSpace)
            width += std::exchange(spaces, 0) + own;
        else
            spaces += own;
        ++end;
    } while (end < runs.size() && !runs[end].mayStart && !runs[end - 1].isLineFeed);
    return end;
}

// The width of a word and of a number behind it, which it takes along into the next line: "lesson 85".
float TextLayout::WithNumber(size_t first, size_t end) const
{
    float width = 0, number = 0;
    const uint32_t next = end < runs.size() ? runs[end].begin : 0;
    const auto at = [&](uint32_t before) { return static_cast<UChar32>(rich.letters[next - before]); };
    // Looks back from the next run: for "lesson 85" it begins with 8, before which stand a space
    // and the letter n. Anything else gives 0, which changes nothing in Fill.
    if (next < 2 || !u_isdigit(at(0)) || at(1) != U' ' || !u_isalpha(at(2))) return 0;
    for (size_t i = first; i < end; ++i) width += WidthOf(runs[i]);
    EndOfWord(end, number);
    return width + number;
}

// Fills lines greedily, word by word, with the runs that Shape made. It replaces all lines, glyphs
// and pictures, so Align has to be called again afterwards.
void TextLayout::Fill(float fontSize, float room, float lineSpacing)
{
    size = fontSize;
    height = 0;
    glyphs.clear();
    pictures.clear();
    lines.clear();
    room += 0.01f; // a box that was made to fit is not too narrow by a rounding error
    Runs line;
    float used = 0, wordWidth = 0;
    auto breakLine = [&](bool isBroken) {
        AddLine(std::exchange(line, {}), isBroken, lineSpacing);
        used = 0;
    };
    for (size_t first = 0, end; first < runs.size(); first = end)
    {
        end = EndOfWord(first, wordWidth);
        const float withNumber = WithNumber(first, end);
        // With room for 100, 60 used, a word of 30 and 50 together with its number, the line
        // breaks before the word, since 60 + 50 is too much. If both don't fit even on a line of
        // their own, the word's width alone decides.
        if (used > 0 && used + (withNumber <= room ? std::max(wordWidth, withNumber) : wordWidth) > room)
            breakLine(true);
        if (wordWidth > room && !inLetters)
        {
            // Shape makes new runs, so the half-built line with its pointers is given up and
            // filling starts over. The flag lets this happen once at most and stays set until
            // SetText works again.
            inLetters = true;
            Shape();
            return Fill(fontSize, room, lineSpacing);
        }
        for (size_t i = first; i < end; ++i)
        {
            const float width = WidthOf(runs[i]);
            // Needed for words cut into letters, which may break at each run. Spaces never start a
            // new line here.
            if (used > 0 && used + width > room && !runs[i].isSpace) breakLine(true);
            line.push_back(&runs[i]);
            used += width;
        }
        if (runs[end - 1].isLineFeed) breakLine(false);
    }
    // The last line is added even when empty: a text that ends with a line feed gets an empty line
    // for the caret, and an empty text has one line.
    breakLine(false);
}

// From the left to the right: turns what is written the other way, from the innermost outwards.
void TextLayout::PutInOrder(Runs& line)
{
    // Runs with the levels 0 1 2 1, called a b c d, become a d c b: level 2 turns c alone, level 1
    // turns b c d.
    uint8_t highest = 0;
    for (const Run* run : line) highest = std::max(highest, run->level);
    for (uint8_t level = highest; level > 0; --level)
        for (auto begin = line.begin(); begin != line.end();)
        {
            auto isWithin = [&](const Run* run) { return run->level >= level; };
            begin = std::find_if(begin, line.end(), isWithin);
            const auto end = std::find_if_not(begin, line.end(), isWithin);
            std::reverse(begin, end);
            begin = end;
        }
}

void TextLayout::AddLine(Runs line, bool isBroken, float lineSpacing)
{
    // The standard face sets the least height, so empty lines and lines of small letters are not
    // flatter than others.
    const FontFace& main = Font().FaceFor(U'x', style.bold);
    float ascent = main.Ascent() * size, descent = main.Descent() * size;
    // Read before the spaces go and the order changes, while the front is still the first in
    // reading order.
    const uint32_t firstIndex = line.empty() ? LetterCount() : line.front()->begin;
    while (isBroken && !line.empty() && line.back()->isSpace) line.pop_back();
    for (const Run* run : line)
    {
        ascent = std::max(ascent, run->face->Ascent() * SizeOf(*run));
        descent = std::max(descent, run->face->Descent() * SizeOf(*run));
    }
    const float natural = ascent + descent, spaced = natural * lineSpacing;
    // Extra spacing goes above each line but the first. With ascent 30, descent 10 and spacing
    // 1.5, the first baseline is at -30 and the height 40; the second is at -40 - 30 - 20 = -90
    // and the height 100.
    const float baseline = -height - ascent - (lines.empty() ? 0 : spaced - natural);
    height = descent - baseline;
    lines.push_back({baseline, 0, glyphs.size(), 0, firstIndex});
    PutInOrder(line);
    for (const Run* run : line) AddToLine(*run);
    lines.back().end = glyphs.size();
}

// Places a run behind what the line holds already, turning ems into units. AddLine calls it in the
// order from left to right, so adding up the widths is enough.
void TextLayout::AddToLine(const Run& run)
{
    Line& line = lines.back();
    const float em = SizeOf(run);
    if (Sprite* sprite = run.look->sprite)
        pictures.push_back({{line.width, line.baseline - PictureDepth * em, WidthOf(run), PictureHeight * em},
                            sprite,
                            lines.size() - 1});
    float x = line.width;
    for (const ShapedGlyph& glyph : run.glyphs)
    {
        glyphs.push_back({run.face,
                          glyph.glyph,
                          {x + glyph.x * em, line.baseline + glyph.y * em},
                          em,
                          glyph.advance * em,
                          run.heavier * em,
                          run.look,
                          glyph.index,
                          run.level % 2 == 1});
        x += glyph.advance * em;
    }
    line.width += WidthOf(run);
}

Vector2 TextLayout::Size() const
{
    float width = 0;
    for (const Line& line : lines) width = std::max(width, line.width);
    return {width, height};
}

// Searches the whole sizes by halving and returns the largest that fits; between 10 and 60 it
// tries 35 first. The smallest is never tried and is returned when nothing else fits. The lines
// are left as the last trial made them, so callers have to Fill with the result.
float TextLayout::FindSize(float smallest, float largest, Vector2 room, bool wrap, float lineSpacing)
{
    auto fits = [&](float candidate) {
        // Set before the words are measured, as their widths depend on it.
        size = candidate;
        float word = 0;
        for (size_t next = 0; next < runs.size() && wrap;)
        {
            next = EndOfWord(next, word);
            // Refused before Fill, which would cut the word into letters and then call it fitting.
            if (word > room.x) return false;
        }
        Fill(candidate, wrap ? room.x : Endless, lineSpacing);
        return Size().x <= room.x + 0.5f && Size().y <= room.y + 0.5f;
    };
    int low = static_cast<int>(smallest), high = static_cast<int>(std::max(smallest, largest));
    while (low < high)
    {
        // Rounded up, so that low moves in each round and the loop ends.
        const int middle = (low + high + 1) / 2;
        if (fits(static_cast<float>(middle)))
            low = middle;
        else
            high = middle - 1;
    }
    return static_cast<float>(low);
}

// Cuts letters off the end until the text fits with three dots behind it. Fill has to come first,
// as its size and lines are the starting point.
void TextLayout::Shorten(Vector2 room, bool wrap, float lineSpacing)
{
    const float width = wrap ? room.x : Endless;
    // One line may be too high, since taking letters away would not help.
    auto fits = [&] { return Size().x <= room.x + 0.5f && (Size().y <= room.y + 0.5f || lines.size() == 1); };
    if (fits() || rich.letters.empty()) return;
    isShortened = true;
    const RichText whole = rich;
    auto keep = [&](size_t count) {
        // Only letters and their indices are replaced. The list of looks stays, as runs point into
        // it, and the dots take the look of the last letter kept.
        rich.letters = whole.letters.substr(0, count) + U'…';
        rich.lookOf = whole.lookOf;
        rich.lookOf.resize(count);
        rich.lookOf.push_back(count ? whole.lookOf[count - 1] : 0);
        Shape();
        Fill(size, width, lineSpacing);
    };
    // At least one letter has to make way, as the whole text did not fit.
    size_t low = 0, high = whole.letters.size() - 1;
    while (low < high)
    {
        const size_t middle = (low + high + 1) / 2;
        keep(middle);
        if (fits())
            low = middle;
        else
            high = middle - 1;
    }
    while (low > 0 && IsSpace(whole.letters[low - 1])) --low;
    // The last trial may have kept another number of letters, so the chosen one is laid out again.
    keep(low);
}

// Moves each line by its share of the free width: a line of 120 in a width of 200 moves by 40 at
// 0.5. It adds to the present places, so it may run once after each Fill.
void TextLayout::Align(float share, float width)
{
    auto shift = [&](const Line& line) { return (width - line.width) * share; };
    for (const Line& line : lines)
        for (size_t i = line.begin; i < line.end; ++i) glyphs[i].position.x += shift(line);
    for (Picture& picture : pictures) picture.area.x += shift(lines[picture.line]);
}

// The place on the baseline before the letter with this index. The nearest glyphs are sought by
// index and not by place, as the two orders differ where directions mix.
Vector2 TextLayout::CaretAt(uint32_t index) const
{
    if (lines.empty()) return {0, 0};
    size_t at = 0;
    while (at + 1 < lines.size() && lines[at + 1].firstIndex <= index) ++at;
    const Line& line = lines[at];
    const Glyph *next = nullptr, *previous = nullptr;
    for (size_t i = line.begin; i < line.end; ++i)
    {
        const Glyph& glyph = glyphs[i];
        if (glyph.index >= index && (!next || glyph.index < next->index)) next = &glyph;
        if (glyph.index < index && (!previous || glyph.index > previous->index)) previous = &glyph;
    }
    // The caret stands where reading enters the letter: at its left edge, or at the right one if
    // it runs from right to left. Behind the last letter of a line the sides are swapped.
    if (next) return {next->position.x + (next->rightToLeft ? next->width : 0), line.baseline};
    if (previous) return {previous->position.x + (previous->rightToLeft ? 0 : previous->width), line.baseline};
    return {0, line.baseline};
}

std::vector<Rect> TextLayout::AreasOf(uint32_t begin, uint32_t end) const
{
    constexpr float Above = 0.95f, Below = 0.28f; // ems
    std::vector<Rect> areas;
    for (const Line& line : lines)
    {
        bool joins = false; // letters side by side share an area
        // Glyphs are visited from left to right, so a selection across both directions can give
        // several areas on one line. An empty range gives none.
        for (size_t i = line.begin; i < line.end && begin < end; ++i)
        {
            const Glyph& glyph = glyphs[i];
            const bool isWithin = glyph.index >= begin && glyph.index < end;
            // Stretches the last area to the right edge of this glyph instead of adding its width,
            // which closes gaps between them.
            if (isWithin && joins)
                areas.back().width = glyph.position.x + glyph.width - areas.back().x;
            else if (isWithin)
                areas.push_back({glyph.position.x, line.baseline - Below * size, glyph.width, (Above + Below) * size});
            joins = isWithin;
        }
    }
    return areas;
}

}
