#include "city/city_map.h"
#include "city/furnisher.h"
#include "engine/core/log.h"

#include <gtest/gtest.h>
#include <set>

using namespace city;

// The city that the game ships.
class TownTest : public testing::Test
{
protected:
    engine::log::Follower log;
    const std::unique_ptr<CityMap> map = CityMap::Read(engine::resources::AssetFolder() / "resources/City/Town.city");
    const RoadGraph& roads = map->roads;

    std::set<int> Reached(int from, std::vector<int> Lane::*way) const
    {
        std::set<int> known{from};
        std::vector<int> open{from};
        while (!open.empty())
        {
            const Lane& lane = roads.lanes[open.back()];
            open.pop_back();
            std::vector<int> around = lane.*way;
            for (int beside : {lane.left, lane.right})
                if (beside != None) around.push_back(beside);
            for (int next : around)
                if (known.insert(next).second) open.push_back(next);
        }
        return known;
    }
};

TEST_F(TownTest, LeadsFromEverywhereToEverywhere)
{
    EXPECT_TRUE(log.Take().empty()) << "its plan has mistakes";
    const int first = roads.NearestLane({10, 0, -100}).lane;
    const std::set<int> there = Reached(first, &Lane::next), back = Reached(first, &Lane::before);
    for (int i = 0; i < std::ssize(roads.lanes); ++i)
    {
        const Lane& lane = roads.lanes[i];
        if (lane.isTram) continue;
        const Vector3 at = lane.line.At(lane.line.Length() / 2);
        const std::string place = fmt::format("{} at {:.0f},{:.0f}", roads.streets[lane.street], at.x, at.z);
        EXPECT_TRUE(there.contains(i)) << "no way to " << place;
        EXPECT_TRUE(back.contains(i)) << "no way out of " << place;
    }
}

TEST_F(TownTest, LanesKeepOnTheStreetAndClearOfWhatStandsThere)
{
    for (const Lane& lane : roads.lanes)
        for (size_t i = 0; i + 1 < lane.line.Points().size(); ++i)
        {
            const Vector3 from = lane.line.Points()[i], to = lane.line.Points()[i + 1];
            const float slope = std::abs(to.y - from.y) / glm::distance(from, to);
            EXPECT_LT(slope, 0.16f) << "too steep at " << from.x << "," << from.z;
            const bool isOnGround = map->terrain.RiverDepthAt(Flat(from)) < 0.3f &&
                                    std::abs(from.y - map->terrain.HeightAt(Flat(from))) < 4;
            EXPECT_TRUE(!isOnGround || map->ground.IsStreet(Flat(from))) << from.x << "," << from.z;
        }
    for (const Bay& bay : roads.bays)
        EXPECT_GT(roads.lanes[bay.lane].line.NearestTo(bay.position).apart, 3) << "a parked car would stand in the way";
}

// Neither of cars nor of trams: benches, trees, lamps.
TEST_F(TownTest, NothingStandsInALane)
{
    constexpr float Room = 1.6f, Height = 4; // metres to each side of the middle; of a tunnel
    Furnisher furnisher(*map, *engine::resources::Load<CityKit>("City/Kit"));
    furnisher.Furnish();
    EXPECT_GT(furnisher.things.size(), 1000u);
    for (const Thing& thing : furnisher.things)
    {
        const std::string name = thing.what ? thing.what->name : "Foundation";
        if (name == "Tram" || name == "BridgeLeaves") continue; // at its last stop; opens for ships
        for (const Bay& bay : roads.bays)
            if (name == "Sign" || name == "StreetLamp")
                EXPECT_GT(glm::distance(bay.position, thing.position), 1) << name << " in a parked car";
        for (const Lane& lane : roads.lanes)
            if (const auto at = lane.line.NearestTo(thing.position);
                at.apart < Room && thing.position.y - lane.line.At(at.distance).y < Height)
                ADD_FAILURE() << name << " at " << thing.position.x << "," << thing.position.z << " in "
                              << roads.streets[lane.street];
    }
}
