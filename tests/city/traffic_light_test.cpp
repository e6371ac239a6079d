#include "city/traffic_light.h"

#include "support/small_city.h"

#include <map>

using namespace city;

namespace
{

bool Shines(const Object* lamp) { return lamp && lamp->IsActive(); }

}

TEST_F(SmallCityTest, LightsShowWhatTheRoadGraphSays)
{
    Build("street \"Main\" kind=Main -100,0 100,0\n"
          "street \"Cross\" kind=Main 0,-100 0,100\n");
    const auto lights = FindComponents<TSTrafficLight>();
    ASSERT_EQ(lights.size(), 12u) << "one for each of four streets, and two for those who cross it on foot";
    std::map<const TSTrafficLight*, int> walks; // seconds, now
    bool hasWalked = false;
    for (int second = 0; second < 45; ++second, Seconds(1))
        for (const TSTrafficLight* light : lights)
        {
            const Signal signal = Roads().SignalAt(light->junction, light->signal, time::Now());
            if (light->yellow)
            {
                EXPECT_EQ(Shines(light->green), signal == Signal::Green);
                EXPECT_EQ(Shines(light->red), signal == Signal::Red || signal == Signal::RedYellow);
                EXPECT_EQ(Shines(light->yellow), signal == Signal::Yellow || signal == Signal::RedYellow);
                continue;
            }
            EXPECT_NE(Shines(light->green), Shines(light->red));
            EXPECT_TRUE(!Shines(light->green) || signal == Signal::Green);
            walks[light] = Shines(light->green) ? walks[light] + 1 : 0;
            EXPECT_LE(walks[light], 6) << "then cars that turn get round, too";
            hasWalked |= walks[light] > 3;
        }
    EXPECT_TRUE(hasWalked);
}

class TrafficLightTest : public EngineTest
{
protected:
    TSTrafficLight& Put(float begins)
    {
        Object& pole = Instantiate(*resources::Load<Object>("Props/TrafficLight"), nullptr,
                                   [&](Object& object) { object.Get<TSTrafficLight>()->begins = begins; });
        return *pole.Get<TSTrafficLight>();
    }
};

TEST_F(TrafficLightTest, CrossingStreetsTakeTurnsWhereNoCityIs)
{
    const TSTrafficLight &along = Put(0), &across = Put(19);
    int greenAlong = 0, greenAcross = 0;
    for (int i = 0; i < 10 * 38; ++i, Seconds(1))
    {
        greenAlong += Shines(along.green);
        greenAcross += Shines(across.green);
        EXPECT_TRUE(along.Now().type == LightType::Red || across.Now().type == LightType::Red) << i;
        EXPECT_NE(Shines(along.red), Shines(along.green) || along.Now().type == LightType::Yellow);
    }
    EXPECT_NEAR(greenAlong, 140, 2);
    EXPECT_NEAR(greenAcross, 140, 2);
}

TEST_F(TrafficLightTest, APhaseWithoutATimeWaitsForSomebodyToPlayAnother)
{
    TSTrafficLight& light = Put(0);
    light.Owner().SetActive(false);
    light.phases = {{LightType::Red}, {LightType::Green, 5}, {LightType::NoLights}};
    light.Owner().SetActive(true);
    Seconds(60);
    EXPECT_TRUE(Shines(light.red));
    light.Play(1);
    EXPECT_TRUE(Shines(light.green) && !Shines(light.red));
    Seconds(5.1f);
    EXPECT_FALSE(Shines(light.red) || Shines(light.yellow) || Shines(light.green));
}
