#include "city/city_map.h"
#include "engine/core/log.h"
#include "engine/render/model_shape.h"

#include <gtest/gtest.h>

using namespace city;

namespace
{

CityMap MapOf(const std::string& text)
{
    Plan plan;
    plan.Add(text, "City/Test.city");
    return CityMap(std::move(plan));
}

std::vector<std::string> StreetsOn(const RoadGraph& roads, const Route& route)
{
    std::vector<std::string> names;
    for (int lane : route.lanes)
        if (const std::string& name = roads.streets[roads.lanes[lane].street]; names.empty() || names.back() != name)
            names.push_back(name);
    return names;
}

}

TEST(CityPlan, NamesWhatIsWrongWithItsLine)
{
    engine::log::Follower log;
    Plan plan;
    plan.Add("# a note\n"
             "stret \"Mill Lane\" 0,0 10,0\n"
             "street \"Mill Lane\" sped=30 0,0 10,0\n"
             "street \"Mill Lane\" kind=Mian 0,0 10,0\n"
             "street \"Mill Lane\" 0,0\n"
             "street \"Mill Lane\" 0;0 10,0 20,0\n",
             "City/Test.city");
    const std::pair<int, const char*> expected[] = {{2, "did you mean \"street\"?"},
                                                    {3, "did you mean \"speed\"?"},
                                                    {4, "Residential, Main"},
                                                    {5, "1 points"},
                                                    {6, "0;0"}};
    const auto lines = log.Take();
    ASSERT_EQ(lines.size(), std::size(expected));
    for (size_t i = 0; i < lines.size(); ++i)
    {
        EXPECT_TRUE(lines[i].text.starts_with(fmt::format("City/Test.city:{}: ", expected[i].first))) << lines[i].text;
        EXPECT_NE(lines[i].text.find(expected[i].second), std::string::npos) << lines[i].text;
    }
    EXPECT_EQ(plan.streets.size(), 3u) << "what can be understood is kept";
}

TEST(RoadGraph, LeadsAlongTheRightSideThroughJunctions)
{
    const CityMap map = MapOf("street \"West\" 0,0 0,200\n"
                              "street \"North\" 0,200 200,200\n"
                              "street \"Through\" kind=OneWay 200,0 0,0\n"
                              "street \"East\" 200,200 200,0\n");
    const RoadGraph& roads = map.roads;
    const LanePlace from = roads.NearestLane({0, 0, 100}, {0, 0, 1}), to = roads.NearestLane({200, 0, 100}, {0, 0, -1});
    ASSERT_TRUE(from && to);
    EXPECT_NEAR(roads.PositionOf(from).x, 2, 0.1f);
    EXPECT_NEAR(roads.PositionOf(to).x, 198, 0.1f);

    const auto there = roads.FindRoute(from, to);
    ASSERT_TRUE(there);
    EXPECT_EQ(StreetsOn(roads, *there), (std::vector<std::string>{"West", "North", "East"}))
        << "not against the one-way street";
    EXPECT_NEAR(there->length, 400, 25);
    const auto back = roads.FindRoute(to, from);
    ASSERT_TRUE(back);
    EXPECT_EQ(StreetsOn(roads, *back), (std::vector<std::string>{"East", "Through", "West"}));

    // Each lane goes on where the one before it ends, and a goal behind needs a way round.
    for (const Lane& lane : roads.lanes)
        for (int next : lane.next)
            EXPECT_LT(glm::distance(lane.line.Points().back(), roads.lanes[next].line.Points().front()), 0.05f);
    const auto round = roads.FindRoute(from, roads.NearestLane({0, 0, 80}, {0, 0, 1}));
    ASSERT_TRUE(round);
    EXPECT_GT(round->length, 500);

    EXPECT_FALSE(roads.FindRoute(
        from, to, [&](const Lane& lane) { return roads.streets[lane.street] == "North" ? -1.0f : 1.0f; }));
}

TEST(RoadGraph, LeadsRoundToWhatLiesBehindInAnotherLane)
{
    const CityMap map = MapOf("street \"Avenue\" kind=Main lanes=2 0,0 0,200\n"
                              "street \"Loop\" 0,200 200,200 200,0 0,0\n");
    const RoadGraph& roads = map.roads;
    const LanePlace from = roads.NearestLane({2, 0, 120}, {0, 0, 1}), beside{roads.lanes[from.lane].right, 60};
    ASSERT_NE(beside.lane, None);
    const auto round = roads.FindRoute(from, beside);
    ASSERT_TRUE(round);
    EXPECT_GT(round->length, 600);
    EXPECT_EQ(round->lanes.back(), beside.lane);
    const auto change = roads.FindRoute(from, {beside.lane, 160});
    ASSERT_TRUE(change);
    EXPECT_EQ(change->lanes, (std::vector{from.lane, beside.lane}));
}

