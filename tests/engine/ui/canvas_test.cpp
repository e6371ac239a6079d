// What is drawn where: masks, bars that fill, and interfaces that stand in the world.

#include "engine/render/camera.h"
#include "engine/ui/button.h"
#include "engine/ui/painter.h"
#include "engine/ui/text.h"
#include "support/interface_test.h"
#include "support/picture_test.h"

using namespace engine;

namespace
{

// The rectangle that an image covers on its list.
Rect Covered(const DrawList& list)
{
    Vector2 low(1e9f), high(-1e9f);
    for (const DrawVertex& vertex : list.vertices)
        if (vertex.color >> 24 > 127) low = glm::min(low, vertex.position), high = glm::max(high, vertex.position);
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void ExpectNear(const Rect& a, const Rect& b)
{
    EXPECT_NEAR(a.x, b.x, 1);
    EXPECT_NEAR(a.y, b.y, 1);
    EXPECT_NEAR(a.width, b.width, 1.5f);
    EXPECT_NEAR(a.height, b.height, 1.5f);
}

}

using CanvasTest = InterfaceTest;

TEST_F(CanvasTest, MasksAndFillsCutPicturesOff)
{
    auto& image = CreateObject("Picture").Add<Image>();
    auto draw = [&](const Rect& area, std::optional<Rect> mask = {}) {
        DrawList list;
        Painter painter(list, TextureAtlas::OfScreen(), 1, 1);
        if (mask) painter.CutOff(*mask, {0, 0});
        image.Draw(painter, area);
        painter.Flush();
        return Covered(list);
    };
    ExpectNear(draw({0, 0, 200, 100}), {0, 0, 200, 100});
    ExpectNear(draw({0, 0, 200, 100}, Rect{50, -10, 60, 70}), {50, 0, 60, 60});
    image.fillAmount = 0.25f;
    ExpectNear(draw({0, 0, 200, 100}), {0, 0, 50, 100});
    image.fillReversed = true;
    image.fill = Image::Fill::Vertical;
    ExpectNear(draw({0, 0, 200, 100}), {0, 75, 200, 25});
    image.fillReversed = false;
    image.fill = Image::Fill::Radial;
    ExpectNear(draw({0, 0, 200, 100}), {100, 50, 100, 50});

    image.fill = Image::Fill::Horizontal;
    image.radius = 50;
    ExpectNear(draw({0, 0, 400, 100}), {0, 0, 100, 100});
    image.fillAmount = 0.05f;
    ExpectNear(draw({0, 0, 400, 100}), {0, 40, 20, 20});
}

TEST_F(CanvasTest, SignsInTheWorldCanBeTouched)
{
    Object& eye = CreateObject("Eye");
    eye.tag = "MainCamera";
    eye.SetPosition({0, 1, -10});
    auto& camera = eye.Add<Camera>();

    Object& sign = CreateObject("Sign");
    auto& board = sign.Add<Canvas>();
    board.where = Canvas::Where::World;
    board.size = {200, 100};
    sign.SetPosition({2, 1, 0});
    sign.SetLocalScale(Vector3(0.01f));
    sign.Add<Image>();
    int taps = 0;
    sign.Add<Button>().clicked.Add(&board, [&] { ++taps; });
    Frames(1);

    const Vector2 inside(camera.WorldToScreen({2.9f, 1.4f, 0})), outside(camera.WorldToScreen({3.1f, 1.4f, 0}));
    EXPECT_NEAR(glm::distance(board.Box::ToScreen({90, 40}), inside), 0, 0.1f);
    Tap(inside);
    EXPECT_EQ(taps, 1);
    Tap(outside);
    EXPECT_EQ(taps, 1);
    sign.SetPosition({2, 1, -20});
    Tap(inside);
    EXPECT_EQ(taps, 1) << "behind the camera";
}

TEST_F(CanvasTest, AScreenOfManyLargeDrawingsIsNotDrawnAnewForEver)
{
    TextureAtlas& atlas = TextureAtlas::OfScreen();
    const Bitmap large{600, 8, std::vector<uint8_t>(600 * 8 * 4)};
    unsigned drawn = atlas.Generation() - 1;
    int times = 0;
    for (int frame = 0; frame < 10; ++frame)
    {
        if (std::exchange(drawn, atlas.Generation()) != atlas.Generation())
        {
            ++times;
            for (int i = 0; i < 40; ++i) atlas.Add(large);
        }
        atlas.Tidy();
    }
    EXPECT_EQ(times, 2);
}

using CanvasDataTest = AssetTest;

TEST_F(CanvasDataTest, EveryFieldOfAGraphicCountsAsAChange)
{
    Write("resources/Dot.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="8" height="8"/>)");
    Write("resources/Letters.asset.json", R"({"type": "Typeface", "regular": ["Quicksand-Bold"]})");
    const std::map<std::string, std::string> values = {
        {"align", "\"Right\""},
        {"bestFit", "true"},
        {"bold", "true"},
        {"border", "[1, 1, 1, 1]"},
        {"color", "\"#ff0000\""},
        {"crops", "true"},
        {"direction", "\"RightToLeft\""},
        {"fill", "\"Radial\""},
        {"fillAmount", "0.5"},
        {"fillReversed", "true"},
        {"font", "\"Letters\""},
        {"italic", "true"},
        {"language", "\"ja\""},
        {"lineSpacing", "2"},
        {"lowerColor", "\"#ff0000\""},
        {"maxSize", "99"},
        {"minSize", "5"},
        {"outlineColor", "\"#ff0000\""},
        {"outlineWidth", "2"},
        {"overflow", "\"Dots\""},
        {"preserveAspect", "true"},
        {"radius", "3"},
        {"richText", "false"},
        {"shadow", R"({"blur": 3})"},
        {"size", "11"},
        {"sprite", "\"Dot\""},
        {"strokeColor", "\"#ff0000\""},
        {"strokeWidth", "2"},
        {"text", "\"x\""},
        {"upright", "\"Top\""},
        {"wrap", "false"},
    };
    for (const std::string type : {"Image", "Text"})
    {
        const ClassInfo& info = *classes::Find(type);
        std::string scene = R"({"name": "plain", "components": [{"type": ")" + type + "\"}]}";
        std::vector<std::string> fields{"color"};
        for (const Field& field : *info.fields) fields.push_back(field.name);
        for (const std::string& field : fields)
        {
            ASSERT_TRUE(values.contains(field)) << "a new field? Describe has to add it: " << field;
            scene += fmt::format(R"(, {{"name": "{0}", "components": [{{"type": "{1}", "{0}": {2}}}]}})", field, type,
                                 values.at(field));
        }
        WriteScene(type, scene);
        LoadScene(type);
        auto printOf = [](const std::string& name) {
            Fingerprint print;
            EXPECT_TRUE(FindObject("/" + name)->Get<Graphic>()->Describe(print));
            return print.Value();
        };
        for (const std::string& field : fields) EXPECT_NE(printOf(field), printOf("plain")) << type << "." << field;
    }
}

