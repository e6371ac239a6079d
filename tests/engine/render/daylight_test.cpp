#include "engine/render/atmosphere.h"
#include "engine/render/day_change.h"
#include "engine/render/light.h"
#include "support/engine_test.h"

using namespace engine;

TEST_F(EngineTest, TheDayGoesOnSmoothlyPastMidnight)
{
    auto& day = CreateObject("Day").Add<Daylight>();
    day.hour = 22;
    day.cloudiness = 0.2f;
    auto& change = CreateObject("Change").Add<DayChange>();
    change.cloudiness = 1;
    change.seconds = 8;
    int ends = 0;
    change.done.Add(&change, [&] { ++ends; });
    change.GoTo(6);
    float last = day.hour;
    for (int i = 0; i < 410; ++i)
    {
        Frames(1);
        const float step = Repeat(day.hour - last, 24);
        EXPECT_LT(step, 0.05f); // never back, never a jump
        last = day.hour;
    }
    EXPECT_NEAR(day.hour, 6, 0.001f);
    EXPECT_NEAR(day.cloudiness, 1, 0.001f);
    EXPECT_EQ(ends, 1);
}

// Sun and moon take turns in the dark moment between them; nothing may flash.
TEST_F(EngineTest, LightChangesWithoutJumps)
{
    auto& day = CreateObject("Day").Add<Daylight>();
    Vector3 last = Atmosphere::Of(&day).key, sky = Atmosphere::Of(&day).zenith;
    for (day.hour = 12; day.hour < 36; day.hour += 0.02f)
    {
        const Atmosphere air = Atmosphere::Of(&day);
        EXPECT_LT(glm::distance(air.key, last), 0.06f) << day.hour;
        EXPECT_LT(glm::distance(air.zenith, sky), 0.02f) << day.hour;
        last = air.key;
        sky = air.zenith;
    }
}

// Weak devices leave out the haze, not the fog of a lesson about it.
TEST_F(EngineTest, FogComesWhereNoHazeIs)
{
    auto& day = CreateObject("Day").Add<Daylight>();
    day.fog = false;
    auto& change = CreateObject("Change").Add<DayChange>();
    change.fogDistance = 20;
    change.seconds = 2;
    change.Play();
    Seconds(1);
    EXPECT_LT(day.fogDistance, 150) << "it is seen coming";
    Seconds(1.1f);
    EXPECT_NEAR(day.fogDistance, 20, 0.01f);
    EXPECT_TRUE(day.fog);

    change.Play(); // it comes again before it has gone
    change.GoBack();
    Seconds(2.1f);
    EXPECT_NEAR(day.fogDistance, 600, 0.1f);
}
