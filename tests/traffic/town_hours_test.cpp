// Hours of the town with the player's car standing where it is in everybody's way: no screen, no physics, only those who drive and
// walk. Nobody waits for good but where it blocks the only lane, and not at all where it has parked beside the road; no two cars
// share a place, and nobody walks on the spot. Seventy-one hours of town take a quarter of an hour of a processor:
//
//     ./test TownHours

#include "city/city.h"
#include "support/engine_test.h"
#include "support/sample.h"
#include "traffic/accidents.h"
#include "traffic/awkward_places.h"
#include "traffic/driving/city_drivers.h"
#include "traffic/people/bustle.h"
#include "traffic/people/walking.h"

#include <set>

using namespace engine;

namespace
{

// One of so many that are spread over all of a kind.
struct Chosen
{
    awkward::Kind kind;
    int which, each;
};

class TownHours : public EngineTest, public testing::WithParamInterface<Chosen>
{
protected:
    TownHours()
    {
        Object& town = CreateObject("Town");
        town.SetActive(false);
        plan = town.Add<city::City>();
        plan->map = resources::Load<city::CityMap>("City/Town");
        town.SetActive(true);
        Frames(1);
        drivers = CityDrivers::Get().Drivers();
    }

    // As the game has them: a bus, a lorry and a police car among 27.
    void FillStreets(uint64_t seed)
    {
        constexpr int Cars = 250;
        drivers->SetSeed(seed);
        for (int added = 0; added < Cars;)
        {
            const int lane = static_cast<int>(drivers->Chance(Roads().lanes.size()));
            const float length = Roads().lanes[lane].line.Length();
            if (Roads().lanes[lane].isTram || static_cast<float>(drivers->Chance(300)) > length) continue;
            const auto kind = drivers->Chance(27);
            traffic::CarForm form;
            if (kind < 2) form = {.length = kind == 0 ? 10.3f : 7.5f, .width = 2.5f, .axles = 6, .power = 1.3f};
            const int car = drivers->Add(form, {lane, length * static_cast<float>(drivers->Chance(100)) / 100});
            if (car == city::None) continue;
            drivers->OrdersFor(car).isBus = kind == 0;
            ++added;
        }
    }

    std::string Watch(const awkward::Spot& spot, float minutes)
    {
        constexpr int Looks = 18; // as many as the game has
        traffic::Bustle bustle(traffic::Walkways::Of(Roads()), 1);
        std::vector<traffic::Walker> people(200);
        for (traffic::Walker& one : people) one.looks = static_cast<int>(bustle.people.size()) % Looks, bustle.Add(one);
        traffic::Walking walking;
        walking.walkers = bustle.people;
        traffic::Guest player;
        player.position = spot.position;
        player.way = spot.way;
        walking.player = {spot.position, Vector3(0), 0, spot.way};
        constexpr float Begins = 60; // seconds, then there is room for it
        for (float now = 0; now < Begins + minutes * 60; now += traffic::Drivers::Tick)
        {
            if (now >= Begins && drivers->guests.empty())
            {
                for (int i = 0; i < std::ssize(drivers->cars); ++i)
                    if (drivers->cars[i].lane != city::None &&
                        glm::distance(drivers->PlaceOf(i).position, spot.position) < 15)
                        drivers->Remove(i);
                drivers->guests = {player};
            }
            bustle.Follow(spot.position, traffic::Drivers::Tick);
            walking.Step(traffic::Drivers::Tick, now);
            drivers->Step(now);
            for (int junction = 0; junction < std::ssize(Roads().junctions); ++junction)
                if (const auto served = drivers->ServedLights(junction))
                    plan->map->roads.ChangeLights(junction, served->group, served->light, now);
            if (std::fmod(now, 1.0f) < traffic::Drivers::Tick) Look(now), LookAt(people, now);
        }
        std::string told;
        for (const std::string& fault : faults) told += fault + "\n";
        return told;
    }

    const city::RoadGraph& Roads() const { return *city::RoadGraph::Current(); }

