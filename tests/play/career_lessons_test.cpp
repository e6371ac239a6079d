// The lessons of the career that somebody has written, driven with the player's keys among people and cars: who keeps their rule
// wins them with all stars, who breaks it again and again loses, and nobody cheats his way around it.

#include "core/state/progress.h"
#include "core/state/run.h"
#include "rules/instructor/patience.h"
#include "support/lesson_driver.h"
#include "support/sample.h"
#include "support/started_level.h"
#include "traffic/cars/traffic.h"

namespace
{

struct Lesson
{
    int number;
    std::vector<DrivingHabits> wrong; // each breaks its rule
};

const Lesson lessons[] = {
    {2, {{.signals = false}}},
    {3, {{.stops = false, .givesWay = false}}},
    {4, {{.givesWay = false, .hurry = 1}}},
    {5, {{.hurry = 1.3f}}},
    {6, {{.waitsForGreen = false}}},
    {7, {{.shortcut = {{-250, 10}, {-187, -1}, {-181, -4}, {-178.5f, -12}, {-179, -185}}}}},
    {8, {{.shortcut = {{-457, 110}, {-453, 96}, {-453, 60}}}}},
    {9, {{.signals = false}, {.givesWay = false}}},
    {10, {{.backsIn = false}}},
    {11, {{.givesWay = false}}},
    {12, {{.hurry = 0.25f}}},
    {13, {{.rollsBack = true}}},
    {14, {{.dipsLights = false}}},
    {15, {{.hurry = 1.5f}}},
    {16, {{.givesWay = false}}},
    {17, {{.shortcut = {{-168, -134}, {-177, -130}, {-180, -118}}}}},
    {19, {{.waitsForGreen = false}}},
    {20, {{.givesWay = false, .waitsForGreen = false, .signals = false}}},
};

class CareerLessons : public StartedLevel, public testing::WithParamInterface<Lesson>
{
protected:
    // As a player starts it: past the introduction, the belt on, the engine running.
    void Begin(const Lesson& lesson, bool isQuiet = false)
    {
        KRVGameConstants::driveResult.Level_win_lose = false; // of the drive before
        ASSERT_NO_FATAL_FAILURE(StartLevel(fmt::format("Level_{}", lesson.number)));
        if (!isQuiet) return;
        scenes::Unload("Peds");
        for (Traffic* traffic : FindComponents<Traffic>()) traffic->Owner().Destroy();
        Frames(2);
    }
    // Seconds, until the lesson is over.
    float Drive(
        const DrivingHabits& habits, const std::function<bool()>& isEnough = [] { return false; })
    {
        LessonDriver driver(habits);
        float time = 0;
        for (; time < 240 && driver.Drive() && !isEnough(); time += FrameTime) Frames(1);
        where = driver.Tell();
        turnsUnsignalled = driver.TurnsUnsignalled();
        Frames(3);
        return time;
    }

    std::string where;
    bool turnsUnsignalled = false;
};

}

TEST_P(CareerLessons, AreWonByWhoeverKeepsTheirRule)
{
    // People and cars come as they like: whoever meets somebody at the wrong moment tries again, a little slower in bends.
    float time = 0;
    std::string unlucky;
    for (const float cornering : {1.9f, 1.5f})
    {
        Begin(GetParam());
        time = Drive({.cornering = cornering});
        if (KRVGameConstants::driveResult.currentStarCount == 3) break;
        unlucky += where + "\n";
    }
    EXPECT_TRUE(KRVGameConstants::driveResult.Level_win_lose) << unlucky;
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
        Begin(GetParam(), true); // nobody holds him up
        Drive(wrong);
        EXPECT_FALSE(KRVGameConstants::driveResult.Level_win_lose);
        EXPECT_EQ(Patience::isGone, wrong.backsIn) << where; // who parks the wrong way round may try again
    }
}

TEST_P(CareerLessons, CostAStarWhoeverCheats)
{
    const struct
    {
        const char* name;
        DrivingHabits habits;
    } cheats[] = {
        {"on the opposite lane", {.aside = 4}},
        {"over the pavement", {.aside = -4.5f}},
        {"creeping", {.stops = false, .givesWay = false, .waitsForGreen = false, .hurry = 0.2f}},
        {"one early press of the indicator", {.signalsEarly = true}},
    };
    for (const auto& cheat : cheats)
    {
        Begin(GetParam());
        Drive(cheat.habits, [] { return KRVGameConstants::driveResult.Player_noOfRulesNotFollowed > 0; });
        const bool isPerfect =
            KRVGameConstants::driveResult.Level_win_lose && KRVGameConstants::driveResult.currentStarCount == 3;
        const bool isNone = cheat.habits.signalsEarly && !turnsUnsignalled; // no corner, or it was near enough
        EXPECT_TRUE(!isPerfect || isNone) << cheat.name << " " << where;
    }
}

INSTANTIATE_TEST_SUITE_P(Level, CareerLessons, testing::ValuesIn(SampleOf(lessons, 6)),
                         [](const auto& info) { return std::to_string(info.param.number); });
