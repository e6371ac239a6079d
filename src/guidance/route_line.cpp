#include "guidance/route_line.h"

#include "city/terrain.h"
#include "guidance/way_in.h"

namespace
{

constexpr float Step = 2; // metres

// Lanes beside each other, of which a driver takes one after the other. Distances are those along the first one.
void AddLanes(std::vector<Vector3>& line, const city::RoadGraph& roads, std::span<const int> lanes, float from,
              float to)
{
    // Metres to stay in the lane first, where there is time for that, and metres that a change takes.
    constexpr float Before = 6, Shortest = 12, Longest = 36;
    const float whole = roads.lanes[lanes[0]].line.Length();
    const float changes = static_cast<float>(lanes.size() - 1);
    const float before = Clamp((to - from - Shortest * changes) / 2, 0.0f, Before);
    const float room = std::max(to - from - 2 * before, Step),
                change = std::min(Longest, room / std::max(changes, 1.0f));
    auto at = [&](float lane, float distance) {
        const city::Curve& curve = roads.lanes[lanes[static_cast<size_t>(lane)]].line;
        return curve.At(distance / whole * curve.Length());
    };
    for (float distance = from; distance < to; distance += Step)
    {
        const float changed = Clamp((distance - from - before) / change, 0.0f, changes), left = std::floor(changed);
        line.push_back(Lerp(at(left, distance), at(std::ceil(changed), distance), city::Smooth(changed - left)));
    }
    line.push_back(at(changes, to));
}

// The last metres, in a bow to a goal beside the road. Farther away, it would lead through gardens and houses.
void LeaveRoad(city::Curve& line, Vector3 goal)
{
    constexpr float Farthest = 12, Least = 0.5f; // metres
    const float end = line.Length();
    const float aside = line.Points().empty() ? 0 : glm::distance(line.At(end), goal);
    if (aside < Least || aside > Farthest) return;
    const float leaves = std::max(end - 4 - 2 * aside, 0.0f);
    std::vector<Vector3> points = line.Part(0, leaves).Points();
    const city::Curve bow = city::Bow(line.At(leaves), line.WayAt(leaves), goal, line.WayAt(end));
    points.insert(points.end(), bow.Points().begin(), bow.Points().end());
    line = city::Curve(std::move(points));
}

}

std::vector<Vector3> LineOf(const city::RoadGraph& roads, const city::Route& route, const city::LanePlace& from,
                            const city::LanePlace& to, Vector3 goal)
{
    std::vector<Vector3> line;
    for (size_t first = 0, end; first < route.lanes.size(); first = end)
    {
        auto isBeside = [&](size_t i) {
            const city::Lane& lane = roads.lanes[route.lanes[i - 1]];
            return lane.left == route.lanes[i] || lane.right == route.lanes[i];
        };
        for (end = first + 1; end < route.lanes.size() && isBeside(end);) ++end;
        const float length = roads.lanes[route.lanes[first]].line.Length();
        const float share = end < route.lanes.size() ? 1 : to.distance / roads.lanes[to.lane].line.Length();
        AddLanes(line, roads, std::span(route.lanes).subspan(first, end - first), first == 0 ? from.distance : 0,
                 share * length);
    }
    city::Curve curve(std::move(line));
    if (const WayIn* park = WayIn::To(goal))
        park->Lead(curve, goal);
    else
        LeaveRoad(curve, goal);
    // Evenly spread, also where lanes meet.
    const int steps = std::max(static_cast<int>(std::ceil(curve.Length() / Step)), 1);
    std::vector<Vector3> even;
    for (int i = 0; i <= steps; ++i)
        even.push_back(curve.At(curve.Length() * static_cast<float>(i) / static_cast<float>(steps)));
    return even;
}
