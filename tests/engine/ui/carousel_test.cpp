// Whatever brings it there, one element stands in the middle.

#include "engine/ui/button.h"
#include "engine/ui/carousel.h"
#include "support/interface_test.h"

using namespace engine;
using input::Phase;

namespace
{

// Five elements, 200 pixels apart, around the pixel 960, 100.
class CarouselTest : public InterfaceTest
{
protected:
    CarouselTest()
    {
        Object& row = Add("Row", {0, 0, 1920, 200});
        for (int i = 0; i < 5; ++i)
        {
            Object& element = Add("Element", {0, 0, 180, 80}, &row);
            element.Get<Box>()->anchors = {};
            element.Add<Button>();
        }
        carousel = row.Add<Carousel>();
        carousel->changed.Add(carousel.Get(), [this](int) { ++changes; });
        Frames(2);
    }
    // Once it has come to rest: which elements stand in the middle, and how often that has changed since the last time.
    std::string Middle()
    {
        Seconds(1);
        std::string text;
        for (int i = 0; i < 5; ++i)
        {
            const Box& box = *carousel->Owner().Children()[static_cast<size_t>(i)]->Get<Box>();
            if (std::abs(box.ToScreen({0, 0}).x - 960) < 2) text += std::to_string(i);
        }
        return fmt::format("{} after {}", text, std::exchange(changes, 0));
    }
    void Drag(float way, int steps, float rest = 0)
    {
        Vector2 at(960, 100);
        Touch(1, Phase::Began, at);
        for (int i = 0; i < steps; ++i) Touch(1, Phase::Moved, at += Vector2(way / static_cast<float>(steps), 0));
        Seconds(rest);
        Touch(1, Phase::Ended, at);
    }
    void Type(const char* key)
    {
        input::SendKey(key, true);
        Frames(1);
        input::SendKey(key, false);
        Frames(1);
    }

    Ref<Carousel> carousel;
    int changes = 0;
};

}

TEST_F(CarouselTest, DragsWheelTapsAndKeysBringAnotherOneToTheMiddle)
{
    EXPECT_EQ(Middle(), "0 after 0");
    Drag(-390, 20, 0.5f);
    EXPECT_EQ(Middle(), "2 after 1");
    Drag(-70, 20, 0.5f);
    EXPECT_EQ(Middle(), "2 after 0") << "not far enough";
    Drag(-70, 3);
    EXPECT_EQ(Middle(), "3 after 1") << "a flick goes on";
    Tap({760, 100});
    EXPECT_EQ(Middle(), "2 after 1");
    Type("Left");
    EXPECT_EQ(Middle(), "1 after 1");
    input::SendMouse(Vector2(960, 100));
    input::SendWheel({0, -1});
    Frames(1);
    EXPECT_EQ(Middle(), "2 after 1");
}

TEST_F(CarouselTest, ItEndsAtItsEndsOrGoesRound)
{
    Type("Left");
    Drag(900, 5);
    EXPECT_EQ(Middle(), "0 after 0");
    carousel->endless = true;
    Type("Left");
    EXPECT_EQ(Middle(), "4 after 1");
    Drag(-390, 20, 0.5f);
    EXPECT_EQ(Middle(), "1 after 1");
}