TEST(RoadGraph, SaysWhoGoesFirst)
{
    // Two main roads make way for nobody but each other; a lane gives way to both.
    const CityMap map = MapOf("street \"Main\" kind=Main -200,0 200,0\n"
                              "street \"Lane\" 0,200 0,0\n"
                              "street \"Cross\" kind=Main 100,-200 100,200\n");
    const RoadGraph& roads = map.roads;
    auto junctionAt = [&](float x) {
        return *std::ranges::find_if(
            roads.junctions, [&](const Junction& each) { return glm::length(each.position - Vector3(x, 0, 0)) < 5; });
    };
    auto wayFrom = [&](const Junction& junction, const char* street, Turn turn) {
        return *std::ranges::find_if(junction.ways, [&](int way) {
            return roads.lanes[way].turn == turn &&
                   roads.streets[roads.lanes[roads.lanes[way].before[0]].street] == street;
        });
    };
    const Junction side = junctionAt(0), lights = junctionAt(100);
    const Lane& left = roads.lanes[wayFrom(side, "Lane", Turn::Left)];
    EXPECT_EQ(roads.lanes[left.before[0]].rule, Rule::Yield);
    EXPECT_EQ(left.yieldsTo.size(), 3u) << "both directions of the main road, and those who turn left out of it";
    EXPECT_TRUE(roads.lanes[wayFrom(side, "Main", Turn::Straight)].yieldsTo.empty());
    EXPECT_FALSE(roads.lanes[wayFrom(side, "Main", Turn::Left)].yieldsTo.empty()) << "to those who come towards it";

    ASSERT_EQ(lights.signals, 2);
    const int number = static_cast<int>(&*std::ranges::find(roads.junctions, lights.position, &Junction::position) -
                                        roads.junctions.data());
    for (double time = 0; time < 80; time += 0.5)
        EXPECT_TRUE(roads.SignalAt(number, 0, time) == Signal::Red || roads.SignalAt(number, 1, time) == Signal::Red);
}

// Where a street joins another one, first the cars that turn left into it have green, then also those that come towards them.
TEST(RoadGraph, LetsThoseWhoTurnLeftGoFirst)
{
    const CityMap map = MapOf("street \"Main\" kind=Main -200,0 200,0\n"
                              "street \"Side\" kind=Main 0,200 0,0\n");
    RoadGraph roads = map.roads;
    const auto groupFrom = [&](float x, float z) {
        const LanePlace before = roads.NearestLane({x, 0, z}, {-x, 0, -z});
        return roads.lanes[roads.lanes[before.lane].next[0]].signal;
    };
    const int first = groupFrom(-100, 0), late = groupFrom(100, 0), side = groupFrom(0, 100);
    const int junction = roads.lanes[roads.lanes[roads.NearestLane({-100, 0, 0}, engine::Right).lane].next[0]].junction;
    const auto isGreen = [&](int group, double time) { return roads.SignalAt(junction, group, time) == Signal::Green; };
    int alone = 0, together = 0, others = 0; // tenths of a second
    for (int tenth = 0; tenth < 430; ++tenth)
    {
        const double time = tenth / 10.0;
        EXPECT_FALSE(isGreen(side, time) && (isGreen(first, time) || isGreen(late, time)));
        EXPECT_FALSE(isGreen(late, time) && !isGreen(first, time));
        alone += isGreen(first, time) && !isGreen(late, time);
        together += isGreen(late, time);
        others += isGreen(side, time);
    }
    EXPECT_EQ(alone / 10, 5);
    EXPECT_EQ(together / 10, 14);
    EXPECT_EQ(others / 10, 14);
    for (const Crossing& crossing : roads.crossings)
        if (glm::dot(crossing.line.At(0) - crossing.line.At(5), engine::Forward) == 0)
            EXPECT_EQ(crossing.signal, late) << "nobody crosses before those who turn left";
    roads.ChangeLights(junction, first, Signal::Green, 0);
    EXPECT_TRUE(isGreen(late, 0)) << "it doesn't jump back to red";
}

TEST(CityPlan, LawnsGrowBesideStreetsAndPaths)
{
    const CityMap map = MapOf("street \"Lane\"  -60,0  60,0\n"
                              "path \"Walk\"  0,10  0,30\n"
                              "area \"Yard\" surface=Paving  20,10  20,40  50,40  50,10");
    EXPECT_GT(map.lawns.size(), 50u);
    for (const LawnPatch& patch : map.lawns)
    {
        const Vector3 middle = (patch.corners[0] + patch.corners[2]) / 2.0f;
        for (const Vector3& corner : patch.corners) EXPECT_FALSE(map.ground.IsStreet(Flat(corner)));
        EXPECT_FALSE(std::abs(middle.x) < 3.5f && middle.z > 8 && middle.z < 32) << "grass on the path";
        EXPECT_FALSE(map.plan.areas[0].Holds(middle)) << "grass on the pavement";
    }
}

TEST(CityPlan, PathsEndAtTheStreetsThatTheyCross)
{
    const CityMap map = MapOf("street \"Lane\"  -60,0  60,0\n"
                              "path \"Walk\"  0,-40  0,40");
    for (const auto& tile : map.groundTiles)
    {
        const engine::ModelShape& shape = tile->ShapeOf("");
        for (size_t i = 0; i + 2 < shape.indices.size(); i += 3)
        {
            float low = 99, high = -99;
            for (size_t k = i; k < i + 3; ++k)
            {
                const engine::Vector3 point = shape.vertices[shape.indices[k]].position;
                low = std::min(low, point.z), high = std::max(high, point.z);
            }
            EXPECT_FALSE(low < -3 && high > 3) << "a slab over the street";
        }
    }
}
