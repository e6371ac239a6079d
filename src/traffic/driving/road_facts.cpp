#include "traffic/driving/road_facts.h"

#include "engine/core/workers.h"

#include <algorithm>

using namespace city;

namespace traffic
{

namespace
{
constexpr float Step = 4;        // metres between two limits, or two places
constexpr float Sideways = 2.2f; // metres per second squared that are comfortable in a bend
constexpr float Slowing = 1.5f;  // the same, braking for it
constexpr float InTheWay = 2.5f; // metres between the middles of two ways on which cars meet
}

float SecondsFor(float distance, float speed, float push, float limit)
{
    if (distance <= 0) return 0;
    limit = std::max(limit, speed);
    const float untilLimit = (limit * limit - speed * speed) / (2 * push);
    if (distance <= untilLimit) return (std::sqrt(speed * speed + 2 * push * distance) - speed) / push;
    return (limit - speed) / push + (distance - untilLimit) / limit;
}

RoadFacts::RoadFacts(const RoadGraph& roads)
    : roads(roads),
      crossings(roads.lanes.size()),
      limits(roads.lanes.size()),
      neighbours(roads.lanes.size() * 2),
      places(roads.lanes.size()),
      waitingPoints(roads.lanes.size()),
      meetings(roads.junctions.size())
{
    for (const Lane& lane : roads.lanes) lengths.push_back(lane.line.Length());
    for (int lane = 0; lane < std::ssize(roads.lanes); ++lane)
        if (roads.lanes[lane].junction == None) FindLimits(lane), FindNeighbours(lane);
    for (int lane = 0; lane < std::ssize(roads.lanes); ++lane) // they end as the lanes after them begin
        if (roads.lanes[lane].junction != None) FindLimits(lane);
    engine::ShareAmongThreads(roads.junctions.size(), [this](size_t junction) { FindMeetings(junction); });
    for (int crossing = 0; crossing < std::ssize(roads.crossings); ++crossing) FindCrossings(crossing);
}

void RoadFacts::FindLimits(int number)
{
    const Lane& lane = roads.lanes[number];
    std::vector<float>& list = limits[number];
    const int steps = static_cast<int>(std::ceil(lengths[number] / Step));
    for (int i = 0; i <= steps; ++i)
    {
        constexpr float Around = 3; // metres over which the bend is measured
        const float at = std::min(static_cast<float>(i) * Step, lengths[number]);
        const float from = std::max(at - Around, 0.0f), to = std::min(at + Around, lengths[number]);
        const float turn = glm::radians(engine::Angle(lane.line.WayAt(from), lane.line.WayAt(to)));
        const float radius = (to - from) / std::max(turn, 0.001f);
        list.push_back(std::min(lane.speedLimit / 3.6f, std::sqrt(Sideways * radius)));
    }
    if (lane.junction != None && !lane.next.empty()) list.back() = std::min(list.back(), limits[lane.next[0]].front());
    for (int i = steps - 1; i >= 0; --i)
        list[i] = std::min(list[i], std::sqrt(list[i + 1] * list[i + 1] + 2 * Slowing * Step));
}

float RoadFacts::LimitAt(int lane, float distance) const
{
    const std::vector<float>& list = limits[lane];
    const float place = engine::Clamp(distance / Step, 0.0f, static_cast<float>(list.size() - 1));
    const size_t before = std::min(static_cast<size_t>(place), list.size() - 2);
    return list.size() < 2 ? list[0] : engine::Lerp(list[before], list[before + 1], place - static_cast<float>(before));
}

void RoadFacts::FindNeighbours(int number)
{
    constexpr float Apart = 1.5f; // metres: one behind a green strip is not beside it
    const Lane& lane = roads.lanes[number];
    if (lane.isTram) return;
    const Vector3 middle = lane.line.At(lengths[number] / 2), way = lane.line.WayAt(lengths[number] / 2);
    for (const bool isLeft : {true, false})
    {
        Neighbour& beside = neighbours[number * 2 + (isLeft ? 0 : 1)];
        beside.lane = isLeft ? lane.left : lane.right;
        if (beside.lane == None && isLeft)
            beside.lane = roads.NearestLane(middle - RightOf(way) * lane.width, -way, Apart).lane;
        if (beside.lane == None || roads.lanes[beside.lane].junction != None) beside.lane = None;
        if (beside.lane == None) continue;
        const Curve& line = roads.lanes[beside.lane].line;
        beside.right = lane.line.NearestTo(line.At(line.NearestTo(middle).distance)).right;
        for (float at = 0; at < lengths[number] + Step; at += Step)
            beside.places.push_back(line.NearestTo(lane.line.At(at)).distance);
    }
}

float RoadFacts::PlaceBeside(int lane, float distance, int other) const
{
    const Neighbour& beside = Beside(lane, Beside(lane, true).lane == other);
    const float place = engine::Clamp(distance / Step, 0.0f, static_cast<float>(beside.places.size() - 1));
    const size_t before = std::min(static_cast<size_t>(place), beside.places.size() - 2);
    return engine::Lerp(beside.places[before], beside.places[before + 1], place - static_cast<float>(before));
}

void RoadFacts::FindMeetings(int number)
{
    const Junction& junction = roads.junctions[number];
    const size_t count = junction.ways.size();
    meetings[number].resize(count * count);
    // Where streets join at a small angle, cars meet before the junction begins.
    constexpr float Before = 25;
    std::vector<Curve> lines;
    std::vector<float> begins;
    for (size_t i = 0; i < count; ++i)
    {
        places[junction.ways[i]] = static_cast<int>(i);
        const Lane& way = roads.lanes[junction.ways[i]];
        const Curve& from = roads.lanes[way.before[0]].line;
        std::vector<Vector3> points = from.Part(std::max(from.Length() - Before, 0.0f), from.Length()).Points();
        begins.push_back(Curve(points).Length());
        points.insert(points.end(), way.line.Points().begin(), way.line.Points().end());
        lines.emplace_back(std::move(points));
    }
    for (size_t i = 0; i < count; ++i)
        for (size_t k = 0; k < count; ++k)
        {
            const Lane &way = roads.lanes[junction.ways[i]], &other = roads.lanes[junction.ways[k]];
            if (i == k || way.isTram || other.isTram) continue;
            Meeting& meeting = meetings[number][i * count + k];
            meeting.isBranch = way.before == other.before;
            meeting.yields = std::ranges::count(way.yieldsTo, junction.ways[k]) > 0;
            const float length = way.line.Length();
            float& waiting = waitingPoints[junction.ways[i]];
            for (float at = meeting.isBranch ? 0 : -begins[i];; at = std::min(at + 0.5f, length))
            {
                const Curve& line = meeting.isBranch ? other.line : lines[k];
                if (line.NearestTo(lines[i].At(begins[i] + at)).apart < InTheWay)
                {
                    if (!meeting.stretch.IsThere()) meeting.stretch.from = at;
                    meeting.stretch.to = at + 0.01f;
                }
                if (at == length) break;
            }
            if (!meeting.isBranch && meeting.stretch.IsThere()) waiting = std::min(waiting, meeting.stretch.from - 1);
        }
}

void RoadFacts::FindCrossings(int number)
{
    const Crossing& crossing = roads.crossings[number];
    const Vector3 middle = crossing.line.At(crossing.line.Length() / 2);
    for (const LanePlace& place : crossing.stops)
    {
        constexpr float Half = 1.5f; // of the stripes' depth
        const Lane& lane = roads.lanes[place.lane];
        const float at = lane.line.NearestTo(middle).distance;
        const float across = crossing.line.NearestTo(lane.line.At(at)).distance, side = lane.width / 2 + 0.3f;
        crossings[place.lane].push_back({number,
                                         std::min(place.distance, at - Half - 0.8f),
                                         {at - Half, at + Half},
                                         {across - side, across + side}});
    }
}

}
