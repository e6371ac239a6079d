#include "support/near.h"

using namespace engine;

constexpr float Hair = 0.001f;

TEST(Math, PositiveTurnsFollowTheLeftHand)
{
    ExpectNear(FromEuler({0, 90, 0}) * Forward, Right, Hair);
    ExpectNear(FromEuler({90, 0, 0}) * Forward, -Up, Hair);
    ExpectNear(FromEuler({0, 0, 90}) * Right, Up, Hair);
    ExpectNear(LookRotation(Right) * Forward, Right, Hair);
    EXPECT_NEAR(SignedAngle(Forward, Right, Up), 90, 0.001f);
}

TEST(Math, EulerAnglesComeBack)
{
    for (Vector3 angles : {Vector3(10, 20, 30), Vector3(300, 200, 100), Vector3(0, 359, 0), Vector3(80, 181, 45)})
        ExpectNear(FromEuler(ToEuler(FromEuler(angles))) * Vector3(1, 2, 3), FromEuler(angles) * Vector3(1, 2, 3),
                   Hair);
    ExpectNear(ToEuler(FromEuler({90, 40, 0})), {90, 40, 0}, Hair);
}

TEST(Math, SmoothDampArrivesWithoutSwingingPast)
{
    float value = 0, velocity = 0;
    for (int i = 0; i < 300; ++i)
    {
        value = SmoothDamp(value, 10, velocity, 0.3f, 0.016f);
        ASSERT_LE(value, 10);
    }
    EXPECT_NEAR(value, 10, 0.01f);
}
