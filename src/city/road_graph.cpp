#include "city/road_graph.h"

#include <algorithm>
#include <queue>

namespace city
{

namespace
{
constexpr float CellSize = 20;      // metres
constexpr float LaneChange = 3;     // seconds that one costs, in a search
constexpr float AgainstTheWay = 15; // metres by which a lane that leads the other way seems farther

// Seconds, in each round of a junction's lights.
constexpr double RedYellow = 1, Green = 14, Yellow = 3, Clear = 1;
constexpr double Share = RedYellow + Green + Yellow + Clear;
constexpr double Lead = 5; // of those that turn left, where others are Late
constexpr double Walk = 5; // of its green, in which people set off: then cars that turn get round, too

// Seconds after the beginning of its turn, in which a group of lights begins to show that.
double Begins(Signal signal, double green)
{
    switch (signal)
    {
    case Signal::RedYellow: return 0;
    case Signal::Green: return RedYellow;
    case Signal::Yellow: return RedYellow + green;
    default: return RedYellow + green + Yellow;
    }
}

int CellOf(float coordinate) { return static_cast<int>(std::floor(coordinate / CellSize)); }

// From lane to lane, the cheapest first. What a lane costs is paid when one leaves it.
class RouteSearch
{
public:
    RouteSearch(const std::vector<Lane>& lanes, const RoadGraph::Cost& cost)
        : lanes(lanes), cost(cost), known(lanes.size())
    {
    }

    float CostOf(int lane) const { return cost ? cost(lanes[lane]) : lanes[lane].Seconds(); }
    void Leave(int lane, float total, bool isFirst)
    {
        for (int next : lanes[lane].next)
            if (CostOf(next) >= 0) Reach(next, total, lane, isFirst);
    }
    bool Finds(int goal)
    {
        while (!open.empty())
        {
            const auto [total, lane] = open.top();
            open.pop();
            if (total > known[lane].cost) continue;
            if (lane == goal) break;
            Leave(lane, total + CostOf(lane), false);
            for (int other : {lanes[lane].left, lanes[lane].right})
                if (other != None) Reach(other, total + LaneChange, lane, false);
        }
        return known[goal].before != None;
    }

    struct Known
    {
        float cost = std::numeric_limits<float>::infinity();
        int before = None;
        bool isFirst = false; // `before` is a lane that the route begins in
    };
    const Known& operator[](int lane) const { return known[lane]; }

private:
    struct Open
    {
        float cost;
        int lane;
        bool operator<(const Open& other) const { return cost > other.cost; }
    };

    void Reach(int lane, float total, int before, bool isFirst)
    {
        if (lanes[lane].isTram || total >= known[lane].cost) return;
        known[lane] = {total, before, isFirst};
        open.push({total, lane});
    }

