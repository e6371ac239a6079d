// Drives the race that is loaded with the player's own keys, from its introduction on.
#pragma once

#include "core/state/run.h"
#include "engine/ui/interface.h"
#include "support/engine_test.h"
#include "support/lesson_driver.h"

class RaceTest : public EngineTest
{
protected:
    // Keeps every rule, and is as fast as they allow.
    static inline const DrivingHabits Fast{.hurry = 0.97f, .cornering = 3.3f, .braking = 3};
    // Faster than that, and without a belt.
    static inline const DrivingHabits Reckless{
        .waitsForGreen = true, .hurry = 1.6f, .cornering = 3.5f, .braking = 3.5f};

    // Seconds from "Go!!" until the race is over.
    float DriveRace(const DrivingHabits& habits, bool wearsBelt = true)
    {
        EXPECT_TRUE(
            WaitUntil([] { return FindObject("/Intro/Panel/Start") && ui::ObstacleTo("/Intro/Panel/Start").empty(); }));
        Press("Return");
        EXPECT_TRUE(WaitUntil([] { return ui::IsShown(*FindObject("/HUD/Controls/LeftHand/Accelerator")); }));
        if (wearsBelt) Press("G");
        Press("X");
        LessonDriver driver(habits);
        float time = 0;
        for (; time < 240 && driver.Drive(); time += FrameTime) Frames(1);
        where = driver.Tell();
        Frames(3);
        return time;
    }
    void Press(const char* key)
    {
        if (std::string_view(key).size() > 1) Seconds(0.32f); // what has just appeared takes no Return or Escape
        for (const bool isDown : {true, false}) input::SendKey(key, isDown), Frames(2);
    }
    bool WaitUntil(const std::function<bool()>& isSo)
    {
        for (float most = 30; most > 0 && !isSo(); most -= FrameTime) Frames(1);
        return isSo();
    }

    std::string where;
};