TEST_F(CanvasDataTest, WhatIsWrongInAnElementIsNamedAndTheRestIsRead)
{
    WriteScene("Broken", R"({"name": "Panel", "components": [
        {"type": "Canvas"},
        {"type": "Image", "color": "no colour", "sprite": "No/Such", "fill": "Sideways", "radius": 7},
        {"type": "Slider", "handle": "Missing", "max": "many", "value": 0.5}],
        "children": [{"name": "Child", "components": [{"type": "Box", "anchors": "Somewhere", "size": [3, 4]}]}]})");
    Write("resources/Empty.svg", "");
    log::Capture log;
    EXPECT_FALSE(resources::Load<Sprite>("Empty"));
    EXPECT_TRUE(log.Contains("Empty.svg is broken"));
    LoadScene("Broken");
    for (const char* field : {"color", "sprite", "fill", "handle", "max", "anchors"})
        EXPECT_EQ(std::ranges::count_if(log.Lines(),
                                        [&](const log::Capture::Line& line) {
                                            return line.text.find("Broken.scene.json") != std::string::npos &&
                                                   line.text.find("/Panel") != std::string::npos &&
                                                   line.text.find(field) != std::string::npos;
                                        }),
                  1)
            << field;
    EXPECT_EQ(FindObject("/Panel")->Get<Image>()->radius, 7);
    EXPECT_EQ(FindObject("/Panel/Child")->Get<Box>()->size, Vector2(3, 4));
}

TEST_F(PictureTest, ACanvasShowsWhatHasChanged)
{
    width = 192;
    height = 108;
    render::OpenOffscreen(width, height);
    Object& canvas = CreateObject("Canvas");
    canvas.Add<Canvas>();
    Object& panel = CreateObject("Panel", &canvas);
    panel.Add<Box>().size = {200, 200};
    Object& child = CreateObject("Child", &panel);
    child.Add<Box>().size = {100, 100};
    auto& image = child.Add<Image>();
    image.color = {1, 0, 0, 1};
    Shoot();
    Shoot();
    EXPECT_EQ(Pixel(96, 54), "#ff0000");
    image.color = {0, 1, 0, 1};
    Shoot();
    EXPECT_EQ(Pixel(96, 54), "#00ff00");
    panel.Get<Box>()->position.x = 500;
    Shoot();
    EXPECT_EQ(Pixel(96, 54), "#000000");
    EXPECT_EQ(Pixel(146, 54), "#00ff00");
    panel.SetActive(false);
    Shoot();
    EXPECT_EQ(Pixel(146, 54), "#000000");
}