    Ref<city::City> plan;
    traffic::Drivers* drivers;

private:
    void Look(float now)
    {
        constexpr float Hesitates = 5; // seconds
        const bool isOffRoad = GetParam().kind == awkward::OffRoad;
        const float longest = awkward::LongestWait(*drivers);
        std::vector<Vector3> places;
        for (const traffic::Driver& car : drivers->cars)
            places.push_back(car.lane == city::None ? Vector3(1e6f) : Roads().PositionOf({car.lane, car.at}));
        for (int i = 0; i < std::ssize(drivers->cars); ++i)
        {
            const traffic::Driver& car = drivers->cars[i];
            if (car.lane == city::None) continue;
            if (car.stood > longest && car.stood <= longest + 1) Note("stands for good", i, now);
            if (isOffRoad && car.reason == traffic::Reason::Player && car.stood > Hesitates)
                Note("waits for the player", i, now);
            const auto meets = [&](int other) {
                return glm::distance(places[i], places[other]) < 16 && Touch(*drivers, i, other);
            };
            for (int other = 0; other < i; ++other)
                if (drivers->cars[other].lane != city::None && meets(other) && touching.insert({i, other}).second)
                    Note("drives into another car", i, now);
            if (const traffic::Guest* player = drivers->Player())
                if (Touch({player->position, LookRotation(player->way), 0}, player->form, drivers->PlaceOf(i),
                          car.form) &&
                    touching.insert({i, i}).second)
                    Note("drives into the player", i, now);
        }
    }
    // Whether they get on.
    void LookAt(const std::vector<traffic::Walker>& people, float now)
    {
        constexpr float Walking = 0.3f, Step = 0.5f, Pause = 6; // metres per second, metres, seconds
        stood.resize(people.size());
        for (size_t i = 0; i < people.size(); ++i)
        {
            auto& [place, since] = stood[i];
            const bool jumps = people[i].doing == traffic::Walker::Doing::JumpsBack;
            const bool walks = people[i].speed > Walking || jumps;
            if (!walks || glm::distance(place, people[i].position) > Step) place = people[i].position, since = now;
            if (now - since <= Pause) continue;
            Note("somebody walks on the spot", place, now);
            since = now;
        }
    }
    void Note(const char* what, int car, float now)
    {
        Note(fmt::format("car {} {}", car, what), drivers->PlaceOf(car).position, now);
    }
    void Note(const std::string& what, Vector3 place, float now)
    {
        if (faults.size() < 12)
            faults.push_back(fmt::format("{:.0f} s: {} at {:.0f},{:.0f}", now, what, place.x, place.z));
    }

    struct Stood
    {
        Vector3 place;
        float since;
    };
    std::vector<Stood> stood; // those on foot
    std::set<std::pair<int, int>> touching;
    std::vector<std::string> faults;
};

// Ten of each kind, and where others once stood for good.
std::vector<Chosen> AllPlaces()
{
    std::vector<Chosen> all;
    for (int which = 0; which < 10; ++which)
        for (int kind = 0; kind < awkward::Kinds; ++kind) all.push_back({static_cast<awkward::Kind>(kind), which, 10});
    for (const Chosen& one : {Chosen{awkward::AgainstTraffic, 16, 23},
                              {awkward::OnStripes, 1, 23},
                              {awkward::OnStripes, 18, 23},
                              {awkward::OnStripes, 20, 23},
                              {awkward::InBusStop, 17, 23},
                              {awkward::Across, 0, 31},
                              {awkward::OnStripes, 17, 31},
                              {awkward::OnStripes, 21, 31},
                              {awkward::HalfOnKerb, 21, 31},
                              {awkward::HalfOnKerb, 29, 31},
                              {awkward::HalfInDrive, 52, 309},
                              {awkward::BehindJunction, 136, 309}})
        all.push_back(one);
    return all;
}

}

TEST_P(TownHours, PassAPlayerWhoStandsInTheWay)
{
    const auto [kind, which, each] = GetParam();
    FillStreets(static_cast<uint64_t>(which * 10 + kind));
    const awkward::Spot spot = awkward::Pick(awkward::AllOf(kind, Roads(), drivers->busStops), which, each);
    const std::string faults = Watch(spot, 30);
    EXPECT_TRUE(faults.empty()) << fmt::format("The player stands at {:.0f},{:.0f}\n{}", spot.position.x,
                                               spot.position.z, faults);
}

INSTANTIATE_TEST_SUITE_P(Place, TownHours, testing::ValuesIn(SampleOf(AllPlaces(), 25)), [](const auto& info) {
    return fmt::format("{}{}Of{}", awkward::Names[info.param.kind], info.param.which + 1, info.param.each);
});
