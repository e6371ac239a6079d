// Text layout: bidirectional order, shaping, line breaks, and with them the place of every glyph.
//
// A text is cut into runs that no line can break, each in one font and one direction, and shaped once.
// Lines are then filled at any size without shaping again, which makes finding the size that fits cheap.
#pragma once

#include "engine/ui/text/rich_text.h"
#include "engine/ui/text/typeface.h"

#include <limits>
#include <string>
#include <vector>

namespace engine
{

class FontFace;

struct TextStyle
{
    enum class Direction { Auto, LeftToRight, RightToLeft };

    Ref<Typeface> font;
    bool bold = false, italic = false, withTags = true;
    Direction direction = Direction::Auto;
    std::string language;

    bool operator==(const TextStyle&) const = default;
};

class TextLayout
{
public:
    static constexpr float Endless = std::numeric_limits<float>::infinity();

    struct Glyph
    {
        FontFace* face;
        uint32_t glyph;
        Vector2 position; // of its origin, in units from the upper left corner of the text; y grows upwards
        float size, width;
        float heavier; // units by which strokes are thicker than the font has them
        const RichText::Look* look;
        uint32_t index; // which letter of the text it shows
        bool rightToLeft;
    };
    struct Picture
    {
        Rect area;
        Sprite* sprite;
        size_t line;
    };
    struct Line
    {
        float baseline, width;
        size_t begin, end;   // of what Glyphs has
        uint32_t firstIndex; // of the text
    };

    // Shapes the text, if it has changed. The base is the size that sizes in tags are relative to.
    void SetText(std::string_view text, const TextStyle& style, float baseSize);
    // Fills the lines. A text that is not wrapped has as many lines as it has line feeds.
    void Fill(float size, float width, float lineSpacing);
    // The largest of these whole sizes at which it fits, without breaking words; the smallest where none
    // does.
    float FindSize(float smallest, float largest, Vector2 room, bool wrap, float lineSpacing);
    // Takes letters away at the end until the rest fits with three dots.
    void Shorten(Vector2 room, bool wrap, float lineSpacing);
    // 0 is the left, 0.5 the middle, 1 the right of this width.
    void Align(float share, float width);

    const std::vector<Glyph>& Glyphs() const { return glyphs; }
    const std::vector<Picture>& Pictures() const { return pictures; }
    const std::vector<Line>& Lines() const { return lines; }
    Vector2 Size() const; // of the lines as they are filled
    float FontSize() const { return size; }
    bool IsRightToLeft() const { return rightToLeft; }
    // Where a caret stands before a letter, from the upper left corner; y is that of the baseline.
    Vector2 CaretAt(uint32_t letter) const;
    // What letters from begin to before end cover, from the upper left corner.
    std::vector<Rect> AreasOf(uint32_t begin, uint32_t end) const;
    uint32_t LetterCount() const { return static_cast<uint32_t>(rich.letters.size()); }

private:
    struct ShapedGlyph
    {
        uint32_t glyph, index;
        float advance, x, y; // ems
    };
    struct Run
    {
        uint32_t begin, end; // letters of the text
        FontFace* face;
        const RichText::Look* look;
        uint8_t level; // odd ones run from right to left
        bool mayStart; // a line may begin with it
        bool isSpace, isLineFeed;
        float width = 0, heavier = 0;    // ems
        std::vector<ShapedGlyph> glyphs; // from the left to the right
    };
    using Runs = std::vector<const Run*>;

    void Shape();
    void ShapeRun(Run& run) const;
    const Typeface& Font() const;
    float SizeOf(const Run& run) const;
    float WidthOf(const Run& run) const { return run.width * SizeOf(run); }
    // The end of the word that begins with a run, and its width without the spaces after it.
    size_t EndOfWord(size_t first, float& width) const;
    float WithNumber(size_t first, size_t end) const; // 0: there is none
    static void PutInOrder(Runs& line);
    void AddLine(Runs line, bool isBroken, float lineSpacing);
    void AddToLine(const Run& run); // to the last one

    std::string source;
    TextStyle style;
    float baseSize = 0;
    RichText rich;
    bool rightToLeft = false;
    bool inLetters = false; // every letter is a run of its own: some word is longer than a line
    bool isShortened = false;
    std::vector<Run> runs;

    float size = 0, height = 0;
    std::vector<Glyph> glyphs;
    std::vector<Picture> pictures;
    std::vector<Line> lines;
};

}
