// Dragging, gliding and springing back.

#include "engine/ui/scroll_view.h"
#include "engine/ui/scrollbar.h"
#include "support/interface_test.h"

using namespace engine;
using input::Phase;

namespace
{

// A window of 300 x 300 onto a column that is 1000 high, shown from its lower end.
class ScrollViewTest : public InterfaceTest
{
protected:
    // As a finger does it: in steps, a frame each.
    void DragBy(float way, int steps, int finger = 1)
    {
        float y = 150;
        Touch(finger, Phase::Began, {50, y});
        for (int i = 0; i < steps; ++i) Touch(finger, Phase::Moved, {50, y += way / steps});
        Touch(finger, Phase::Ended, {50, y});
    }
    float Position() const { return content.position.y; }

    Object& window = Add("window", {0, 0, 300, 300});
    Box& content = *Add("content", {0, 0, 300, 1000}, &window).Get<Box>();
    ScrollView& view = [this]() -> ScrollView& {
        auto& made = window.Add<ScrollView>();
        made.content = content;
        made.horizontal = false;
        return made;
    }();
};

}

TEST_F(ScrollViewTest, AFlickGlidesOnAndSlowsDown)
{
    DragBy(-100, 5);
    const float released = Position();
    EXPECT_LE(released, -99);
    Seconds(0.2f);
    const float soon = Position();
    Seconds(0.2f);
    const float later = Position();
    EXPECT_LT(soon, released - 20);
    EXPECT_LT(soon - later, released - soon) << "slower and slower";
    Seconds(4);
    EXPECT_EQ(view.Velocity().y, 0);

    view.inertia = false;
    content.position.y = -300;
    DragBy(-100, 5);
    const float held = Position();
    Seconds(1);
    EXPECT_EQ(Position(), held);
}

TEST_F(ScrollViewTest, EndsGiveWayOrNot)
{
    DragBy(0, 0);
    Touch(1, Phase::Began, {50, 100});
    Touch(1, Phase::Moved, {50, 200});
    Touch(1, Phase::Moved, {50, 250});
    EXPECT_GT(Position(), 20);
    EXPECT_LT(Position(), 100) << "less and less, the further it is pulled";
    Touch(1, Phase::Ended, {50, 250});
    Seconds(2);
    EXPECT_NEAR(Position(), 0, 0.5f) << "and springs back";

    view.ends = ScrollView::Ends::Hard;
    DragBy(150, 3);
    EXPECT_EQ(Position(), 0);
    DragBy(-140, 1);
    Seconds(10);
    EXPECT_GE(Position(), -700);
    view.ends = ScrollView::Ends::Open;
    view.inertia = false;
    content.position.y = 0;
    DragBy(140, 2);
    EXPECT_NEAR(Position(), 140, 1);
}

TEST_F(ScrollViewTest, ASecondFingerChangesNothing)
{
    view.inertia = false;
    Touch(1, Phase::Began, {50, 250});
    Touch(1, Phase::Moved, {50, 200});
    Touch(2, Phase::Began, {200, 50});
    Touch(2, Phase::Moved, {200, 250});
    EXPECT_NEAR(Position(), -50, 1);
    Touch(2, Phase::Ended, {200, 250});
    Touch(1, Phase::Moved, {50, 150});
    EXPECT_NEAR(Position(), -100, 1) << "the first still holds it";
    Touch(1, Phase::Ended, {50, 150});
    EXPECT_FALSE(view.IsDragged());
}

TEST_F(ScrollViewTest, CodeBarsAndTheWheelMoveItWithinItsEnds)
{
    Object& track = Add("track", {300, 0, 20, 300});
    Object& handle = Add("handle", {0, 0, 0, 0}, &track);
    handle.Get<Box>()->anchors = *Anchors::Named("Stretch");
    auto& bar = track.Add<Scrollbar>();
    bar.handle = *handle.Get<Box>();
    view.Owner().SetActive(false);
    view.verticalBar = bar;
    view.Owner().SetActive(true);

    view.SetNormalizedPosition({0, 1});
    EXPECT_NEAR(Position(), -700, 0.1f);
    Frames(2);
    EXPECT_NEAR(bar.value, 1, 0.01f);
    EXPECT_NEAR(handle.Get<Box>()->Size().y, 90, 1) << "as long as the part that can be seen";
    Touch(1, Phase::Began, {310, 290});
    Touch(1, Phase::Moved, {310, 185});
    Touch(1, Phase::Ended, {310, 185});
    EXPECT_NEAR(view.NormalizedPosition().y, 0.5f, 0.01f);

    Object& entry = Add("entry", {0, 600, 300, 100}, &content.Owner());
    view.CenterOn(*entry.Get<Box>());
    EXPECT_NEAR(Position(), -500, 0.1f);
    entry.Get<Box>()->position.y = 950;
    EXPECT_TRUE(CallOperation(view, "CenterOn", ToValue(entry))); // as a scene does
    EXPECT_NEAR(Position(), -700, 0.1f) << "not beyond the end";

    input::SendMouse(Vector2(100, 100));
    input::SendWheel({0, -2});
    Frames(1);
    EXPECT_NEAR(Position(), -700 + 2 * view.wheelStep, 0.1f);
    input::SendWheel({0, 50});
    Frames(1);
    EXPECT_NEAR(Position(), -700, 0.1f);
}
