// Where one may drive and walk in the city, and which way has priority. Traffic, the way shown to the player, lessons and the
// minimap stand on it.
//
//     const city::RoadGraph& roads = *city::RoadGraph::Current();
//     const city::LanePlace here = roads.NearestLane(car.Position(), car.Forward());
//     if (auto route = roads.FindRoute(here, roads.NearestLane(goal)))
//         for (int lane : route->lanes) Mark(roads.lanes[lane].line);
//
// Lanes, junctions and the rest are known by their place in these lists, which stay as they are while the city is loaded.
// A lane of a street leads from one junction to the next; ways are the lanes that lead through a junction. Cars keep to the
// right. Lengths are metres.
#pragma once

#include "city/curve.h"
#include "engine/core/event.h"

#include <functional>
#include <iterator>
#include <optional>
#include <span>
#include <string>

namespace city
{

inline constexpr int None = -1;

enum class Turn { Straight, Left, Right, Around };
// What a driver has to do before a junction. RightFirst: no way has priority, cars from the right go first.
enum class Rule { Free, RightFirst, Yield, Stop, Lights };
enum class Signal { Red, RedYellow, Green, Yellow };

// Groups of a junction's lights: 0 is the main street, 1 the one that takes turns with it. Where that one joins from a side,
// the cars from which it lies to the right are Late: first those that come towards them turn left.
inline constexpr int Late = 2;
inline int OthersThan(int group) { return group == 1 ? 0 : 1; }
inline bool AreGreenTogether(int one, int other) { return (one == 1) == (other == 1); }

struct Lane
{
    Curve line; // its middle, in the direction of driving
    float width = 4;
    float speedLimit = 50;         // km/h
    int street = None;             // in RoadGraph::streets
    int left = None, right = None; // lanes beside it that lead the same way, where cars may change
    std::vector<int> next, before; // lanes that go on from its end, and that lead to its beginning
    bool isTram = false;           // rails, no cars

    // Where it ends at a junction:
    Rule rule = Rule::Free;
    float stopLine = 0; // distance along the lane; its length where no line is

    // A way through a junction:
    int junction = None; // None: a lane of a street
    Turn turn = Turn::Straight;
    int signal = None;          // the group of the junction's lights that lets it go
    std::vector<int> yieldsTo;  // ways through the same junction whose cars go first
    std::vector<int> conflicts; // all ways on which a car would be in its way, these included

    float Seconds() const { return line.Length() / (speedLimit / 3.6f); } // at the speed limit
};

struct LanePlace
{
    int lane = None;
    float distance = 0; // along the lane
    float apart = 0;    // metres from its middle

    explicit operator bool() const { return lane != None; }
};

struct Route
{
    std::vector<int> lanes; // from the first to the last; one that lies beside the one before it means a change of lane
    float length = 0;       // metres, from place to place
    float cost = 0;
};

struct Junction
{
    std::string name; // may be empty
    Vector3 position;
    float radius = 0;
    int signals = 0;         // groups of lights
    double lightsAhead = 0;  // seconds by which they are ahead of their usual times
    bool isDirected = false; // the lights are out, and a policeman in the middle shows what they would
    std::vector<int> ways;
};

// Where people cross a street.
struct Crossing
{
    Curve line;                         // from pavement to pavement
    std::vector<LanePlace> stops;       // where cars wait for them
    bool hasStripes = true;             // without them, only cars that turn have to wait
    int junction = None, signal = None; // people may go while this group of lights is green; None: whenever they come
};

// A place to park beside a street. A parked car stands in its middle and looks along `way`.
struct Bay
{
    static constexpr float Length = 6, Width = 2.4f;
    Vector3 position, way;
    int lane = None;         // from which one gets in
    bool isKeptFree = false; // for buses that halt there, or in a bend, where a parked car would reach into the lane
};

// A piece of pavement, or the way over a crossing. People walk it in both directions.
struct Footway
{
    Curve line;
    std::vector<int> atStart, atEnd; // those that go on there
    int crossing = None;
};

class RoadGraph
{
public:
    std::vector<std::string> streets; // their names
    std::vector<Lane> lanes;
    std::vector<Junction> junctions;
    std::vector<Crossing> crossings;
    std::vector<Bay> bays;
    std::vector<Footway> footways;

    // That of the loaded city; none where no city is.
    static const RoadGraph* Current();
    // Told as a city begins to arrive, whose other parts take a while.
    static engine::Event<const RoadGraph&>& Arrives();

    // Of lanes for cars. With a direction, those that lead the other way count only where no other is.
    LanePlace NearestLane(Vector3 position, Vector3 way = Vector3(0), float reach = 60) const;
    // So many metres along the road, straight on over junctions; below 0 it is behind.
    LanePlace Ahead(LanePlace from, float metres) const;
    Vector3 PositionOf(const LanePlace& place) const { return lanes[place.lane].line.At(place.distance); }
    Vector3 WayOf(const LanePlace& place) const { return lanes[place.lane].line.WayAt(place.distance); }
    std::vector<int> LanesBeside(int lane) const; // it too, from left to right

    // The cheapest way to drive; none where no lane leads there. A lane's cost counts for its whole length; those below 0
    // are closed. Without a function, it is the seconds that the lane takes at its speed limit.
    using Cost = std::function<float(const Lane&)>;
    std::optional<Route> FindRoute(const LanePlace& from, const LanePlace& to, const Cost& cost = {}) const;

    // What a group of a junction's lights shows, at a time in seconds.
    Signal SignalAt(int junction, int group, double time) const;
    bool MaySetOffOnFoot(int junction, int group, double time) const; // what their own lights show
    // Lets it begin to show that at this time. The other groups go along.
    void ChangeLights(int junction, int group, Signal to, double time);

    // Once all lanes are there; the searches need it.
    void Finish();

private:
    friend class City;
    static inline const RoadGraph* current = nullptr;

    double SinceTurn(int junction, int group, double time) const;
    double GreenFor(int junction, int group) const;

    struct Piece // of a lane, in a cell of the grid
    {
        int lane, segment;
    };
    const std::vector<Piece>* CellAt(int x, int z) const;

    std::vector<std::vector<Piece>> cells;
    int firstX = 0, firstZ = 0, columns = 0, rows = 0;
};

// The lanes that a car drives along, from the one that it is on, as far as it has chosen them.
//
//     for (const auto [lane, before, start] : LanesAhead(roads, place, past, next, 60))
class LanesAhead
{
public:
    struct Part
    {
        int lane, before;
        float start; // metres from the car to its beginning; below 0 for the lane that it is on
    };

    // `next`: the lanes after that of its place; it may end with None. `reach`: metres.
    LanesAhead(const RoadGraph& roads, const LanePlace& from, int before, std::span<const int> next, float reach)
        : roads(roads), next(next), reach(reach), part{from.lane, before, -from.distance}
    {
    }

    LanesAhead& begin() { return *this; }
    std::default_sentinel_t end() const { return {}; }
    const Part& operator*() const { return part; }
    bool operator==(std::default_sentinel_t) const { return part.lane == None || part.start >= reach; }
    void operator++()
    {
        part = {next.empty() ? None : next[0], part.lane, part.start + roads.lanes[part.lane].line.Length()};
        if (!next.empty()) next = next.subspan(1);
    }

private:
    const RoadGraph& roads;
    std::span<const int> next;
    float reach;
    Part part;
};

}
