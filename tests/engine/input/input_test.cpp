#include "engine/input/input.h"
#include "support/engine_test.h"

using namespace engine;
using input::Phase;

namespace
{

class InputTest : public EngineTest
{
protected:
    // The phases of a finger in the next frames, as letters: b, m, r, e, or - while it is away.
    std::string Phases(int finger, int frames)
    {
        std::string seen;
        for (int i = 0; i < frames; ++i)
        {
            Frames(1);
            auto touch = std::ranges::find(input::Touches(), finger, &input::Touch::finger);
            seen += touch == input::Touches().end() ? '-' : "bmre"[static_cast<int>(touch->phase)];
        }
        return seen;
    }
};

}

TEST_F(InputTest, NoPhaseOfAQuickFingerIsLost)
{
    input::SendTouch(1, Phase::Began, {10, 10});
    EXPECT_TRUE(input::Touches().empty()) << "it counts from the next frame on";
    input::SendTouch(1, Phase::Moved, {15, 10});
    input::SendTouch(1, Phase::Moved, {20, 10});
    input::SendTouch(1, Phase::Ended, {20, 10});
    input::SendTouch(1, Phase::Began, {50, 50}); // the second tap of a double one
    input::SendTouch(1, Phase::Moved, {60, 50});
    input::SendTouch(1, Phase::Ended, {60, 50});
    Frames(2);
    ASSERT_EQ(input::Touches().size(), 1u);
    EXPECT_EQ(input::Touches()[0].phase, Phase::Moved);
    EXPECT_EQ(input::Touches()[0].delta, Vector2(10, 0));
    EXPECT_EQ(Phases(1, 5), "ebme-");
}

TEST_F(InputTest, SeveralFingersAreToldApart)
{
    input::SendTouch(1, Phase::Began, {10, 10});
    input::SendTouch(2, Phase::Began, {90, 10});
    Frames(1);
    input::SendTouch(2, Phase::Ended, {90, 10});
    Frames(1);
    ASSERT_EQ(input::Touches().size(), 2u);
    EXPECT_EQ(input::Touches()[0].phase, Phase::Resting);
    EXPECT_EQ(input::Touches()[1].phase, Phase::Ended);

    input::SetMultiTouch(false);
    input::SendTouch(3, Phase::Began, {50, 10});
    input::SendTouch(3, Phase::Ended, {50, 10});
    EXPECT_EQ(Phases(3, 3), "---") << "the first finger still rests";
    input::SendTouch(1, Phase::Ended, {10, 10});
    input::SendTouch(3, Phase::Began, {50, 10});
    EXPECT_EQ(Phases(3, 2), "br");
}

TEST_F(InputTest, KeysPressReleaseAndRepeat)
{
    input::SendKey("Escape", true);
    input::SendKey("Escape", false);
    Frames(1);
    EXPECT_TRUE(input::WasBackPressed());
    EXPECT_TRUE(input::IsKeyDown("Escape"));
    Frames(1);
    EXPECT_FALSE(input::WasBackPressed());
    EXPECT_TRUE(input::WasKeyReleased("Escape"));

    input::SendKey("Backspace", true);
    Frames(1);
    input::SendKey("Backspace", true); // the keyboard repeats it
    input::SendText("ä");
    Frames(1);
    EXPECT_FALSE(input::WasKeyPressed("Backspace"));
    EXPECT_TRUE(input::WasKeyTyped("Backspace"));
    EXPECT_EQ(input::TypedText(), "ä");
    Frames(1);
    EXPECT_FALSE(input::WasKeyTyped("Backspace"));
    EXPECT_EQ(input::TypedText(), "");
}

TEST_F(InputTest, ArrowsSteerAndTilt)
{
    input::SendKey("Left", true);
    input::SendKey("W", true);
    Frames(1);
    EXPECT_EQ(input::Axis("Horizontal"), -1);
    EXPECT_EQ(input::Axis("Vertical"), 1);
    Seconds(1);
    EXPECT_FLOAT_EQ(input::Acceleration().x, -0.5f);
    input::SendKey("D", true);
    Frames(1);
    EXPECT_EQ(input::Axis("Horizontal"), 0) << "both ways at once is none";

    input::SendKey("Left", false);
    input::SendKey("D", false);
    input::SendAcceleration({0.2f, -1, 0});
    Seconds(1);
    EXPECT_EQ(input::Acceleration(), Vector3(0.2f, -1, 0));
}
