// An hour of the city with all that its drivers know of: a player who is in everybody's way, people, buses, sirens, closed roads, and
// things that fall onto the road right before them. Its four quarters end with a number that is made from every place of every car.
// Whoever tidies up the rules of the traffic compares it with that of before: it is the same where the traffic is, to the last bit.
//
//     bench/run BusyQuarter

#include "../tests/traffic/awkward_player.h"
#include "city/city_map.h"

#include <benchmark/benchmark.h>
#include <bit>

using namespace city;

namespace
{

class BusyTown
{
public:
    explicit BusyTown(uint64_t seed) : chance(seed), drivers(roads, seed), player(drivers)
    {
        constexpr int Cars = 250;
        player.stays = 60;
        drivers.crossings = &crossings;
        for (int lane = 0; lane < std::ssize(roads.lanes); ++lane) Furnish(lane);
        for (int added = 0; added < Cars;) added += AddCar();
    }

    void Step(int step)
    {
        const double now = step * traffic::Drivers::Tick;
        if (step % 100 == 0) Surprise();
        if (step % 40 == 0) LetFall();
        for (traffic::CrossingUse& crossing : crossings)
            if (step % 20 == 0)
            {
                crossing.people = 0;
                crossing.isWaitedAt = Is(9);
                if (Is(9) && crossing.carsTurn == 0) crossing.AddPerson(static_cast<float>(chance.Below(9)), 9);
            }
        drivers.guests.resize(std::min<size_t>(drivers.guests.size(), isPlayerThere)); // he comes first
        player.Step();
        isPlayerThere = !drivers.guests.empty();
        if (isPlayerThere)
        {
            traffic::Guest& own = drivers.guests[0];
            own.indicates = step / 300 % 3 - 1;
            own.mayBackUp = step / 2400 % 4 == 1;
            own.backs = own.mayBackUp && step % 100 < 20 ? 0.5f : 0;
            own.spot = own.position + own.way * 6.0f;
            own.canBePassed = step / 2400 % 5 != 2;
        }
        drivers.guests.insert(drivers.guests.end(), things.begin(), things.end());
        drivers.Step(now);
        for (int junction = 0; junction < std::ssize(roads.junctions); ++junction)
            if (const auto served = drivers.ServedLights(junction))
                roads.ChangeLights(junction, served->group, served->light, now);
        for (int i = 0; i < std::ssize(drivers.cars); ++i)
        {
            const traffic::Driver& car = drivers.cars[i];
            const auto place = step % 600 == 0 && car.lane != None ? drivers.PlaceOf(i) : traffic::Drivers::Place{};
            for (const float value : {car.at, place.position.x, place.position.z, static_cast<float>(car.lane)})
                print = (std::rotl(print, 5) ^ std::bit_cast<uint32_t>(value)) * 0x9E3779B97F4A7C15;
        }
    }

    uint64_t print = 0; // of all that has happened

private:
    bool Is(uint64_t oneOf) { return chance.Below(oneOf) == 0; }

    void Furnish(int lane)
    {
        const Lane& its = roads.lanes[lane];
        const float length = its.line.Length();
        if (its.junction != None || its.isTram || length < 60) return;
        if (its.right == None && Is(8))
            drivers.busStops.push_back({lane, length / 2, its.width / 2 + (Is(2) ? 1 : -1.4f)});
        if (its.right == None && its.left != None && Is(4)) drivers.busLanes.push_back({lane, length * 0.8f});
        if (Is(60)) drivers.payStops.push_back({lane, length * 0.7f});
        if (Is(60)) drivers.quiet.push_back(lane);
    }

    bool AddCar()
    {
        const int lane = static_cast<int>(chance.Below(roads.lanes.size()));
        const float at = static_cast<float>(chance.Below(300));
        if (roads.lanes[lane].isTram || at > roads.lanes[lane].line.Length()) return false;
        const bool isBus = Is(20);
        const int car = drivers.Add({.length = isBus ? 10.3f : 4.4f, .width = isBus ? 2.5f : 1.8f}, {lane, at});
        if (car != None) drivers.OrdersFor(car).isBus = isBus;
        return car != None;
    }

    // Every ten seconds.
    void Surprise()
    {
        const int one = static_cast<int>(chance.Below(drivers.cars.size()));
        traffic::Orders& car = drivers.OrdersFor(one);
        car.isUrgent = Is(4);
        car.isHeld = Is(10);
        car.topSpeed = Is(5) ? 5 : traffic::Never;
        if (Is(60)) drivers.grip = Is(2) ? 1 : 0.4f;
        const auto& next = roads.lanes[drivers.cars[one].lane].next;
        drivers.SetRoute(one,
                         Is(2) || next.empty() ? std::vector<int>() : std::vector{next[chance.Below(next.size())]});
        if (Is(6))
        {
            drivers.Remove(one);
            while (!AddCar())
            {
            }
        }
        if (Is(6)) drivers.closures = {FallBefore(drivers.cars[one])};
    }

    // Rather before one that changes lanes, or drives around another thing.
    void LetFall()
    {
        constexpr size_t Most = 15; // things: each stays for a minute
        const traffic::Driver* car;
        int tries = 0;
        do car = &drivers.cars[chance.Below(drivers.cars.size())];
        while (!car->IsChanging() && !car->bow.IsThere() && ++tries < 30);
        things.push_back(FallBefore(*car));
        if (things.size() > Most) things.erase(things.begin());
    }

    // On its way, or beside it; also behind the next junction.
    traffic::Guest FallBefore(const traffic::Driver& car)
    {
        const float length = Is(2) ? 24 : 3, ahead = static_cast<float>(chance.Below(30)) + length / 2; // metres
        LanePlace place;
        for (const auto [lane, before, start] : drivers.Ahead(car, ahead)) place = {lane, ahead - start};
        const engine::Vector3 way = roads.WayOf(place), right = RightOf(way);
        traffic::Guest thing{.position = roads.PositionOf(place) + right * static_cast<float>(chance.Below(4)),
                             .way = Is(3) ? right : way,
                             .isThing = true};
        thing.form.length = length;
        return thing;
    }

    const std::unique_ptr<CityMap> map = CityMap::Read(engine::resources::AssetFolder() / "resources/City/Town.city");
    RoadGraph& roads = map->roads;
    engine::random::Stream chance;
    std::vector<traffic::CrossingUse> crossings{roads.crossings.size()};
    traffic::Drivers drivers;
    AwkwardPlayer player;
    std::vector<traffic::Guest> things;
    bool isPlayerThere = false;
};

}

static void BusyQuarter(benchmark::State& state)
{
    constexpr int Steps = 9000;
    for (auto _ : state)
    {
        BusyTown town(static_cast<uint64_t>(state.range(0)));
        for (int step = 0; step < Steps; ++step) town.Step(step);
        state.SetLabel(fmt::format("{:016x}", town.print));
    }
}
BENCHMARK(BusyQuarter)->Unit(benchmark::kMillisecond)->Iterations(1)->DenseRange(1, 4);
