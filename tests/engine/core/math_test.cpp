#include "engine/core/math.h"

#include <gtest/gtest.h>

using namespace engine;

namespace
{
void ExpectNear(Vector3 a, Vector3 b)
{
    for (int i = 0; i < 3; ++i) EXPECT_NEAR(a[i], b[i], 0.001f) << "axis " << i;
}
}

TEST(Math, PositiveTurnsFollowTheLeftHand)
{
    ExpectNear(FromEuler({0, 90, 0}) * Forward, Right);
    ExpectNear(FromEuler({90, 0, 0}) * Forward, -Up);
    ExpectNear(FromEuler({0, 0, 90}) * Right, Up);
    ExpectNear(LookRotation(Right) * Forward, Right);
    EXPECT_NEAR(SignedAngle(Forward, Right, Up), 90, 0.001f);
}

TEST(Math, EulerAnglesComeBack)
{
    for (Vector3 angles : {Vector3(10, 20, 30), Vector3(300, 200, 100), Vector3(0, 359, 0), Vector3(80, 181, 45)})
        ExpectNear(FromEuler(ToEuler(FromEuler(angles))) * Vector3(1, 2, 3), FromEuler(angles) * Vector3(1, 2, 3));
    ExpectNear(ToEuler(FromEuler({90, 40, 0})), {90, 40, 0});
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
