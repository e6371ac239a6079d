// Tags, lines, sizes and scripts.

#include "engine/core/text.h"
#include "engine/ui/text.h"
#include "engine/ui/text/font_face.h"
#include "engine/ui/text/rich_text.h"
#include "support/interface_test.h"

using namespace engine;

namespace
{

class TextTest : public InterfaceTest
{
protected:
    Text& AddText(std::string words, Vector2 room)
    {
        Object& object = CreateObject("Text", &canvas.Owner());
        object.Add<Box>().size = room;
        auto& text = object.Add<Text>();
        text.text = std::move(words);
        return text;
    }

    // What stands on the lines, letter for letter in the order of reading, without the spaces at their ends.
    static std::vector<std::string> LinesOf(Text& text)
    {
        const std::u32string letters = RichText::Parse(text.text, text.richText).letters;
        const TextLayout& layout = text.LayOut(text.Get<Box>()->Size());
        std::vector<std::string> lines;
        for (size_t i = 0; i < layout.Lines().size(); ++i)
        {
            const size_t begin = layout.Lines()[i].firstIndex;
            const size_t end = i + 1 < layout.Lines().size() ? layout.Lines()[i + 1].firstIndex : letters.size();
            lines.push_back(text::Trim(text::Encode(letters.substr(begin, end - begin))));
        }
        return lines;
    }

    static float WidthOf(Text& text) { return text.LayOut(text.Get<Box>()->Size()).Size().x; }
};

using Lines = std::vector<std::string>;

}

