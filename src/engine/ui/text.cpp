/*
 * Lays out a text for its box, measures it for others and draws it. LayOut collects what the lines
 * depend on in a Request and works again when that differs from the last one. Measure and
 * BestFitSize use the same layout object for their trials, so they clear the stored request and
 * the next LayOut starts afresh. TopOf reads the finished layout, so LayOut has to come before it,
 * as it does in Draw.
 */
#include "engine/ui/text.h"

#include "engine/app/screen.h"
#include "engine/ui/box.h"
#include "engine/ui/canvas.h"
#include "engine/ui/shape.h"
#include "engine/ui/text/glyph_drawing.h"

namespace engine
{

SCENE_FIELDS(Text, text, font, size, bestFit, minSize, maxSize, bold, italic, richText, align, upright, wrap, overflow,
             lineSpacing, direction, language, lowerColor, outlineWidth, outlineColor, shadow)
SCENE_OPERATIONS(Text, SetText)

namespace
{
// Pixels of a font's size. In a small window a text grows up to that, and may then stand a little out of its box.
constexpr float Readable = 10, Higher = 1.3f, Wider = 1.1f;

// The size in units below which this text should not fall, or 0 where nothing needs raising. At
// 0.25 pixels for a unit, size 36 shows as 9 pixels, which is under 10; with a canvas scale of
// 0.25 the answer is 10 / 0.25 = 40.
float ReadableSize(const Text& text)
{
    const float pixels = std::min(screen::Width() / Canvas::Reference.x, screen::Height() / Canvas::Reference.y);
    if ((text.bestFit ? text.minSize : text.size) * pixels >= Readable) return 0;
    const Canvas* canvas = Canvas::Of(text.Owner());
    return canvas && canvas->where == Canvas::Where::Screen ? std::ceil(Readable / canvas->ScaleFactor()) : 0;
}

// Mirrors an alignment for a turned text: Start and Left become Right, Right and End become Left.
Text::Align FromTheRight(Text::Align align)
{
    using enum Text::Align;
    return align == Center ? Center : align == Start || align == Left ? Right : Left;
}
}

Text::Request Text::RequestFor(Vector2 room) const
{
    const float most = bestFit ? maxSize : size;
    return {text,
            {font, bold, italic, richText, direction, language},
            size,
            bestFit ? minSize : size,
            most,
            ReadableSize(*this),
            std::abs(lineSpacing),
            bestFit,
            wrap,
            overflow,
            IsTurned() ? FromTheRight(align) : align,
            room};
}

const TextLayout& Text::LayOut(Vector2 room)
{
    const Request wanted = RequestFor(room);
    // A layout without lines is filled again even for an equal request.
    if (wanted == laidOut && !layout.Lines().empty()) return layout;
    laidOut = wanted;
    layout.SetText(text, wanted.style, size);
    float used = wanted.minSize;
    if (used < wanted.maxSize) used = layout.FindSize(used, wanted.maxSize, room, wrap, wanted.lineSpacing);
    Vector2 most = room;
    // Readability goes before the box: the size may grow up to the readable one in a room 1.3
    // times as high. Only a text that does not wrap also gets more width, as wrapped lines must
    // keep to the box.
    if (used < wanted.readable)
    {
        most *= Vector2(wrap ? 1 : Wider, Higher);
        used = layout.FindSize(used, wanted.readable, most, wrap, wanted.lineSpacing);
    }
    layout.Fill(used, wrap ? room.x : TextLayout::Endless, wanted.lineSpacing);
    if (overflow == Overflow::Dots) layout.Shorten(most, wrap, wanted.lineSpacing);
    const bool fromRight = layout.IsRightToLeft();
    // The share of a line's free room that goes to its left: 0 is flush left, 1 flush right. Start
    // and End change sides with the direction of the text.
    const float share = wanted.align == Align::Center                             ? 0.5f
                        : wanted.align == Align::Right                            ? 1.0f
                        : wanted.align == (fromRight ? Align::Start : Align::End) ? 1.0f
                                                                                  : 0.0f;
    layout.Align(share, room.x);
    return layout;
}

float Text::TopOf(float height) const { return (layout.Size().y - height) * static_cast<float>(upright) / 2; }

float Text::UsedSize() { return LayOut(Owner().GetInParents<Box>()->Size()).FontSize(); }

int Text::LineCount() { return static_cast<int>(LayOut(Owner().GetInParents<Box>()->Size()).Lines().size()); }

float Text::BestFitSize(float smallest, float largest)
{
    layout.SetText(text, RequestFor({0, 0}).style, size);
    laidOut = {};
    return layout.FindSize(smallest, largest, Owner().GetInParents<Box>()->Size(), wrap, std::abs(lineSpacing));
}

Vector2 Text::Measure(float width, Measured& known)
{
    const Request wanted = RequestFor({width, 0});
    if (wanted == known.request) return known.size;
    layout.SetText(text, wanted.style, size);
    layout.Fill(std::max(wanted.maxSize, wanted.readable), wrap ? width : TextLayout::Endless, wanted.lineSpacing);
    // The layout now holds the measured lines, not those of the box.
    laidOut = {};
    known = {wanted, layout.Size()};
    return known.size;
}

float Text::PreferredWidth() { return Measure(TextLayout::Endless, onOneLine).x; }
float Text::PreferredHeight(float width) { return Measure(width, inWidth).y; }

void Text::Draw(Painter& painter, const Rect& area)
{
    if (text.empty()) return;
    const TextLayout& lines = LayOut(area.Size());
    if (overflow == Overflow::Cut) painter.CutOff(area, {0, 0});
    // The layout counts y from 0 downwards into the negative, so its origin is the upper edge of
    // the area, moved by TopOf.
    const Vector2 upperLeft(area.x, area.y + area.height + TopOf(area.height));
    for (Rect behind : lines.AreasOf(marked.begin, marked.end))
    {
        behind.x += upperLeft.x;
        behind.y += upperLeft.y;
        shape::Fill(painter, behind, size / 8, {marked.color, marked.color});
    }
    DrawGlyphs(painter, lines, upperLeft, {color, lowerColor, italic, outlineWidth, outlineColor, shadow});
}

bool Text::Describe(Fingerprint& print) const
{
    print.Add(color, text, font.Get(), size, bestFit, minSize, maxSize, bold, italic, richText, align, upright, wrap,
              overflow, lineSpacing, direction, language, lowerColor, outlineWidth, outlineColor, marked, IsTurned());
    shadow.Describe(print);
    return true;
}

}
