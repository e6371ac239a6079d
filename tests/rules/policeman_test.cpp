#include "rules/scenery/policeman.h"

#include "engine/animation/animator.h"
#include "engine/core/time.h"
#include "support/small_city.h"

// Drivers and people of the city go by the times of the lights, which nobody sees: so the policeman has to show them.
TEST_F(SmallCityTest, APolicemanShowsWhatTheDeadLightsWould)
{
    Build("street \"Main\" kind=Main -100,0 100,0\n"
          "street \"Cross\" kind=Main 0,-100 0,100\n",
          R"({"template": "Situations/DeadSignal", "position": [-14, 0, -2], "rotation": [0, 90, 0]})");
    const Policeman& policeman = *FindComponents<Policeman>().front();
    const auto& figure = *policeman.Owner().GetInChildren<Animator>();
    ASSERT_LT(glm::length(policeman.Owner().Position()), 0.5f) << "he stands in the middle";
    const auto isGreen = [&](int group) { return Roads().SignalAt(0, group, time::Now()) == city::Signal::Green; };
    int turns = 0;
    for (int second = 0; second < 90; ++second, Seconds(1))
    {
        for (const city::TSTrafficLight* light : FindComponents<city::TSTrafficLight>())
            EXPECT_TRUE(light == policeman.light || light->Now().type == city::LightType::NoLights);
        const bool warns = figure.State() == "Warn";
        turns += warns;
        for (const int group : {0, 1})
        {
            if (!isGreen(group)) continue;
            const city::Lane& way = *std::ranges::find_if(
                Roads().lanes, [&](const city::Lane& lane) { return lane.junction == 0 && lane.signal == group; });
            EXPECT_LT(std::abs(glm::dot(figure.Owner().Forward(), way.line.WayAt(0))), 0.1f) << "at " << second;
            EXPECT_FALSE(warns) << "at " << second;
        }
        EXPECT_TRUE(warns || isGreen(0) || isGreen(1)) << "at " << second;
    }
    EXPECT_GT(turns, 10) << "his arm was up";
}

TEST_F(SmallCityTest, APolicemanStandsWhereCarsPassHimAlsoInABend)
{
    Build("street \"Avenue\" kind=Main lanes=2 0,-150 -10,0 0,150\n"
          "street \"Cross\" kind=Main lanes=2 -150,0 -10,0 150,-8\n",
          R"({"template": "Situations/DeadSignal", "position": [-36, 0, -6], "rotation": [0, 90, 0]})");
    const Vector3 place = FindComponents<Policeman>().front()->Owner().Position();
    constexpr float Room = 1.7f; // metres: half a car, and half of his island
    for (const city::Lane& lane : Roads().lanes)
        for (float at = 0; lane.junction != city::None && at < lane.line.Length(); at += 0.5f)
            ASSERT_GT(glm::distance(lane.line.At(at), place), Room) << place.x << ", " << place.z;
}
