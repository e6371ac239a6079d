// Where elements stand: anchors, windows of other shapes, layouts.

#include "engine/ui/fit_content.h"
#include "engine/ui/layout.h"
#include "engine/ui/layout_element.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"
#include "support/interface_test.h"

using namespace engine;

namespace
{
using BoxTest = InterfaceTest;

// The pixels that an element covers.
Rect OnScreen(const Object& object)
{
    const Box& box = *object.Get<Box>();
    const Rect area = box.Area();
    const Vector2 low = box.ToScreen({area.x, area.y}), high = box.ToScreen(Vector2(area.x, area.y) + area.Size());
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void ExpectNear(const Rect& is, const Rect& wanted, const std::string& what)
{
    for (float Rect::*part : {&Rect::x, &Rect::y, &Rect::width, &Rect::height})
        EXPECT_NEAR(is.*part, wanted.*part, 0.05f) << what;
}
}

TEST_F(BoxTest, AnchorsHoldElementsInWindowsOfEveryShape)
{
    struct Case
    {
        std::string anchors;
        Vector2 position, size;
        Rect wide, square; // at 1920 x 1080, and at 1200 x 1200 where a unit is 0.625 pixels
    };
    for (const Case& each : {
             Case{"Center", {0, 0}, {200, 100}, {860, 490, 200, 100}, {537.5f, 568.75f, 125, 62.5f}},
             Case{"BottomRight", {-40, 40}, {200, 100}, {1680, 40, 200, 100}, {1050, 25, 125, 62.5f}},
             Case{"StretchTop", {0, -10}, {-80, 100}, {40, 970, 1840, 100}, {25, 1131.25f, 1150, 62.5f}},
             Case{"Stretch", {0, 0}, {0, 0}, {0, 0, 1920, 1080}, {0, 0, 1200, 1200}},
         })
    {
        Object& object = CreateObject(each.anchors, &canvas.Owner());
        Box& box = object.Add<Box>();
        box.anchors = *Anchors::Named(each.anchors);
        box.position = each.position;
        box.size = each.size;
        screen::SetSize(1920, 1080);
        ExpectNear(OnScreen(object), each.wide, each.anchors);
        screen::SetSize(1200, 1200);
        ExpectNear(OnScreen(object), each.square, each.anchors);
    }
}

TEST_F(BoxTest, MovingTheObjectMovesTheBox)
{
    Object& panel = Add("Panel", {100, 100, 400, 300});
    Object& coin = Add("Coin", {10, 20, 50, 50}, &panel);
    Frames(1);
    ExpectNear(OnScreen(coin), {110, 120, 50, 50}, "placed by its box");

    coin.SetPosition({500, 600, 0});
    Frames(1);
    EXPECT_EQ(coin.Get<Box>()->position, Vector2(400, 500));
    ExpectNear(OnScreen(coin), {500, 600, 50, 50}, "placed by its object");

    coin.SetParent(&canvas.Owner()); // and stays where it is
    Frames(1);
    ExpectNear(OnScreen(coin), {500, 600, 50, 50}, "in another parent");

    panel.SetLocalScale(Vector3(2));
    Object& copy = Instantiate(coin, &panel);
    Frames(1);
    ExpectNear(OnScreen(copy), {100 + 500 * 2, 100 + 600 * 2, 100, 100}, "a copy stands where its box says");
}

TEST_F(BoxTest, LayoutsArrangeWhatIsShown)
{
    Object& row = Add("Row", {0, 0, 500, 100});
    auto& layout = row.Add<HorizontalLayout>();
    layout.padding = {10, 10, 10, 10};
    layout.spacing = 20;
    layout.fillsHeight = true;
    Object* items[] = {&Add("A", {0, 0, 50, 30}, &row), &Add("B", {0, 0, 70, 30}, &row),
                       &Add("C", {0, 0, 90, 30}, &row)};
    items[1]->SetActive(false);
    Frames(1);
    ExpectNear(OnScreen(*items[0]), {10, 10, 50, 80}, "first");
    ExpectNear(OnScreen(*items[2]), {80, 10, 90, 80}, "after a hidden one");

    items[1]->SetActive(true);
    items[1]->Add<LayoutElement>().flexibleWidth = 1; // takes what is left over
    ui::UpdateLayout();
    ExpectNear(OnScreen(*items[1]), {80, 10, 500 - 20 - 40 - 140, 80}, "flexible");
    ExpectNear(OnScreen(*items[2]), {400, 10, 90, 80}, "pushed to the end");

    // A column that is as high as its content, with a grid in it.
    Object& column = Add("Column", {0, 200, 230, 0});
    column.Add<FitContent>().height = true;
    column.Get<Box>()->anchors = *Anchors::Named("BottomLeft");
    column.Add<VerticalLayout>().setsHeight = true;
    Add("Head", {0, 0, 230, 40}, &column).Add<LayoutElement>().height = 40;
    Object& grid = Add("Grid", {0, 0, 230, 0}, &column);
    auto& cells = grid.Add<GridLayout>();
    cells.cellSize = {100, 50};
    cells.spacing = {10, 10};
    Object* last = nullptr;
    for (int i = 0; i < 5; ++i) last = &Add("Cell", {0, 0, 1, 1}, &grid);
    Frames(1);
    ExpectNear(OnScreen(column), {0, 200, 230, 40 + 170}, "column");
    ExpectNear(OnScreen(*last), {0, 200, 100, 50}, "third row, first column");
}

TEST_F(BoxTest, WhereOneReadsFromTheRightAScreenTurnsRoundAndItsFingersWithIt)
{
    Object& panel = Add("Panel", {100, 0, 500, 200});
    Object& mark = Add("Mark", {10, 20, 50, 30}, &panel);
    Object& row = Add("Row", {0, 100, 500, 50}, &panel);
    row.Add<HorizontalLayout>().spacing = 20;
    Object &first = Add("First", {0, 0, 50, 50}, &row), &second = Add("Second", {0, 0, 70, 50}, &row);
    Object& wheel = Add("Wheel", {10, 60, 50, 30}, &panel);
    wheel.Get<Box>()->fromRight = false;
    Object& spoke = Add("Spoke", {5, 0, 10, 10}, &wheel);
    auto& slider = Add("Slider", {100, 300, 400, 50}).Add<Slider>();
    Object& view = Add("View", {0, 400, 1000, 100});
    auto& scroll = view.Add<ScrollView>();
    scroll.content = *Add("Content", {0, 0, 3000, 100}, &view).Get<Box>();
    scroll.inertia = false;

    const float width = screen::Width(), from = width - 100 - 500;
    for (int turn = 0; turn < 2; ++turn) // and on a second time, as by somebody who tries the languages
    {
        Canvas::readsFromRight = true;
        Frames(1);
        ExpectNear(OnScreen(mark), {from + 500 - 10 - 50, 20, 50, 30}, "hangs from the right");
        ExpectNear(OnScreen(first), {from + 500 - 50, 100, 50, 50}, "first from the right");
        ExpectNear(OnScreen(second), {from + 500 - 50 - 20 - 70, 100, 70, 50}, "second from the right");
        ExpectNear(OnScreen(spoke), {from + 500 - 10 - 50 + 5, 60, 10, 10}, "within what stays as it is");
        Tap({width - 100 - 100, 325});
        EXPECT_NEAR(slider.value, 0.25f, 0.01f);
        Touch(1, input::Phase::Began, {width - 500, 450});
        Touch(1, input::Phase::Moved, {width - 300, 450});
        Touch(1, input::Phase::Ended, {width - 300, 450});
        Frames(1);
        EXPECT_NEAR(OnScreen(scroll.content->Owner()).x, width - 3000 + 200 * (turn + 1), 1) << "follows the finger";

        Canvas::readsFromRight = false;
        Frames(1);
        ExpectNear(OnScreen(mark), {110, 20, 50, 30}, "as before");
        ExpectNear(OnScreen(second), {100 + 70, 100, 70, 50}, "second from the left");
    }
}
