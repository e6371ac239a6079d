#include "city/lanes.h"

#include <algorithm>
#include <map>

namespace city
{

namespace
{
constexpr float Pavement = 0.15f;    // above the street
constexpr float AlmostStraight = 35; // degrees
constexpr float Hairpin = 150;       // sharper turns are not driven
constexpr float InTheWay = 2.3f;     // metres between the middles of two ways on which cars meet

float TurnFrom(const Arm& from, Vector3 to) { return engine::DeltaAngle(HeadingOf(-from.out), HeadingOf(to)); }

class GraphMaker
{
public:
    explicit GraphMaker(const StreetNetwork& network) : network(network)
    {
        for (const Street& street : network.streets) graph.streets.push_back(street.name);
        for (const StreetPiece& piece : network.pieces) AddLanes(piece);
        for (const Node& node : network.nodes) AddJunction(node);
        for (const StreetPiece& piece : network.pieces) AddPavements(piece);
        JoinFootways();
        graph.Finish();
    }

    RoadGraph graph;

private:
    struct PieceLanes
    {
        std::vector<int> forward, back; // the innermost first
        const std::vector<int>& Into(bool atStart) const
        {
            return atStart ? back : forward;
        } // the junction at that end
        const std::vector<int>& OutOf(bool atStart) const { return atStart ? forward : back; }
    };

    void AddLanes(const StreetPiece& piece);
    void AddBays(const StreetPiece& piece);
    void AddJunction(const Node& node);
    void AddWays(const Node& node, const Arm& from, const Arm& to);
    int AddWay(const Node& node, const Arm& arm, int from, int to, Turn turn);
    void FindConflicts(const Junction& junction);
    bool Yields(int way, int other) const;
    void AddCrossing(const Node& node, const Arm& arm);
    void AddPavements(const StreetPiece& piece);
    void AddCorner(const Node& node, size_t arm);
    void JoinFootways();
    Vector3 PavementAt(const StreetPiece& piece, float distance, float side) const;

