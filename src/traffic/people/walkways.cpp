#include "traffic/people/walkways.h"

#include <algorithm>

namespace traffic
{

using city::None;

namespace
{
// Metres.
constexpr float Island = 150; // nobody has anything to do on a pavement as short as that: the middle of a roundabout
constexpr float Widest = 10;  // road that people cross where there are neither stripes nor lights

void MeasureRoad(Walkway& way, const city::RoadGraph& roads, const city::Crossing& crossing)
{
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
    const int count = static_cast<int>(footways.size());
    // The pavements around each block, without the ways over roads.
    std::vector<int> blockOf(count, None);
    std::vector<float> blocks; // their lengths
    for (int first = 0; first < count; ++first)
    {
        if (footways[first].crossing != None || blockOf[first] != None) continue;
        const int block = static_cast<int>(blocks.size());
        blocks.push_back(0);
        std::vector<int> open{first};
        blockOf[first] = block;
        while (!open.empty())
        {
            const city::Footway& footway = footways[open.back()];
            open.pop_back();
            blocks[block] += footway.line.Length();
            for (const auto* ends : {&footway.atStart, &footway.atEnd})
                for (int next : *ends)
                    if (footways[next].crossing == None && std::exchange(blockOf[next], block) == None)
                        open.push_back(next);
        }
    }

    Walkways all;
    all.roads = &roads;
    std::vector<int> places(count, None); // of the footways, in `all`
    for (int i = 0; i < count; ++i)
    {
        const city::Footway& footway = footways[i];
        if (footway.crossing != None && !overRoads) continue;
        Walkway way{footway.line};
        if (footway.crossing == None)
        {
            if (blocks[blockOf[i]] < Island) continue;
        }
        else
        {
            const city::Crossing& crossing = roads.crossings[footway.crossing];
            way.crossing = footway.crossing;
            way.hasStripes = crossing.hasStripes;
            way.signal = crossing.signal;
            way.junction = crossing.junction;
            MeasureRoad(way, roads, crossing);
            const auto leadsToIsland = [&](const std::vector<int>& end) {
                return std::ranges::all_of(
                    end, [&](int next) { return blockOf[next] == None || blocks[blockOf[next]] < Island; });
            };
            if (leadsToIsland(footway.atStart) || leadsToIsland(footway.atEnd)) continue;
            if (!way.hasStripes && way.signal == None && way.farKerb - way.kerb > Widest) continue;
        }
        places[i] = static_cast<int>(all.ways.size());
        all.ways.push_back(std::move(way));
    }
    for (int i = 0; i < count; ++i)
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
