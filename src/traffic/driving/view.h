// What is on the roads at this moment, how it looks to the drivers, and how their rules are made.
//
// A rule is a class that asks drivers to slow down or stop for one kind of thing. It sees everything, as a driver does, and can
// change nothing but its own part of each driver and its own table of the roads; Drivers, which moves the cars, is made alike:
//
//     class Junctions : public Rules<AtJunctions, &RoadState::junctions>
//     ...
//     Own(car).hasStopped = true;    // cars[car].speed = 0 doesn't compile
//     Own()[junction].uses.clear();
#pragma once

#include "traffic/crossing_use.h"
#include "traffic/driving/driver.h"

namespace traffic
{

// A lane that only buses use, up to its end or less far.
struct ReservedLane
{
    int lane;
    float until; // metres along it
};

struct Use // of a way through a junction, by the order in which it was claimed
{
    int car, way; // a guest's car is None
    float length;
    float rear;          // along the way; below 0 the car is still to come
    float until;         // as far as its front may go
    bool isWide = false; // drives around something there, and needs all the room
};
struct Approach
{
    int car, way;
    float distance, speed; // from its front to the beginning of the way
};
struct JunctionState
{
    std::vector<Use> uses;
    std::vector<Approach> approaches;
};

struct Claim // of a part of a lane, by a car that drives around something beside it
{
    int car;
    float from, to;
    bool isEnd = false; // it gets past whoever stands there already, as long as he stays
};

struct Queue // the cars on a lane
{
    int last = None; // the car nearest to its beginning
    int count = 0;
};

struct RoadState
{
    explicit RoadState(const city::RoadGraph& roads)
        : facts(roads),
          lanes(roads.lanes.size()),
          junctions(roads.junctions.size()),
          leaving(roads.lanes.size()),
          claims(roads.lanes.size())
    {
    }

    const RoadFacts facts;
    float grip = 1; // of their tyres, as a share of that on a dry road: on snow they are slower, and slide in bends
    double time = 0;
    std::vector<Driver> cars;

    // Kept by the caller:
    std::vector<Guest> guests;
    std::vector<Guest> closures;                   // closed pieces of road; cars that are there leave
    std::vector<CrossingUse>* crossings = nullptr; // people on foot; none: there are none
    std::vector<city::LanePlace> busStops; // `apart`: metres to the right of the lane's middle, where the bus stands
    std::vector<city::LanePlace> payStops; // where all halt for a moment
    std::vector<int> quiet;                // lanes that are only taken where there is no other way
    std::vector<ReservedLane> busLanes;

    // Each of these is changed by one class only, as is each part of a driver:
    std::vector<Queue> lanes;               // Drivers
    std::vector<JunctionState> junctions;   // Junctions
    std::vector<std::vector<int>> leaving;  // LaneChanges: by lane, cars that are changing to the one beside it
    std::vector<std::vector<Claim>> claims; // Detours: by lane
};

struct Wish // the hardest of all that a driver has to heed
{
    float push; // metres per second squared
    Reason reason = Reason::None;
    float room = Never; // metres to drive at most

    void Heed(float other, Reason why)
    {
        if (other < push) push = other, reason = why;
    }
};

// What drivers see, and what they reckon from it.
class View
{
public:
    static constexpr float Tick = 0.1f; // seconds from one step to the next

    const Guest* Player() const;                                     // the first guest that drives, if any
    bool IsClosedTo(const Driver& driver, int lane, float at) const; // so many metres along that bus lane, or before it

    struct Place
    {
        Vector3 position;
        Quaternion rotation;
        float steer; // degrees of the front wheels
    };
    // `share` of the last step: 0 where the car was before it, 1 where it is.
    Place PlaceOf(int car, float share = 1) const;

    // The lanes that the car will drive along, with the metres from its front to the beginning of each.
    city::LanesAhead Ahead(const Driver& driver, float reach) const
    {
        return {facts.roads, {driver.lane, driver.at + driver.form.length / 2}, driver.past[0], driver.next, reach};
    }

protected:
    explicit View(const RoadState& state) : state(state) {}

    const RoadState& state;
    const RoadFacts& facts = state.facts;
    const std::span<const city::Lane> allLanes{facts.roads.lanes};
    const std::vector<Driver>& cars = state.cars;
    const std::vector<Guest>&guests = state.guests, &closures = state.closures;
    const std::vector<Queue>& lanes = state.lanes;
    const std::vector<JunctionState>& junctions = state.junctions;
    const std::vector<std::vector<Claim>>& claims = state.claims;
    const double& time = state.time;

    const city::Lane& LaneOf(int lane) const { return allLanes[lane]; }
    float PlaceBeside(const Driver& driver, int lane) const // as far along the lane beside its own
    {
        return facts.PlaceBeside(driver.lane, driver.at, lane);
    }

    // ---- Where cars are, and what they touch

    Vector3 PointOf(const Driver& driver, float ahead) const;
    Place PlaceOf(const Driver& driver, float ahead) const;
    static float PulledAfter(const Driver& driver, float ahead);
    static constexpr float Aslant = 0.3f; // metres to the edge, and back from it, for each ahead
    Guest AsGuest(int car) const;         // one that stands
    bool GetsPast(Driver driver, const Bow& bow, const Guest& guest) const;
    bool GetsPast(Driver driver, float until, const Guest& guest) const;
    static bool Touches(const Guest& guest, const Place& place, const CarForm& form, float margin);
    static bool IsWithin(const Guest& closure, Vector3 nose, const CarForm& form);
    static float HalfAlong(const Guest& guest, Vector3 way);          // of the metres that it takes up
    bool LeavesNoRoom(const Guest& guest, const CarForm& form) const; // to get past in the middle of the lane
    // Metres between a car and a guest: from where on it stops for it, and while it drives around it.
    static constexpr float Margin = 0.2f, Close = 0.12f;

    // ---- What is ahead

    bool HasPeople(const CrossingAhead& ahead) const;
    bool IsShut(int way, const CarForm& form) const;
    bool IsRed(int way) const;
    bool TurnsGreen(int lane, double from, double until) const;
    static constexpr float SetsOffWithin = 3; // seconds: others count on it that a player who stands drives on by then
    bool IsBesideRoute(const Driver& driver, int lane) const;
    int8_t SideOfRoute(const Driver& driver) const;

    // ---- How they slow down

    static constexpr float Space = 2;      // metres between cars that stand
    static constexpr float Braking = 2.2f; // metres per second squared, when all goes well
    static constexpr float Firm = 3.5f;    // the same: where a yellow light asks for more, a car goes on
    static constexpr float Hardest = 8;    // the same, when all else fails
    static float BrakingFor(float distance, float speed) { return speed * speed / (2 * std::max(distance, 0.1f)); }
    static float StopAt(const Driver& driver, float distance);
    static float Follow(const Driver& driver, float gap, float speed);
    static void StayBehind(const Driver& driver, float gap, float speed, Wish& wish);
};

template <class Part, auto Table = nullptr>
class Rules : public View
{
protected:
    explicit Rules(RoadState& state) : View(state), all(state) {}

    auto& Own(int car) { return static_cast<Part&>(all.cars[car]); }
    auto& Own() { return all.*Table; }

private:
    RoadState& all;
};

}
