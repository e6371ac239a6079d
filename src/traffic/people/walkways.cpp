#include "traffic/people/walkways.h"

#include <algorithm>

namespace traffic
{

using city::None;

namespace
{
constexpr float Island = 150; // metres: so short a pavement is the middle of a roundabout, where people don't go
// The road that people cross where there are neither stripes nor lights.
constexpr float Widest = 10, Fastest = 30; // metres, km/h

// The pavements around each block of houses, without the ways over roads.
class Blocks
{
public:
    explicit Blocks(const std::vector<city::Footway>& footways) : blockOf(footways.size(), None)
    {
        for (int first = 0; first < std::ssize(footways); ++first)
            if (footways[first].crossing == None && blockOf[first] == None) GoRound(footways, first);
    }

    bool IsIsland(int footway) const { return blockOf[footway] == None || lengths[blockOf[footway]] < Island; }
    bool LeadsToIsland(const std::vector<int>& end) const
    {
        return std::ranges::all_of(end, [&](int next) { return IsIsland(next); });
    }

private:
    void GoRound(const std::vector<city::Footway>& footways, int first)
    {
        const int block = static_cast<int>(lengths.size());
        float length = 0;
        std::vector<int> open{first};
        blockOf[first] = block;
        while (!open.empty())
        {
            const city::Footway& footway = footways[open.back()];
            open.pop_back();
            length += footway.line.Length();
            for (const auto* ends : {&footway.atStart, &footway.atEnd})
                for (int next : *ends)
                    if (footways[next].crossing == None && std::exchange(blockOf[next], block) == None)
                        open.push_back(next);
        }
        lengths.push_back(length);
    }

    std::vector<int> blockOf; // each footway; None: it leads over a road
    std::vector<float> lengths;
};

void LeadOverRoad(Walkway& way, const city::RoadGraph& roads, int number)
{
    const city::Crossing& crossing = roads.crossings[number];
    way.crossing = number;
    way.hasStripes = crossing.hasStripes;
    way.signal = crossing.signal;
    way.junction = crossing.junction;
    way.kerb = way.line.Length();
    for (const city::LanePlace& stop : crossing.stops)
    {
        const float middle = way.line.NearestTo(roads.PositionOf(stop)).distance,
                    half = roads.lanes[stop.lane].width / 2;
        way.kerb = std::min(way.kerb, middle - half);
        way.farKerb = std::max(way.farKerb, middle + half);
    }
}

// Over a crossing of the city cars let them go first.
void JoinCrossing(Walkway& way)
{
    constexpr float Apart = 3; // metres
    const city::RoadGraph* roads = city::RoadGraph::Current();
    if (!roads) return;
    const Vector3 middle = way.line.At(way.line.Length() / 2);
    for (int i = 0; i < std::ssize(roads->crossings); ++i)
    {
        const city::Curve& line = roads->crossings[i].line;
        const auto place = line.NearestTo(middle);
        if (!roads->crossings[i].hasStripes || glm::distance(line.At(place.distance), middle) > Apart) continue;
        way.crossing = i;
        way.crossingBy = glm::dot(line.WayAt(place.distance), way.line.WayAt(0)) < 0 ? -1 : 1;
        way.crossingFrom = place.distance - way.crossingBy * way.line.Length() / 2;
    }
}
}

Walkways Walkways::Of(const city::RoadGraph& roads, bool overRoads)
{
    const std::vector<city::Footway>& footways = roads.footways;
    const Blocks blocks(footways);
    Walkways all;
    all.roads = &roads;
    std::vector<int> places(footways.size(), None); // of the footways, in `all`
    for (size_t i = 0; i < footways.size(); ++i)
    {
        const city::Footway& footway = footways[i];
        Walkway way{footway.line};
        if (footway.crossing == None)
        {
            if (blocks.IsIsland(static_cast<int>(i))) continue;
        }
        else
        {
            if (!overRoads || blocks.LeadsToIsland(footway.atStart) || blocks.LeadsToIsland(footway.atEnd)) continue;
            LeadOverRoad(way, roads, footway.crossing);
            const auto isFast = [&](const city::LanePlace& stop) {
                return roads.lanes[stop.lane].speedLimit > Fastest;
            };
            const bool isWide = way.farKerb - way.kerb > Widest;
            const std::vector<city::LanePlace>& stops = roads.crossings[footway.crossing].stops;
            if (!way.hasStripes && way.signal == None && (isWide || std::ranges::any_of(stops, isFast))) continue;
        }
        places[i] = static_cast<int>(all.ways.size());
        all.ways.push_back(std::move(way));
    }
    for (size_t i = 0; i < footways.size(); ++i)
    {
        if (places[i] == None) continue;
        const auto join = [&](const std::vector<int>& end, std::vector<int>& joined) {
            for (int next : end)
                if (places[next] != None) joined.push_back(places[next]);
        };
        join(footways[i].atStart, all.ways[places[i]].atStart);
        join(footways[i].atEnd, all.ways[places[i]].atEnd);
    }
    return all;
}

Walkways Walkways::Around(const std::vector<Vector3>& points, const std::vector<int>& overRoads)
{
    Walkways round;
    const int count = static_cast<int>(points.size());
    for (int i = 0; i < count; ++i)
    {
        Walkway& way = round.ways.emplace_back();
        way.line = city::Curve({points[i], points[(i + 1) % count]});
        way.atEnd = {(i + 1) % count};
        way.atStart = {(i + count - 1) % count};
        if (std::ranges::find(overRoads, i) == overRoads.end()) continue;
        way.kerb = Kerb;
        way.farKerb = way.line.Length() - Kerb;
        JoinCrossing(way);
    }
    return round;
}

}
