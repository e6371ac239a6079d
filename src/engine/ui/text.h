// A text in any language, sharp at every size. Scripts that join their letters or run from right to left do
// so by themselves, with numbers and foreign words inside.
//
// Tags: <b>, <i>, <color=gold>, <color=#ff8800>, <size=40>, <size=120%>, each with its end, and
// <sprite=UI/Icons/Coin>.
#pragma once

#include "engine/ui/graphic.h"
#include "engine/ui/image.h"
#include "engine/ui/text/text_layout.h"

#include <string>

namespace engine
{

class Text : public Graphic
{
    COMPONENT(Text)

public:
    enum class Align {
        Start,
        Left,
        Center,
        Right,
        End
    }; // Start is the left, or the right for a text that begins there
    enum class Upright { Top, Middle, Bottom };
    enum class Overflow { Show, Cut, Dots };
    using Direction = TextStyle::Direction; // Auto, LeftToRight, RightToLeft; Auto: as its first letter

    Text() { catchesPointer = false; }

    std::string text;
    Ref<Typeface> font;   // none: the standard one
    float size = 36;      // units
    bool bestFit = false; // the largest size from minSize to maxSize that fits into the box
    float minSize = 10, maxSize = 60;
    bool bold = false, italic = false;
    bool richText = true;

    Align align = Align::Start;
    Upright upright = Upright::Middle;
    bool wrap = true;
    Overflow overflow = Overflow::Show;
    float lineSpacing = 1; // 1 is the font's own. Only its magnitude counts
    Direction direction = Direction::Auto;
    std::string language; // "ja", "zh-TW", where letters differ from country to country

    std::optional<Color> lowerColor; // letters flow into this colour downwards
    float outlineWidth = 0;          // units, around the letters
    Color outlineColor{0, 0, 0, 1};
    Shadow shadow;

    // These letters stand on a colour: what is selected in a text field.
    struct Marked
    {
        uint32_t begin = 0, end = 0;
        Color color;
    } marked;

    void SetText(std::string_view value) { text = value; }
    void SetText(int value) { text = std::to_string(value); }

    // As laid out in its box now.
    float UsedSize(); // the font size that best fit has chosen
    int LineCount();
    float BestFitSize(float smallest, float largest); // what best fit between these would choose
    float PreferredWidth() override;                  // on one line
    float PreferredHeight(float width) override;

    void Draw(Painter& painter, const Rect& area) override;
    bool Describe(Fingerprint& print) const override;

    // Where the letters stand in a box of this size, and how far they begin below its upper edge.
    const TextLayout& LayOut(Vector2 room);
    float TopOf(float height) const;

private:
    // All that the lines depend on.
    struct Request
    {
        std::string text;
        TextStyle style;
        float size = 0, minSize = 0, maxSize = 0, readable = 0, lineSpacing = 1;
        bool bestFit = false, wrap = false;
        Overflow overflow = Overflow::Show;
        Align align = Align::Start;
        Vector2 room{0};

        bool operator==(const Request&) const = default;
    };
    struct Measured
    {
        Request request;
        Vector2 size{0};
    };
    Request RequestFor(Vector2 room) const;
    Vector2 Measure(float width, Measured& known);

    TextLayout layout;
    Request laidOut;
    Measured onOneLine, inWidth;
};

}