TEST_F(TextTest, TagsChangeTheLookAndSignsStay)
{
    // Each letter with its look: b, i, c for a colour, + for another size.
    auto read = [](std::string_view text) {
        const RichText rich = RichText::Parse(text, true);
        std::string read;
        for (size_t i = 0; i < rich.letters.size(); ++i)
        {
            const RichText::Look& look = rich.looks[rich.lookOf[i]];
            read += text::Encode(rich.letters.substr(i, 1));
            read += std::string(look.bold ? "b" : "") + (look.italic ? "i" : "") + (look.color ? "c" : "") +
                    (look.size > 0 || look.share != 1 ? "+" : "");
        }
        return read;
    };
    const std::pair<const char*, const char*> cases[] = {
        {"a<b>x<i>y</i></b>z", "axbybiz"},
        {"<color=#ff8800>x</color><color=\"#ff8800\">y</color>z", "xcycz"},
        {"<size=40>x</size><size=150%>y</size>z", "x+y+z"},
        {"1 < 2 > 1", "1 < 2 > 1"},
        {"<foo>x", "<foo>x"},
        {"<size=0>x", "<size=0>x"},
        {"<size=99999>x", "<size=99999>x"},
        {"<size=nan>x", "<size=nan>x"},
        {"<color=nocolour>x", "<color=nocolour>x"},
        {"x</b>y", "x</b>y"},
        {"<b>x", "xb"},
        {"<b", "<b"},
        {"<<b>x</b>>", "<xb>"},
        {"", ""},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(read(text), expected) << text;
    EXPECT_EQ(RichText::Parse("<b>x</b>", false).letters, U"<b>x</b>");
}

TEST_F(TextTest, LinesBreakBetweenWordsAndLongWordsWithinThem)
{
    Text& text = AddText("Give way to cars from the right\nThen go", {0, 400});
    const float whole = text.PreferredWidth();
    Box& box = *text.Get<Box>();
    box.size.x = whole;
    EXPECT_EQ(LinesOf(text), (Lines{"Give way to cars from the right", "Then go"})) << "it fits where it was made to";
    box.size.x = whole * 0.6f;
    EXPECT_EQ(LinesOf(text), (Lines{"Give way to cars", "from the right", "Then go"}));
    text.wrap = false;
    EXPECT_EQ(text.LineCount(), 2);

    text.wrap = true;
    text.text = "Drive on: lesson 85";
    box.size.x = text.PreferredWidth() * 0.95f;
    EXPECT_EQ(LinesOf(text), (Lines{"Drive on:", "lesson 85"})) << "a number stays with its word";
    box.size.x = whole * 0.6f;
    text.text = "Roundaboutroundaboutroundabout";
    EXPECT_GT(text.LineCount(), 1);
    EXPECT_LE(WidthOf(text), box.size.x + 0.5f);
    EXPECT_EQ(text.PreferredHeight(box.size.x), text.LayOut(box.size).Size().y);

    text.text = "Far more than one line of these can show, so it ends in dots";
    box.size = {300, 50};
    text.overflow = Text::Overflow::Dots;
    EXPECT_EQ(text.LineCount(), 1);
    EXPECT_LE(WidthOf(text), 300.5f);
    text.text = "Short";
    EXPECT_EQ(text.LayOut(box.size).LetterCount(), 5u) << "no dots without need";
    text.text = "";
    box.size.x = -10;
    EXPECT_EQ(text.LineCount(), 1) << "nothing to take away";
}

TEST_F(TextTest, BestFitIsTheLargestSizeThatFits)
{
    Text& text = AddText("Priority to the right", {400, 120});
    text.bestFit = true;
    text.maxSize = 200;
    for (bool wrap : {true, false})
    {
        text.wrap = wrap;
        text.bestFit = true;
        const float best = text.UsedSize();
        auto fits = [&](float size) {
            text.bestFit = false;
            text.size = size;
            const Vector2 used = text.LayOut({400, 120}).Size();
            return used.x <= 400.5f && used.y <= 120.5f;
        };
        EXPECT_GT(best, 20);
        EXPECT_TRUE(fits(best));
        EXPECT_FALSE(fits(best + 1));
    }
    text.bestFit = text.wrap = true;
    text.maxSize = 24;
    EXPECT_EQ(text.UsedSize(), 24);
    text.text = "A very very very long text";
    text.minSize = 18;
    text.Get<Box>()->size = {40, 20};
    EXPECT_EQ(text.UsedSize(), 18) << "nothing fits";

    auto& inner = CreateObject("Inner", &text.Owner()).Add<Text>();
    inner.text = text.text;
    EXPECT_EQ(inner.BestFitSize(18, 24), 18) << "without a box of its own it stands in the one around it";
}

TEST_F(TextTest, ArabicJoinsAndRunsFromTheRightWithNumbersInside)
{
    Text& text = AddText("سيارة 12", {800, 100});
    const TextLayout& layout = text.LayOut({800, 100});
    ASSERT_TRUE(layout.IsRightToLeft());
    std::map<uint32_t, TextLayout::Glyph> letters;
    for (const TextLayout::Glyph& letter : layout.Glyphs()) letters.emplace(letter.index, letter);
    EXPECT_GT(letters.at(0).position.x, letters.at(1).position.x);
    EXPECT_GT(letters.at(4).position.x, letters.at(6).position.x) << "the number stands left of the word";
    EXPECT_LT(letters.at(6).position.x, letters.at(7).position.x) << "and reads from the left";
    EXPECT_NEAR(letters.at(0).position.x + letters.at(0).width, 800, 1) << "it begins at the right edge";

    Text& alone = AddText("س", {800, 100});
    EXPECT_NE(alone.LayOut({800, 100}).Glyphs()[0].glyph, letters.at(0).glyph) << "joined letters look different";

    text.text = "Level 12 سيارة";
    EXPECT_FALSE(text.LayOut({800, 100}).IsRightToLeft()) << "the first letter decides";
    text.direction = Text::Direction::RightToLeft;
    EXPECT_TRUE(text.LayOut({800, 100}).IsRightToLeft());
}

TEST_F(TextTest, EveryLanguageHasItsLetters)
{
    for (const char* word :
         {"Ünïcödé", "Привет", "Γειά", "עצור", "قف", "停车", "止まれ", "멈춤", "หยุด", "Dừng lại", "½→"})
        for (char32_t letter : text::Decode(word))
            EXPECT_TRUE(Typeface::Default().FaceFor(letter, false).Has(letter)) << text::Encode({&letter, 1}) << word;
    // What no font has shows as an empty box, and broken bytes too.
    EXPECT_GT(WidthOf(AddText("\U000F1234", {800, 100})), 5);
    EXPECT_GT(WidthOf(AddText("a\xff\xfe", {800, 100})), WidthOf(AddText("a", {800, 100})) + 5);
}
