// Where a learner's car stands in everybody's way, all over the town.
#pragma once

#include "city/road_graph.h"
#include "city/terrain.h"
#include "engine/core/math.h"
#include "traffic/driving/drivers.h"

#include <vector>

namespace awkward
{

struct Spot
{
    engine::Vector3 position, way;
};
using Spots = std::vector<Spot>;

enum Kind {
    InLane,
    AgainstTraffic,
    Across,
    HalfOnKerb,
    OnStripes,
    OnRails,
    InJunction,
    AtRoundabout,
    InBusStop,
    BesideBusStop,
    BehindJunction,
    HalfInDrive,
    OffRoad,
    Kinds
};
inline constexpr const char* Names[] = {
    "InLane",       "AgainstTraffic", "Across",        "HalfOnKerb",     "OnStripes",   "OnRails", "InJunction",
    "AtRoundabout", "InBusStop",      "BesideBusStop", "BehindJunction", "HalfInDrive", "OffRoad"};

// All that there are of a kind. `busStops`: as the city's drivers know them.
inline Spots AllOf(Kind kind, const city::RoadGraph& roads, const std::vector<city::LanePlace>& busStops)
{
    using namespace engine;
    Spots all;
    const auto add = [&](const city::LanePlace& place, float right = 0, float turned = 0) {
        const Vector3 way = roads.WayOf(place);
        all.push_back({roads.PositionOf(place) + city::RightOf(way) * right, AngleAxis(turned, Up) * way});
    };
    const auto isStreet = [&](int lane) {
        return roads.lanes[lane].junction == city::None && !roads.lanes[lane].isTram;
    };
    const int count = static_cast<int>(roads.lanes.size());
    switch (kind)
    {
    case OnStripes:
        for (const city::Crossing& crossing : roads.crossings)
            if (crossing.hasStripes && !crossing.stops.empty() && !roads.lanes[crossing.stops[0].lane].isTram)
            {
                const int lane = crossing.stops[0].lane;
                const Vector3 middle = crossing.line.At(crossing.line.Length() / 2);
                add({lane, roads.lanes[lane].line.NearestTo(middle).distance});
            }
        break;
    case OnRails:
        for (int rails = 0, last = city::None; rails < count; ++rails)
            for (float at = 0; roads.lanes[rails].isTram && at < roads.lanes[rails].line.Length(); at += 2)
                if (const auto place = roads.NearestLane(roads.lanes[rails].line.At(at), {}, 0.7f);
                    place && place.lane != last)
                    add(place), last = place.lane;
        break;
    case InJunction:
        for (const city::Junction& junction : roads.junctions)
            if (junction.ways.size() > 2)
                if (const int way = junction.ways[all.size() % junction.ways.size()]; !roads.lanes[way].isTram)
                    add({way, roads.lanes[way].line.Length() / 2});
        break;
    case AtRoundabout: // in the ring, and where one drives into it
        for (int lane = 0; lane < count; ++lane)
            if (const city::Lane& one = roads.lanes[lane]; isStreet(lane))
            {
                const std::string& street = roads.streets[one.street];
                if (street.ends_with("Gate")) add({lane, one.line.Length() / 2});
                if (street.ends_with("Gate Road") && one.rule == city::Rule::Yield) add({lane, one.line.Length() - 3});
            }
        break;
    case InBusStop:
        for (const city::LanePlace& stop : busStops) add(stop, stop.apart);
        break;
    case BesideBusStop:
        for (const city::LanePlace& stop : busStops) add(stop);
        break;
    case BehindJunction: // in the only lane; or turned off it, with the tail still there; or parked with a wheel on it
    case HalfInDrive:
    case OffRoad:
        for (int lane = 0; lane < count; ++lane)
        {
            const city::Lane& one = roads.lanes[lane];
            const bool isOnly = one.left == city::None && one.right == city::None;
            if (!isStreet(lane) || !isOnly || one.speedLimit > 60 || one.line.Length() < 45 || one.before.empty())
                continue;
            const int junction = roads.lanes[one.before[0]].junction;
            if (junction == city::None || roads.junctions[junction].ways.size() < 4) continue;
            if (kind == BehindJunction) add({lane, 20});
            if (kind == HalfInDrive) add({lane, 16}, 2, 90);
            if (kind == OffRoad) add({lane, 8}, one.width / 2 + 0.6f);
        }
        break;
    default:
        for (int lane = 0; lane < count; ++lane)
            if (const city::Lane& one = roads.lanes[lane];
                isStreet(lane) && one.speedLimit <= 50 && one.line.Length() > 30)
                add({lane, one.line.Length() * 0.7f}, kind == HalfOnKerb ? one.width / 2 : 0,
                    kind == AgainstTraffic ? 180
                    : kind == Across       ? 90
                                           : 0);
    }
    return all;
}

// One of `each` that are spread over all of them.
template <class All>
const auto& Pick(const All& all, int which, int each)
{
    return all[static_cast<size_t>(which * 2 + 1) * all.size() / static_cast<size_t>(2 * each)];
}

// Seconds that somebody may stand. Where the player blocks the only lane, the others need a gap between those that come towards them.
inline float LongestWait(const traffic::Drivers& drivers)
{
    constexpr float Usually = 90, OnlyLane = 600;
    const traffic::Guest* player = drivers.Player();
    const int number =
        player ? drivers.facts.roads.NearestLane(player->position).lane : city::None; // whichever way it faces
    if (number == city::None) return Usually;
    const city::Lane& lane = drivers.facts.roads.lanes[number];
    if (lane.junction == city::None && (lane.left != city::None || lane.right != city::None)) return Usually;
    return drivers.facts.Beside(number, true).lane == city::None ? traffic::Never : OnlyLane;
}

}
