// The places of the free drive as their table has them, against the plan of the city.

#include "city/city_map.h"
#include "city/road_graph.h"
#include "framework/localisation/global_localisation.h"
#include "freedrive/free_drive_character_manager.h"
#include "freedrive/places/main_parker_point.h"
#include "freedrive/places/parking_spot.h"
#include "support/engine_test.h"
#include "traffic/accidents.h"
#include "ui/freedrive/mission_intro_screen.h"

namespace
{

struct Place
{
    std::string name;
    Vector3 position, ahead; // of a car that has parked
    const ParkingSpot* spot;
};

class Places : public EngineTest
{
protected:
    Places()
    {
        for (const ParkingSpot* spot : scene->Roots().back()->GetAllInChildren<ParkingSpot>(true))
            all.push_back({spot->Owner().name, spot->Owner().Position(), -spot->Owner().Right(), spot});
    }

    std::unique_ptr<Scene> scene = scenes::Read("PasMission_City1");
    std::vector<Place> all;
    const std::unique_ptr<city::CityMap> map =
        city::CityMap::Read(resources::AssetFolder() / "resources/City/Town.city");
};

TEST_F(Places, LeadToEachOtherByRule)
{
    const city::RoadGraph& roads = map->roads;
    const auto laneOf = [&](const Place& place) { return roads.NearestLane(place.position, place.ahead); };
    constexpr float Mile = 1610; // metres
    const Fares& fares = resources::Load<Object>("UI/FreeDrive/RideIntro")->Get<MissionIntroScreen>()->fares;
    std::array<int, 3> rides{}; // short, middle and long ones
    EXPECT_GE(all.size(), 40u);
    for (const Place& place : all)
    {
        EXPECT_GE(place.spot->DropPointList.size(), 6u) << place.name;
        for (const auto& goal : place.spot->DropPointList)
        {
            const auto to = std::ranges::find(all, goal.Get(), &Place::spot);
            const auto route = roads.FindRoute(laneOf(place), laneOf(*to));
            ASSERT_TRUE(route) << place.name << " to " << to->name;
            EXPECT_GT(route->length, 350) << place.name << " to " << to->name;
            EXPECT_LT(route->length, 2500) << place.name << " to " << to->name;
            ++rides[(route->length > fares.shortWay * Mile) + (route->length > fares.middleWay * Mile)];
        }
    }
    const auto [least, most] = std::ranges::minmax(rides);
    EXPECT_GT(least, most * 0.8f) << "one fare is rare: tools/levels/make_rides.py --goals";
}

TEST_F(Places, HaveAKerbANameAndRoom)
{
    const city::RoadGraph& roads = map->roads;
    std::set<std::string> names;
    for (const Place& place : all)
    {
        const city::LanePlace lane = roads.NearestLane(place.position, place.ahead);
        EXPECT_GT(glm::dot(roads.WayOf(lane), place.ahead), 0.98f) << place.name;
        const Vector3 aside = place.position - roads.lanes[lane.lane].line.At(lane.distance);
        EXPECT_LT(glm::length(aside), 5) << place.name;
        const auto& point = place.spot->ParkingPoint;
        const std::string key = MissionPointMapping::GetPointLocalisationRef(point.PointName, point.PointIndex);
        EXPECT_TRUE(GlobalLocalisation::GetText(key)) << place.name << " " << key;
        EXPECT_TRUE(names.insert(key).second) << place.name << " has the name of another place";
        const auto isTooClose = [&](const Place& other) {
            return other.spot != place.spot && glm::distance(other.position, place.position) < 25;
        };
        EXPECT_TRUE(std::ranges::none_of(all, isTooClose)) << place.name;
        const auto isBusStop = [&](const city::Bay& bay) {
            return bay.isKeptFree && glm::distance(bay.position, place.position) < city::Bay::Length;
        };
        EXPECT_TRUE(std::ranges::none_of(roads.bays, isBusStop)) << place.name;
    }
}

// To talk to a passenger the car stands there for a while.
TEST_F(Places, HoldUpNobodyForLong)
{
    constexpr float TwoCycles = 80, Talk = 130; // seconds
    traffic::Drivers drivers(map->roads, 1);
    Fill(drivers, 250);
    int step = 0;
    const auto run = [&](float seconds, const std::function<void()>& look) {
        for (const int end = step + static_cast<int>(seconds / traffic::Drivers::Tick); step < end; ++step)
        {
            drivers.Step(step * traffic::Drivers::Tick);
            look();
        }
    };
    run(60, [] {});
    for (const Place& place : all)
    {
        traffic::Guest player;
        player.position = place.position;
        player.way = place.ahead;
        const auto isThere = [&](const traffic::Driver& driver) {
            constexpr float Near = 10; // metres
            return driver.lane != city::None &&
                   glm::distance(map->roads.PositionOf({driver.lane, driver.at}), player.position) < Near;
        };
        while (std::ranges::any_of(drivers.cars, isThere)) run(1, [] {}); // the car comes where room is
        drivers.guests = {player};
        float longest = 0;
        run(Talk, [&] {
            for (const traffic::Driver& driver : drivers.cars)
                if (driver.lane != city::None && driver.reason == traffic::Reason::Player)
                    longest = std::max(longest, driver.stood);
        });
        EXPECT_LT(longest, TwoCycles) << place.name;
        drivers.guests.clear();
        run(5, [] {});
    }
}

TEST_F(Places, LieAheadOfEachStart)
{
    const auto& starts = const_cast<Object*>(resources::Load<Object>("Level/FreeDrive"))->Find("Starts")->Children();
    EXPECT_GE(starts.size(), 2u);
    for (const Object* start : starts)
    {
        const auto isNextStop = [&](const Place& place) {
            const Vector3 way = place.position - start->Position();
            return glm::length(way) < 50 && glm::dot(way, start->Forward()) > 20 && glm::dot(way, start->Right()) > 0;
        };
        EXPECT_TRUE(std::ranges::any_of(all, isNextStop)) << start->Position().x << ", " << start->Position().z;
    }
}

}

