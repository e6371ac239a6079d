// The driving core: the cars that drive by themselves along the lanes of the road graph. Each keeps its distance, stops at
// lights, signs and for people, gives way, enters a junction only when it can leave it, changes lanes and indicates.
//
//     traffic::Drivers drivers(*city::RoadGraph::Current(), seed);
//     const int car = drivers.Add({.length = 4.6f}, roads.NearestLane(place));
//     drivers.Step(time::Now());                                   // every Tick
//     const auto [position, rotation] = drivers.PlaceOf(car);
//
// The same seed and the same steps give the same traffic. Cars are known by their numbers, which are used again.
//
// Drivers moves the cars. What each of them wants is the hardest wish of the rules below, which Drive asks one after the other.
#pragma once

#include "traffic/driving/crossings.h"
#include "traffic/driving/lights.h"
#include "traffic/driving/routes.h"
#include "traffic/driving/sirens.h"
#include "traffic/driving/stops.h"

namespace traffic
{

class Drivers : RoadState, public Rules<OnRoad, &RoadState::lanes>
{
public:
    Drivers(const city::RoadGraph& roads, uint64_t seed);
    Drivers(const Drivers&) = delete;

    // None where there is no room for it. `speed`: metres per second.
    int Add(const CarForm& form, const city::LanePlace& place, float speed = 0);
    void Remove(int car);
    Orders& OrdersFor(int car) { return RoadState::cars[car]; }
    void SetRoute(int car, std::vector<int> lanes) { routeRules.Lead(car, std::move(lanes)); } // empty: any
    void Step(double now); // what the clock of the lights shows

    std::optional<GroupLight> ServedLights(int junction) const { return lightRules.Served(junction); }
    bool IsLetOut(const Driver& bus) const { return stopRules.IsLetOut(bus); }       // of its stop
    void StartAtStop(int bus, float right) { return stopRules.StartAt(bus, right); } // metres from its lane

    using RoadState::guests, RoadState::closures, RoadState::crossings, RoadState::busStops, RoadState::payStops,
        RoadState::quiet, RoadState::busLanes, RoadState::grip;
    using View::facts, View::cars;

    uint64_t Chance(uint64_t count) { return chance.Below(count); } // 0 .. count - 1
    void SetSeed(uint64_t seed) { chance = engine::random::Stream(seed); }

private:
    using View::lanes;

    void Drive(int number);
    Wish WishFor(int number);
    float EntrySpeed(const Driver& driver, float start) const;
    void HeedCars(int number, float reach, Wish& wish);
    void HeedLanes(int number, Wish& wish);
    bool GetsPastAside(const Driver& driver, const Driver& other) const;
    void Obey(int number, const Wish& wish);
    void LookAround(int number);
    void Change(int number, int lane);
    void Indicate(int number);

    void Move(int number, float distance);
    void PutOnLane(int number, int lane, float at);
    void TakeOffLane(int number);

    std::vector<int> free;
    int step = 0;
    engine::random::Stream chance; // its own: what else happens in the game changes nothing here

    LaneChanges changeRules{*this, chance};
    Sirens sirenRules{*this};
    Junctions junctionRules{*this, sirenRules};
    Routes routeRules{*this, chance, junctionRules};
    Guests guestRules{*this};
    Detours detourRules{*this, changeRules, junctionRules, guestRules, sirenRules};
    Stops stopRules{*this, detourRules};
    Crossings crossingRules{*this};
    Lights lightRules{*this};
};

}
