// Drives the race that is loaded with the player's own keys, from its introduction on.
#pragma once

#include "core/state/run.h"
#include "engine/ui/interface.h"
#include "support/engine_test.h"
#include "support/lesson_driver.h"

struct RaceStyle
{
    // Keeps every rule, and is as fast as they allow.
    DrivingHabits habits{.hurry = 0.96f, .cornering = 3.3f, .braking = 3};
    float hurryOnSnow = 10; // at most
    bool wearsBelt = true;
    float standsStill = 0;           // seconds, at the start
    bool goesAroundTheBlock = false; // before the first goal
};

class RaceTest : public EngineTest
{
protected:
    // The shortest one, past its card.
    bool BeginRace()
    {
        KRVGameConstants::chapterMode = ChapterMode::Challenge;
        KRVGameConstants::OpponentCarPrefab = nullptr;
        drive::Begin();
        scenes::Load("Level_161");
        Seconds(0.1f);
        return PassesCard();
    }
    bool PassesCard()
    {
        const bool isThere =
            WaitUntil([] { return FindObject("/Intro/Panel/Start") && ui::ObstacleTo("/Intro/Panel/Start").empty(); });
        Press("Return");
        return isThere;
    }
    // Seconds from "Go!!" until the race is over.
    float DriveRace(RaceStyle style = {})
    {
        EXPECT_TRUE(PassesCard());
        EXPECT_TRUE(WaitUntil([] { return ui::IsShown(*FindObject("/HUD/Controls/LeftHand/Accelerator")); }));
        if (style.wearsBelt) Press("G");
        Seconds(style.standsStill);
        Press("X");
        if (style.goesAroundTheBlock) style.habits.via = AroundTheBlock();
        if (RoadGrip::Current() < 1) style.habits.hurry = std::min(style.habits.hurry, style.hurryOnSnow);
        LessonDriver driver(style.habits);
        float time = style.standsStill;
        for (; time < 300 && driver.Drive(); time += FrameTime) Frames(1);
        where = driver.Tell();
        Frames(3);
        return time;
    }
    // A street that makes the way to the first goal longer by a block.
    static city::LanePlace AroundTheBlock()
    {
        constexpr float Block = 120; // metres
        const city::RoadGraph& roads = *city::RoadGraph::Current();
        const Object& car = GamePlayManager::Instance()->myCar->Owner();
        const Object& goal = GamePlayManager::Instance()->allParkings[0]->Owner();
        const city::LanePlace from = roads.NearestLane(car.Position(), car.Forward());
        const bool isBox = GamePlayManager::Instance()->allParkings.size() == 1;
        const city::LanePlace to = roads.NearestLane(goal.Position(), isBox ? goal.Right() : goal.Forward());
        const float direct = roads.FindRoute(from, to).value().length;
        city::LanePlace best;
        float shortest = std::numeric_limits<float>::max();
        for (int lane = 0; lane < std::ssize(roads.lanes); ++lane)
        {
            const city::Lane& street = roads.lanes[lane];
            if (street.junction != city::None || street.isTram) continue;
            const city::LanePlace middle{lane, street.line.Length() / 2};
            const auto there = roads.FindRoute(from, middle), on = roads.FindRoute(middle, to);
            const float length = there && on ? there->length + on->length : 0;
            if (length > direct + Block && length < shortest) best = middle, shortest = length;
        }
        return best;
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