TEST_F(EngineTest, ASensorTellsOfWhoeverRollsInSlowly)
{
    for (const auto& [speed, told] : {std::pair(0.3f, 0), {3.0f, 1}, {8.0f, 0}})
    {
        Object &sensor = CreateObject("Sensor"), &car = CreateObject("Car");
        sensor.Add<BoxCollider>().isTrigger = true;
        auto& point = sensor.Add<ParkerPoint>();
        point.AutoParkingSpeed = 5;
        int calls = 0;
        point.TriggerAutoPark.Add(&point, [&] { ++calls; });
        car.tag = "Car";
        auto& body = car.Add<RigidBody>();
        body.useGravity = false;
        car.Add<BoxCollider>().isTrigger = true;
        body.SetVelocity({0, 0, speed});
        Frames(4);
        EXPECT_EQ(calls, told) << speed;
        Destroy(&sensor);
        Destroy(&car);
        Frames(1);
    }
}

TEST_F(AssetTest, ScenesMayShareTheirPassengers)
{
    Write(
        "resources/Chef.template.json",
        R"({"components": [{"type": "MainCharacter", "CharacterToggleMesh": ".", "CharacterData": {"CharacterName": "Chef"}}]})");
    Write("resources/All.asset.json", R"({"type": "Passengers", "passengers": ["template:Chef"]})");
    WriteScene("Town", R"({"name": "People", "components": [{"type": "FreeDriveCharacterManager",
        "passengersAndroid": "All", "ActiveCharcterHeader": ".", "DeActiveCharcterHeader": "."}]})");
    LoadScene("Town");
    const auto people = FreeDriveCharacterManager::Instance();
    EXPECT_TRUE(people->PopFromFreePool(CharacterName::Chef));
    EXPECT_FALSE(people->PopFromFreePool(CharacterName::Doctor));
}