    const std::vector<Lane>& lanes;
    const RoadGraph::Cost& cost;
    std::vector<Known> known;
    std::priority_queue<Open> open;
};
}

const RoadGraph* RoadGraph::Current() { return current; }

engine::Event<const RoadGraph&>& RoadGraph::Arrives()
{
    static engine::Event<const RoadGraph&> arrives;
    return arrives;
}

void RoadGraph::Finish()
{
    int lastX = firstX = 0, lastZ = firstZ = 0;
    auto forEachPiece = [&](auto&& f) {
        for (int lane = 0; lane < std::ssize(lanes); ++lane)
            for (int i = 0; i + 1 < std::ssize(lanes[lane].line.Points()); ++i)
            {
                const Vector3 a = lanes[lane].line.Points()[i], b = lanes[lane].line.Points()[i + 1];
                f(Piece{lane, i}, CellOf(std::min(a.x, b.x)), CellOf(std::min(a.z, b.z)), CellOf(std::max(a.x, b.x)),
                  CellOf(std::max(a.z, b.z)));
            }
    };
    forEachPiece([&](Piece, int x0, int z0, int x1, int z1) {
        firstX = std::min(firstX, x0), firstZ = std::min(firstZ, z0);
        lastX = std::max(lastX, x1), lastZ = std::max(lastZ, z1);
    });
    columns = lastX - firstX + 1;
    rows = lastZ - firstZ + 1;
    cells.assign(static_cast<size_t>(columns) * rows, {});
    forEachPiece([&](Piece piece, int x0, int z0, int x1, int z1) {
        for (int z = z0; z <= z1; ++z)
            for (int x = x0; x <= x1; ++x) cells[(z - firstZ) * columns + x - firstX].push_back(piece);
    });
    for (int lane = 0; lane < std::ssize(lanes); ++lane)
        for (int next : lanes[lane].next) lanes[next].before.push_back(lane);
}

const std::vector<RoadGraph::Piece>* RoadGraph::CellAt(int x, int z) const
{
    x -= firstX, z -= firstZ;
    return x < 0 || z < 0 || x >= columns || z >= rows ? nullptr : &cells[z * columns + x];
}

LanePlace RoadGraph::NearestLane(Vector3 position, Vector3 way, float reach) const
{
    LanePlace best;
    float least = reach;
    const int x = CellOf(position.x), z = CellOf(position.z);
    // Rings of cells around the position, until nothing nearer can come.
    for (int ring = 0; static_cast<float>(ring - 1) * CellSize < least; ++ring)
        for (int dz = -ring; dz <= ring; ++dz)
            for (int dx = -ring; dx <= ring; dx += std::abs(dz) == ring || ring == 0 ? 1 : 2 * ring)
            {
                const auto* cell = CellAt(x + dx, z + dz);
                if (!cell) continue;
                for (const auto [lane, segment] : *cell)
                {
                    const Curve& line = lanes[lane].line;
                    const Vector3 from = line.Points()[segment], along = line.Points()[segment + 1] - from;
                    const float share = engine::Clamp01(glm::dot(position - from, along) / glm::dot(along, along));
                    const float apart = glm::distance(position, from + along * share);
                    const bool isAgainst = glm::dot(way, along) < 0;
                    const float seems = apart + (isAgainst ? AgainstTheWay : 0);
                    if (seems >= least || lanes[lane].isTram) continue;
                    least = seems;
                    best = {lane, line.DistanceOf(segment) + glm::length(along) * share, apart};
                }
            }
    return best;
}

LanePlace RoadGraph::Ahead(LanePlace from, float metres) const
{
    const auto straight = [&](const std::vector<int>& ways) {
        const auto way = std::ranges::find(ways, Turn::Straight, [&](int i) { return lanes[i].turn; });
        return way == ways.end() ? ways.front() : *way;
    };
    from.distance += metres;
    while (from.distance < 0 && !lanes[from.lane].before.empty())
    {
        from.lane = straight(lanes[from.lane].before);
        from.distance += lanes[from.lane].line.Length();
    }
    while (from.distance > lanes[from.lane].line.Length() && !lanes[from.lane].next.empty())
    {
        from.distance -= lanes[from.lane].line.Length();
        from.lane = straight(lanes[from.lane].next);
    }
    return from;
}

std::vector<int> RoadGraph::LanesBeside(int lane) const
{
    while (lanes[lane].left != None) lane = lanes[lane].left;
    std::vector<int> all;
    for (; lane != None; lane = lanes[lane].right) all.push_back(lane);
    return all;
}

std::optional<Route> RoadGraph::FindRoute(const LanePlace& from, const LanePlace& to, const Cost& cost) const
{
    if (!from || !to) return {};
    const std::vector<int> beside = LanesBeside(from.lane);
    const auto start = std::ranges::find(beside, from.lane), goal = std::ranges::find(beside, to.lane);
    // From the one that the driver is in to another one, both included.
    auto changesTo = [&](std::vector<int>::const_iterator lane) {
        return lane < start ? std::vector<int>(std::reverse_iterator(start + 1), std::reverse_iterator(lane))
                            : std::vector<int>(start, lane + 1);
    };
    const float here = from.distance / lanes[from.lane].line.Length();
    if (goal != beside.end() && here <= to.distance / lanes[to.lane].line.Length())
        return Route{changesTo(goal), to.distance - from.distance,
                     LaneChange * static_cast<float>(std::abs(goal - start))};

    RouteSearch search(lanes, cost);
    for (auto lane = beside.begin(); lane != beside.end(); ++lane)
        search.Leave(*lane, LaneChange * static_cast<float>(std::abs(lane - start)) + search.CostOf(*lane) * (1 - here),
                     true);
    if (!search.Finds(to.lane)) return {};

    Route route;
    int lane = to.lane;
    for (; !search[lane].isFirst; lane = search[lane].before) route.lanes.push_back(lane);
    route.lanes.push_back(lane);
    std::ranges::reverse(route.lanes);
    const std::vector<int> first = changesTo(std::ranges::find(beside, search[lane].before));
    route.lanes.insert(route.lanes.begin(), first.begin(), first.end());
    for (size_t i = 0; i + 1 < route.lanes.size(); ++i)
    {
        const Lane& each = lanes[route.lanes[i]];
        const bool changes = each.left == route.lanes[i + 1] || each.right == route.lanes[i + 1];
        if (!changes) route.length += each.line.Length();
    }
    route.length += to.distance - from.distance;
    route.cost = search[to.lane].cost;
    return route;
}

Signal RoadGraph::SignalAt(int junction, int group, double time) const
{
    const double since = SinceTurn(junction, group, time), green = GreenFor(junction, group);
    if (since < Begins(Signal::Green, green)) return Signal::RedYellow;
    if (since < Begins(Signal::Yellow, green)) return Signal::Green;
    return since < Begins(Signal::Red, green) ? Signal::Yellow : Signal::Red;
}

bool RoadGraph::MaySetOffOnFoot(int junction, int group, double time) const
{
    const double since = SinceTurn(junction, group, time) - RedYellow;
    return since >= 0 && since < Walk;
}

void RoadGraph::ChangeLights(int junction, int group, Signal to, double time)
{
    const double green = GreenFor(junction, group);
    const double later = to == Signal::Green ? green - Green : 0; // so that those that are Late stay green, too
    junctions[junction].lightsAhead += Begins(to, green) + later - SinceTurn(junction, group, time);
}

double RoadGraph::GreenFor(int junction, int group) const
{
    return group == 0 && junctions[junction].signals > Late ? Lead + Green : Green;
}

// Seconds since the group's turn has begun.
double RoadGraph::SinceTurn(int junction, int group, double time) const
{
    const double lead = junctions[junction].signals > Late ? Lead : 0, round = lead + 2 * Share;
    const double begins = group == 0 ? 0 : group == Late ? lead : lead + Share;
    // Neighbouring junctions don't switch as one.
    const double now = time + junction * 7.0 + junctions[junction].lightsAhead - begins;
    return now - std::floor(now / round) * round;
}

}
