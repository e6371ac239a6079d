#include "vehicle/controls/blinkers.h"

#include "city/road_graph.h"
#include "guidance/route_line.h"
#include "support/running_level.h"
#include "support/small_city.h"
#include "vehicle/drive/led_way.h"
#include "vehicle/looks/cars.h"

using namespace engine;

namespace
{

// Two streets that cross at 0, 0, another one 70 m to the west, and a car on its way north.
class BlinkersTest : public SmallCityTest
{
protected:
    BlinkersTest()
    {
        Build("street \"Main\" kind=Main -200,0 200,0\n"
              "street \"Cross\" kind=Main 0,-200 0,200\n"
              "street \"West\" kind=Main -70,-200 -70,200\n");
        car = Instantiate(*resources::Load<Object>("Cars/TestCar")).Get<VehicleControl>();
        CreateObject("Level").Add<RunningLevel>().myCar = car;
        left = &MakeButton(Blinkers::BlinkerType::Left);
        left->otherBlinker = MakeButton(Blinkers::BlinkerType::Right);
        auto& rig = car->Owner().Add<Cars>();
        Frames(2);
        rig.blinkerAudio = car->Owner().Add<AudioSource>();
    }

    static Blinkers& MakeButton(Blinkers::BlinkerType side)
    {
        Object& button = CreateObject("Button");
        auto& blinker = button.Add<Blinkers>();
        blinker.myType = side;
        blinker.myChild = CreateObject("Lit", &button);
        blinker.myChild->SetActive(false);
        return blinker;
    }

    // Whether it still signals there after some seconds.
    bool Signals(float z, float seconds)
    {
        car->Owner().SetPlace({2, 0.1f, z}, Vector3(0));
        Seconds(seconds);
        return car->isLeftBlinkerOn;
    }

    VehicleControl* car;
    Blinkers* left;
};

}

TEST_F(BlinkersTest, GoOutFourSecondsLaterOnAStraightRoadOnly)
{
    left->StartBlinker();
    EXPECT_TRUE(Signals(-150, 3.8f));
    EXPECT_FALSE(Signals(-150, 0.4f));

    left->StartBlinker();
    EXPECT_TRUE(Signals(-150, 1));
    EXPECT_TRUE(Signals(-110, 9)) << "long before the junction";
    EXPECT_TRUE(Signals(0, 9)) << "in the junction";
    car->CarSteer(-0.5f);
    EXPECT_TRUE(Signals(60, 9)) << "with the wheel turned";
    car->CarSteer(0);
    EXPECT_TRUE(Signals(60, 2.5f));
    EXPECT_FALSE(Signals(60, 1));
}

// Else the press for the next corner would put it out.
TEST_F(BlinkersTest, GoOutBehindTheirCornerThoughAnotherOneIsNear)
{
    const city::RoadGraph& roads = *city::RoadGraph::Current();
    const auto isLeft = [](const city::Lane& lane) {
        return lane.junction != city::None && lane.turn == city::Turn::Left;
    };
    const auto corner = std::ranges::find_if(roads.lanes, isLeft);
    ASSERT_NE(corner, roads.lanes.end());
    const auto signals = [&](const city::Lane& lane, float at, float seconds) {
        car->Owner().SetPlace(lane.line.At(at) + Up * 0.1f, LookRotation(lane.line.WayAt(at)));
        Seconds(seconds);
        return car->isLeftBlinkerOn;
    };
    const city::Lane &before = roads.lanes[corner->before[0]], &behind = roads.lanes[corner->next[0]];
    left->StartBlinker();
    EXPECT_TRUE(signals(before, before.line.Length() - 20, 5));
    car->CarSteer(-0.5f);
    EXPECT_TRUE(signals(*corner, corner->line.Length() / 2, 1));
    car->CarSteer(0);
    EXPECT_FALSE(signals(behind, behind.line.Length() - 30, 1.5f));
    left->StartBlinker();
    EXPECT_TRUE(signals(behind, behind.line.Length() - 30, 5)) << "for the next one";
}

TEST_F(BlinkersTest, StayOnWhereTheArrowsLeadRoundTheNextCornerToo)
{
    const city::RoadGraph& roads = *city::RoadGraph::Current();
    const auto signals = [&](const city::Lane& lane, float steer, float seconds) {
        const float middle = lane.line.Length() / 2;
        car->CarSteer(steer);
        car->Owner().SetPlace(lane.line.At(middle) + Up * 0.1f, LookRotation(lane.line.WayAt(middle)));
        Seconds(seconds);
        return car->isLeftBlinkerOn;
    };
    const auto turnsOnceTo = [&](Vector3 goal) {
        const city::LanePlace from = roads.NearestLane({2, 0, -60}, Forward), to = roads.NearestLane(goal);
        const city::Route way = *roads.FindRoute(from, to);
        ledWay = LineOf(roads, way, from, to, goal);
        if (!car->isLeftBlinkerOn) left->StartBlinker();
        EXPECT_EQ(roads.lanes[way.lanes[1]].turn, city::Turn::Left);
        EXPECT_TRUE(signals(roads.lanes[way.lanes[1]], -0.5f, 1));
        return signals(roads.lanes[way.lanes[2]], 0, 2);
    };
    EXPECT_FALSE(turnsOnceTo({-150, 0, 2})) << "the way goes straight on";
    EXPECT_TRUE(turnsOnceTo({-72, 0, -100}));
    left->StartBlinker();
    EXPECT_TRUE(car->isLeftBlinkerOn) << "a press for that corner puts nothing out";
    EXPECT_TRUE(car->Get<Cars>()->IsCallPending("PlayBlinkerAudio")) << "and it is still heard";
    left->StartBlinker();
    EXPECT_FALSE(car->isLeftBlinkerOn);
}