    const StreetNetwork& network;
    std::vector<PieceLanes> lanesOf;
    std::map<int, const Arm*> armOf; // of the ways: where they come from
};

void GraphMaker::AddLanes(const StreetPiece& piece)
{
    const Street& street = network.streets[piece.street];
    PieceLanes& own = lanesOf.emplace_back();
    for (const bool back : {false, true})
    {
        if (back && street.IsOneWay()) continue;
        std::vector<int>& list = back ? own.back : own.forward;
        const Arm& arm = network.EndOf(piece, back);
        for (int i = 0; i < street.lanes; ++i)
        {
            const Curve line = piece.line.Beside(LaneOffset(street, i, back));
            list.push_back(static_cast<int>(graph.lanes.size()));
            Lane& lane = graph.lanes.emplace_back();
            lane.line = back ? line.Reversed() : line;
            lane.width = street.LaneWidth();
            lane.speedLimit = street.speed;
            lane.street = piece.street;
            lane.isTram = street.kind == StreetKind::Tram;
            lane.rule = arm.rule;
            lane.stopLine = lane.line.Length();
            if (lane.rule != Rule::Free && lane.rule != Rule::RightFirst)
                lane.stopLine -= StreetNetwork::StopLineOf(arm) + 0.5f;
        }
        for (int i = 0; i + 1 < street.lanes; ++i)
        {
            graph.lanes[list[i]].right = list[i + 1];
            graph.lanes[list[i + 1]].left = list[i];
        }
    }
    AddBays(piece);
}

void GraphMaker::AddBays(const StreetPiece& piece)
{
    const Street& street = network.streets[piece.street];
    for (const BayRow& row : piece.bays)
        for (float at = row.from + Bay::Length / 2; at < row.to; at += Bay::Length)
        {
            const bool isBack = row.side < 0 && !street.IsOneWay();
            const auto& lanes = isBack ? lanesOf.back().back : lanesOf.back().forward;
            const Vector3 way = piece.line.WayAt(at);
            constexpr float Straight = 0.985f; // the cosine of 10 degrees
            const bool isBent =
                glm::dot(piece.line.WayAt(at - Bay::Length / 2), piece.line.WayAt(at + Bay::Length / 2)) < Straight;
            graph.bays.push_back({piece.line.At(at) + RightOf(way) * (row.side * (street.Half() + Bay::Width / 2)),
                                  isBack ? -way : way, row.side < 0 && !isBack ? lanes.front() : lanes.back(),
                                  isBent || row.isBusStop});
        }
}

void GraphMaker::AddJunction(const Node& node)
{
    const int number = static_cast<int>(graph.junctions.size());
    graph.junctions.push_back({node.name, node.position, node.reach, node.signals, {}});
    for (const Arm& from : node.arms)
        for (const Arm& to : node.arms)
            if (&from != &to || node.arms.size() == 1) AddWays(node, from, to);
    for (int way : graph.junctions[number].ways) graph.lanes[way].junction = number;
    FindConflicts(graph.junctions[number]);
    for (size_t i = 0; i < node.arms.size(); ++i)
    {
        AddCorner(node, i);
        if (network.StreetOf(node.arms[i]).pavement > 0 && node.arms.size() > 2) AddCrossing(node, node.arms[i]);
    }
}

void GraphMaker::AddWays(const Node& node, const Arm& from, const Arm& to)
{
    const std::vector<int>&in = lanesOf[from.piece].Into(from.atStart), &out = lanesOf[to.piece].OutOf(to.atStart);
    if (in.empty() || out.empty() || graph.lanes[in[0]].isTram != graph.lanes[out[0]].isTram) return;
    const int last = static_cast<int>(in.size()) - 1, outermost = static_cast<int>(out.size()) - 1;
    if (&from == &to)
    {
        AddWay(node, from, in[0], out[0], Turn::Around);
        return;
    }
    const float turn = TurnFrom(from, to.out);
    if (std::abs(turn) > Hairpin) return;

    // Of several streets ahead the straightest one goes on; the others leave it to a side. The same for those that come in.
    float leaves = std::abs(turn) > AlmostStraight ? turn : 0, joins = 0;
    for (const Arm& other : node.arms)
    {
        if (leaves == 0 && &other != &from && !lanesOf[other.piece].OutOf(other.atStart).empty())
            if (const float its = TurnFrom(from, other.out); std::abs(its) < std::abs(turn)) leaves = turn - its;
        if (&other != &to && !lanesOf[other.piece].Into(other.atStart).empty())
            if (const float its = TurnFrom(other, to.out); std::abs(its) < std::abs(turn)) joins = turn - its;
    }
    if (leaves > 0)
        AddWay(node, from, in[last], out[outermost], Turn::Right);
    else if (leaves < 0)
        AddWay(node, from, in[0], out[0], Turn::Left);
    else
        for (int i = 0; i <= last; ++i)
        {
            const int shift = joins > 0 ? outermost - last : 0; // from the right it joins the right lane
            AddWay(node, from, in[i], out[std::clamp(i + shift, 0, outermost)], Turn::Straight);
        }
}

int GraphMaker::AddWay(const Node& node, const Arm& arm, int from, int to, Turn turn)
{
    const int number = static_cast<int>(graph.lanes.size());
    Lane way;
    const Curve &in = graph.lanes[from].line, &out = graph.lanes[to].line;
    const Vector3 start = in.Points().back(), end = out.Points().front();
    if (turn == Turn::Around) // round the place to turn, against the clock
    {
        std::vector<Vector3> points{start};
        constexpr float Radius = 5.5f;
        for (float angle = 140; angle >= -140; angle -= 20)
            points.push_back(node.position + engine::AngleAxis(angle, engine::Up) * -arm.out * Radius);
        points.push_back(end);
        way.line = Curve(std::move(points));
    }
    else
        way.line = Bow(start, engine::Normalized(in.WayAt(in.Length())), end, engine::Normalized(out.WayAt(0)));
    way.width = std::min(graph.lanes[from].width, graph.lanes[to].width);
    way.speedLimit = std::min(graph.lanes[from].speedLimit, graph.lanes[to].speedLimit);
    way.street = graph.lanes[to].street;
    way.isTram = graph.lanes[from].isTram;
    way.stopLine = way.line.Length();
    way.turn = turn;
    way.signal = arm.signal;
    way.next = {to};
    graph.lanes.push_back(std::move(way));
    graph.lanes[from].next.push_back(number);
    graph.junctions.back().ways.push_back(number);
    armOf[number] = &arm;
    return number;
}

void GraphMaker::FindConflicts(const Junction& junction)
{
    auto meet = [&](const Lane& a, const Lane& b) {
        if (a.next == b.next) return true;
        for (Vector3 point : a.line.Points())
            if (b.line.NearestTo(point).apart < InTheWay) return true;
        return false;
    };
    for (size_t i = 0; i < junction.ways.size(); ++i)
        for (size_t k = i + 1; k < junction.ways.size(); ++k)
        {
            const int a = junction.ways[i], b = junction.ways[k];
            if (armOf[a] == armOf[b] || !meet(graph.lanes[a], graph.lanes[b])) continue;
            graph.lanes[a].conflicts.push_back(b);
            graph.lanes[b].conflicts.push_back(a);
            if (Yields(a, b)) graph.lanes[a].yieldsTo.push_back(b);
            if (Yields(b, a)) graph.lanes[b].yieldsTo.push_back(a);
        }
}

bool GraphMaker::Yields(int way, int other) const
{
    const Arm &from = *armOf.at(way), &its = *armOf.at(other);
    if (!AreGreenTogether(from.signal, its.signal)) return false; // never green together
    if (from.isPriority != its.isPriority) return its.isPriority;
    const float side = TurnFrom(from, its.out); // where the other one comes from
    const bool isOncoming = std::abs(side) < 45;
    const bool turnsLeft = graph.lanes[way].turn == Turn::Left, otherToo = graph.lanes[other].turn == Turn::Left;
    if (isOncoming) return turnsLeft && !otherToo;
    return side > 0;
}

void GraphMaker::AddCrossing(const Node& node, const Arm& arm)
{
    const StreetPiece& piece = network.pieces[arm.piece];
    constexpr float Middle = (StreetNetwork::StripesFrom + StreetNetwork::StripesTo) / 2;
    const float at = arm.atStart ? Middle : piece.line.Length() - Middle;
    const int number = static_cast<int>(graph.crossings.size());
    Crossing& crossing = graph.crossings.emplace_back();
    crossing.line = Curve({PavementAt(piece, at, -1), PavementAt(piece, at, 1)});
    crossing.hasStripes = arm.hasCrossing;
    crossing.junction = static_cast<int>(graph.junctions.size()) - 1;
    if (node.signals > 0) crossing.signal = node.WalkSignal(arm);
    for (int lane : lanesOf[arm.piece].Into(arm.atStart)) crossing.stops.push_back({lane, graph.lanes[lane].stopLine});
    for (int lane : lanesOf[arm.piece].OutOf(arm.atStart)) crossing.stops.push_back({lane, 0});
    graph.footways.push_back({crossing.line, {}, {}, number});
}

// The middle of the pavement.
Vector3 GraphMaker::PavementAt(const StreetPiece& piece, float distance, float side) const
{
    const Street& street = network.streets[piece.street];
    return piece.line.At(distance) + engine::Up * Pavement +
           RightOf(piece.line.WayAt(distance)) * (side * (street.Half() + street.verge + street.pavement / 2));
}

void GraphMaker::AddPavements(const StreetPiece& piece)
{
    const Street& street = network.streets[piece.street];
    if (street.pavement <= 0) return;
    constexpr float Middle = (StreetNetwork::StripesFrom + StreetNetwork::StripesTo) / 2;
    std::vector<float> ends{Middle};
    ends.insert(ends.end(), piece.crossings.begin(), piece.crossings.end());
    ends.push_back(std::max(piece.line.Length() - Middle, Middle + 0.1f));
    for (const float side : {-1.0f, 1.0f})
        for (size_t i = 0; i + 1 < ends.size(); ++i)
        {
            std::vector<Vector3> points;
            const int steps = std::max(1, static_cast<int>((ends[i + 1] - ends[i]) / 8));
            for (int k = 0; k <= steps; ++k)
                points.push_back(PavementAt(
                    piece, ends[i] + (ends[i + 1] - ends[i]) * static_cast<float>(k) / static_cast<float>(steps),
                    side));
            points.back() = PavementAt(piece, ends[i + 1], side); // to the last bit, as others reckon it
            graph.footways.push_back({Curve(std::move(points)), {}, {}, None});
        }
    const PieceLanes& lanes = lanesOf[&piece - network.pieces.data()];
    for (const float at : piece.crossings)
    {
        constexpr float Before = 2.6f; // metres from its middle to the bumper
        const int number = static_cast<int>(graph.crossings.size());
        Crossing& crossing = graph.crossings.emplace_back();
        crossing.line = Curve({PavementAt(piece, at, -1), PavementAt(piece, at, 1)});
        for (const auto* list : {&lanes.forward, &lanes.back})
            for (int lane : *list)
                crossing.stops.push_back({lane, graph.lanes[lane].line.NearestTo(piece.line.At(at)).distance - Before});
        graph.footways.push_back({crossing.line, {}, {}, number});
    }
}

void GraphMaker::AddCorner(const Node& node, size_t i)
{
    const Arm &arm = node.arms[i], &next = node.arms[(i + 1) % node.arms.size()];
    const Street &street = network.StreetOf(arm), &other = network.StreetOf(next);
    if (street.pavement <= 0 || other.pavement <= 0) return;
    constexpr float Middle = (StreetNetwork::StripesFrom + StreetNetwork::StripesTo) / 2;
    auto at = [&](const Arm& end, float distance, float side) {
        const StreetPiece& piece = network.pieces[end.piece];
        return PavementAt(piece, end.atStart ? distance : piece.line.Length() - distance, end.atStart ? side : -side);
    };
    std::vector<Vector3> points{at(arm, Middle, 1)};
    const Curve bow = node.arms.size() > 1 ? Bow(at(arm, 0, 1), -arm.out, at(next, 0, -1), next.out)
                                           : network.CornerOf(node, i).Beside(-street.pavement / 2);
    for (Vector3 point : bow.Points()) points.push_back({point.x, node.position.y + Pavement, point.z});
    points.push_back(at(next, Middle, -1));
    graph.footways.push_back({Curve(std::move(points)), {}, {}, None});
}

// Those whose ends lie at one place.
void GraphMaker::JoinFootways()
{
    constexpr float Grain = 0.5f;
    struct End
    {
        int footway;
        bool atStart;
    };
    std::map<std::pair<int, int>, std::vector<End>> places;
    auto keyOf = [](Vector3 point) {
        return std::pair<int, int>(std::lround(point.x / Grain), std::lround(point.z / Grain));
    };
    for (int i = 0; i < std::ssize(graph.footways); ++i)
    {
        const auto& points = graph.footways[i].line.Points();
        places[keyOf(points.front())].push_back({i, true});
        places[keyOf(points.back())].push_back({i, false});
    }
    for (const auto& [place, ends] : places)
        for (const End& end : ends)
            for (const End& other : ends)
                if (end.footway != other.footway)
                    (end.atStart ? graph.footways[end.footway].atStart : graph.footways[end.footway].atEnd)
                        .push_back(other.footway);
}
}

float LaneOffset(const Street& street, int lane, bool back)
{
    const float number = static_cast<float>(lane), count = static_cast<float>(street.lanes);
    if (street.IsOneWay()) return (number - (count - 1) / 2) * street.LaneWidth();
    return (number + 0.5f) * street.LaneWidth() * (back ? -1 : 1);
}

RoadGraph MakeRoadGraph(const StreetNetwork& network) { return std::move(GraphMaker(network).graph); }

}
