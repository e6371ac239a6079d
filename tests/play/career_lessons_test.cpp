// The lessons of the career that somebody has written: who keeps their rule wins them with all stars, and who breaks it again
// and again loses.

#include "core/state/progress.h"
#include "core/state/run.h"
#include "engine/ui/interface.h"
#include "rules/instructor/patience.h"
#include "support/engine_test.h"
#include "support/lesson_driver.h"
#include "support/sample.h"
#include "traffic/cars/traffic.h"

namespace
{

struct Lesson
{
    int number;
    std::vector<DrivingHabits> wrong; // each breaks its rule
    bool isQuiet = false;             // without traffic, which would hold him up
};

const Lesson lessons[] = {
    {2, {{.signals = false}}},
    {3, {{.stops = false, .givesWay = false}}},
    {4, {{.givesWay = false, .hurry = 1}}, true},
    {5, {{.hurry = 1.3f}}},
    {6, {{.waitsForGreen = false}}, true},
    {7, {{.shortcut = {{-250, 10}, {-187, -1}, {-181, -4}, {-178.5f, -12}, {-179, -185}}}}},
    {8, {{.shortcut = {{-457, 110}, {-453, 96}, {-453, 60}}}}},
    {9, {{.signals = false}, {.givesWay = false}}, true},
    {10, {{.backsIn = false}}},
    {11, {{.givesWay = false}}},
    {12, {{.hurry = 0.25f}}, true},
    {13, {{.rollsBack = true}}, true},
    {14, {{.dipsLights = false}}, true},
    {15, {{.hurry = 1.5f}}, true},
    {16, {{.givesWay = false}}, true},
    {17, {{.shortcut = {{-168, -134}, {-177, -130}, {-180, -118}}}}, true},
    {19, {{.waitsForGreen = false}}, true},
    {20, {{.givesWay = false, .waitsForGreen = false, .signals = false}}, true},
};

class CareerLessons : public EngineTest, public testing::WithParamInterface<Lesson>
{
protected:
    // As a player starts it: past the introduction, the belt on, the engine running.
    void Begin(const Lesson& lesson)
    {
        KRVGameConstants::driveResult.Level_win_lose = false; // of the drive before
        scenes::Load(fmt::format("Level_{}", lesson.number));
        Seconds(0.1f);
        ASSERT_TRUE(
            WaitUntil([] { return FindObject("/Intro/Panel/Start") && ui::ObstacleTo("/Intro/Panel/Start").empty(); }));
        ui::Press("/Intro/Panel/Start");
        ASSERT_TRUE(WaitUntil([] { return ui::IsShown(*FindObject("/HUD/Controls/LeftHand/Accelerator")); }));
        for (const char* control : {"SeatBelt", "StartEngine"}) ui::Press(control), Frames(2);
        scenes::Unload("Peds"); // people on foot, who would not wait for a test
        if (lesson.isQuiet)
            for (Traffic* traffic : FindComponents<Traffic>()) traffic->Owner().Destroy();
        Frames(2);
    }
    bool WaitUntil(const std::function<bool()>& isSo)
    {
        for (float most = 20; most > 0 && !isSo(); most -= FrameTime) Frames(1);
        return isSo();
    }
    // Seconds, until the lesson is over.
    float Drive(const DrivingHabits& habits)
    {
        LessonDriver driver(habits);
        float time = 0;
        for (; time < 240 && driver.Drive(); time += FrameTime) Frames(1);
        where = driver.Tell();
        Frames(3);
        return time;
    }

    std::string where;
};

}

TEST_P(CareerLessons, AreWonByWhoeverKeepsTheirRule)
{
    Begin(GetParam());
    const float time = Drive({});
    EXPECT_TRUE(KRVGameConstants::driveResult.Level_win_lose) << where;
    EXPECT_EQ(KRVGameConstants::driveResult.currentStarCount, 3);
    EXPECT_EQ(KRVGameConstants::driveResult.Player_noOfRulesNotFollowed, 0) << where;
    EXPECT_GT(time, 40);
    EXPECT_LT(time, 180);
    RecordProperty("seconds", static_cast<int>(time));
}

TEST_P(CareerLessons, AreLostByWhoeverBreaksIt)
{
    for (const DrivingHabits& wrong : GetParam().wrong)
    {
        Begin(GetParam());
        Drive(wrong);
        EXPECT_FALSE(KRVGameConstants::driveResult.Level_win_lose);
        EXPECT_EQ(Patience::isGone, wrong.backsIn) << where; // who parks the wrong way round may try again
    }
}

INSTANTIATE_TEST_SUITE_P(Level, CareerLessons, testing::ValuesIn(SampleOf(lessons, 6)),
                         [](const auto& info) { return std::to_string(info.param.number); });
