#include "engine/render/pace.h"

#include <gtest/gtest.h>

using engine::Pace;

TEST(PaceTest, SharpnessFollowsTheTimeOfFrames)
{
    Pace pace;
    auto draw = [&](float milliseconds) {
        for (int i = 0; i < 200; ++i) pace.Took(Pace::Seconds(milliseconds / 1000));
        return pace.Sharpness();
    };
    EXPECT_EQ(draw(25), 1); // neither quick nor slow
    const float coarse = draw(60);
    EXPECT_LT(coarse, 0.6f);
    EXPECT_GT(coarse, 0.4f); // no further
    EXPECT_EQ(draw(25), coarse);
    EXPECT_EQ(draw(10), 1);
}
