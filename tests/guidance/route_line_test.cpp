#include "guidance/route_line.h"

#include "city/city_map.h"

#include <gtest/gtest.h>
#include <random>

using city::LanePlace;
using city::RightOf;

// All over the game's own city: what is drawn on the road keeps to it, and turns as a car can.
TEST(RouteLine, IsALineThatOneCanDrive)
{
    const auto map = city::CityMap::Read(resources::AssetFolder() / "resources/City/Town.city");
    const city::RoadGraph& roads = map->roads;
    std::mt19937 random(5);
    auto somewhere = [&] {
        for (;;)
        {
            const int lane = std::uniform_int_distribution(0, static_cast<int>(roads.lanes.size()) - 1)(random);
            const float share = std::uniform_real_distribution(0.05f, 0.95f)(random);
            if (!roads.lanes[lane].isTram) return LanePlace{lane, roads.lanes[lane].line.Length() * share};
        }
    };
    for (int i = 0; i < 200; ++i)
    {
        const LanePlace from = somewhere(), to = somewhere();
        const auto route = roads.FindRoute(from, to);
        ASSERT_TRUE(route);
        const std::vector<Vector3> line = LineOf(roads, *route, from, to, roads.PositionOf(to));
        ASSERT_GE(line.size(), 2u);
        EXPECT_LT(glm::distance(line.front(), roads.PositionOf(from)), 0.1f);
        EXPECT_LT(glm::distance(line.back(), roads.PositionOf(to)), 0.1f);
        for (size_t k = 1; k < line.size(); ++k)
        {
            const std::string place = fmt::format("route {}, at {:.0f},{:.0f}", i, line[k].x, line[k].z);
            ASSERT_LT(roads.NearestLane(line[k]).apart, 2.1f) << place << ": between two lanes at most";
            ASSERT_LT(glm::distance(line[k - 1], line[k]), 2.1f) << place;
            const Vector3 way = line[k] - line[k - 1], then = k + 1 < line.size() ? line[k + 1] - line[k] : way;
            ASSERT_LT(Angle(way, then), 45) << place << ": a kink";
        }
    }
}

TEST(RouteLine, EndsInAParkingBayButNotInAHouse)
{
    const auto map = city::CityMap::Read(resources::AssetFolder() / "resources/City/Town.city");
    const city::RoadGraph& roads = map->roads;
    ASSERT_FALSE(roads.bays.empty());
    const LanePlace from = roads.NearestLane({-140, 0, -142}, Right);
    for (const city::Bay& bay : roads.bays)
    {
        const LanePlace to = roads.NearestLane(bay.position, bay.way);
        const auto line = LineOf(roads, *roads.FindRoute(from, to), from, to, bay.position);
        ASSERT_LT(glm::distance(line.back(), bay.position), 0.1f);
        for (size_t k = line.size() - 12; k + 1 < line.size(); ++k)
            ASSERT_LT(Angle(line[k] - line[k - 1], line[k + 1] - line[k]), 45)
                << "a kink at " << line[k].x << "," << line[k].z;
    }
    const Vector3 house = roads.PositionOf(from) + RightOf(roads.WayOf(from)) * 25.0f;
    const LanePlace to = roads.NearestLane(house);
    EXPECT_GT(glm::distance(LineOf(roads, *roads.FindRoute(from, to), from, to, house).back(), house), 15);
}
