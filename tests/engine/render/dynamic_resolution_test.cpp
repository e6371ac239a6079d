/*
 * Feeds 200 frames of one length at a time to a DynamicResolution and checks where its sharpness
 * settles.
 */
#include "engine/render/dynamic_resolution.h"

#include <gtest/gtest.h>

using engine::DynamicResolution;

TEST(DynamicResolutionTest, SharpnessFollowsTheTimeOfFrames)
{
    DynamicResolution resolution;
    auto draw = [&](float milliseconds) {
        for (int i = 0; i < 200; ++i) resolution.Took(DynamicResolution::Seconds(milliseconds / 1000));
        return resolution.Sharpness();
    };
    EXPECT_EQ(draw(25), 1); // neither quick nor slow
    const float coarse = draw(60);
    EXPECT_LT(coarse, 0.6f);
    EXPECT_GT(coarse, 0.4f); // no further
    // 25 ms keep whichever sharpness came before, coarse or full.
    EXPECT_EQ(draw(25), coarse);
    EXPECT_EQ(draw(10), 1);
}
