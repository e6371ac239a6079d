#include "engine/app/frame_pacing.h"
#include "engine/core/random.h"

#include <gtest/gtest.h>

TEST(FramePacing, EvensOutTrembleAndLosesNoTime)
{
    engine::random::Seed(1);
    engine::FramePacing clock;
    float measured = 0, told = 0, last = 1 / 60.0f;
    auto frame = [&](float length) {
        measured += length;
        told += last = clock.Frame(length);
        EXPECT_GT(last, 0);
        EXPECT_NEAR(told, measured, 0.02f);
    };
    for (int i = 0; i < 10; ++i) frame(1 / 60.0f); // it knows the pace
    float late = 0;
    while (measured < 10)
    {
        const float before = last, nextLate = engine::random::Float(0, 0.003f);
        frame(1 / 60.0f + nextLate - std::exchange(late, nextLate));
        EXPECT_NEAR(last, before, 0.0008f);
    }
    frame(0.2f); // a hitch counts where it happens
    EXPECT_GT(last, 0.15f);
    for (int i = 0; i < 60; ++i) frame(1 / 30.0f);
    EXPECT_NEAR(last, 1 / 30.0f, 0.001f);
    for (int i = 0; i < 60; ++i) frame(1 / 144.0f);
    EXPECT_NEAR(last, 1 / 144.0f, 0.001f);
}
