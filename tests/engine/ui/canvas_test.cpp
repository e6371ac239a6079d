// What is drawn where: masks, bars that fill, and interfaces that stand in the world.

#include "engine/render/camera.h"
#include "engine/ui/button.h"
#include "engine/ui/painter.h"
#include "support/interface_test.h"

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
    Image image;
    auto draw = [&](const Rect& area, std::optional<Rect> mask = {}) {
        DrawList list;
        Painter painter(list, Atlas::OfScreen(), 1, 1);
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

    const Vector2 inside = camera.WorldToScreen({2.9f, 1.4f, 0}), outside = camera.WorldToScreen({3.1f, 1.4f, 0});
    EXPECT_NEAR(glm::distance(board.Box::ToScreen({90, 40}), inside), 0, 0.1f);
    Tap(inside);
    EXPECT_EQ(taps, 1);
    Tap(outside);
    EXPECT_EQ(taps, 1);
    sign.SetPosition({2, 1, -20});
    Tap(inside);
    EXPECT_EQ(taps, 1) << "behind the camera";
}
