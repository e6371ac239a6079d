// The form of junctions: how far they reach into their streets, who goes first there, and how high they lie.

#include "city/street_network.h"

#include <algorithm>

namespace city
{

namespace
{
constexpr float LevelOut = 30;  // metres on which a street gets from its slope to the level of a junction
constexpr float Straight = 165; // degrees between arms with no corner between them

// Which way has priority where nothing else is said.
int RankOf(const Street& street, const Node& node)
{
    if (node.isRoundabout && street.IsClosed()) return 9;
    constexpr int Ranks[] = {1, 3, 1, 4, 0, 5}; // as StreetKind
    return Ranks[static_cast<int>(street.kind)];
}
}

void StreetNetwork::SortArms(Node& node)
{
    for (Arm& arm : node.arms)
    {
        constexpr float Look = 20; // metres, so that a slip road lies beside its motorway
        const Curve& line = pieces[arm.piece].line;
        const float out = std::min(Look, line.Length() / 2);
        arm.out = line.At(arm.atStart ? out : line.Length() - out) - line.At(arm.atStart ? 0 : line.Length());
    }
    std::ranges::sort(node.arms, {}, [](const Arm& arm) { return engine::Repeat(HeadingOf(arm.out), 360); });
}

// How far along each arm the junction reaches: until there is room for a rounded corner beside the next street.
void StreetNetwork::SetBack(Node& node)
{
    const size_t count = node.arms.size();
    std::vector<float>& reach = setbacks[&node - nodes.data()];
    reach.assign(count, 1);
    if (count == 1) reach[0] = 12; // a place to turn
    auto widen = [&](size_t i, size_t other, float side) {
        const Arm &arm = node.arms[i], &next = node.arms[other];
        const float between = engine::Repeat((HeadingOf(next.out) - HeadingOf(arm.out)) * side, 360);
        if (between > Straight) return;
        const Street &street = StreetOf(arm), &across = StreetOf(next);
        const bool hasKerbs = street.HasKerbs() && across.HasKerbs();
        const float room =
            hasKerbs ? engine::Clamp(1.5f * std::max(street.pavement + street.verge, across.pavement + across.verge),
                                     5.0f, 8.0f)
                     : 3;
        const float apart = across.Half() + room * std::max(std::sin(glm::radians(std::min(between, 90.0f))), 0.15f);
        const Curve line = arm.atStart ? pieces[arm.piece].line : pieces[arm.piece].line.Reversed();
        float& at = reach[i];
        const float most = std::min(line.Length(), 90.0f);
        while (at < most)
        {
            const Vector3 edge = line.At(at) + RightOf(line.WayAt(at)) * (side * street.Half());
            if (pieces[next.piece].line.NearestTo(edge).apart >= apart) break;
            at += 0.5f;
        }
    };
    for (size_t i = 0; count > 1 && i < count; ++i)
    {
        widen(i, (i + 1) % count, 1);
        widen(i, (i + count - 1) % count, -1);
    }
}

void StreetNetwork::Decide(Node& node, const PlanJunction* plan)
{
    const size_t count = node.arms.size();
    if (count < 3) return;
    auto rank = [&](const Arm& arm) { return RankOf(StreetOf(arm), node); };
    const int highest = rank(*std::ranges::max_element(node.arms, {}, rank));
    const auto first = std::ranges::count(node.arms, highest, rank);

    // The two that go on most nearly into each other.
    size_t axis[2] = {0, 1};
    float best = 0;
    for (size_t a = 0; a < count; ++a)
        for (size_t b = a + 1; b < count; ++b)
            if (const float angle = engine::Angle(node.arms[a].out, node.arms[b].out); angle > best)
                best = angle, axis[0] = a, axis[1] = b;

    JunctionRule rule = plan ? plan->rule : JunctionRule::Usual;
    if (rule == JunctionRule::Usual)
    {
        const bool areAlike = first == static_cast<ptrdiff_t>(count);
        rule = !areAlike ? JunctionRule::Priority : highest >= 3 ? JunctionRule::Lights : JunctionRule::RightFirst;
    }
    node.signals = rule == JunctionRule::Lights ? 2 : 0;
    for (size_t i = 0; i < count; ++i)
    {
        Arm& arm = node.arms[i];
        const bool onAxis = i == axis[0] || i == axis[1];
        const bool goesFirst = first >= 2 && first < static_cast<ptrdiff_t>(count) ? rank(arm) == highest : onAxis;
        switch (rule)
        {
        case JunctionRule::Lights:
            arm.rule = Rule::Lights;
            arm.signal = onAxis ? 0 : 1;
            break;
        case JunctionRule::RightFirst: arm.rule = Rule::RightFirst; break;
        default:
            arm.isPriority = goesFirst;
            arm.rule = goesFirst ? Rule::Free : rule == JunctionRule::Stop ? Rule::Stop : Rule::Yield;
        }
        if (rule == JunctionRule::Lights && onAxis && count == 3)
        {
            const Arm& side = node.arms[3 - axis[0] - axis[1]];
            if (engine::DeltaAngle(HeadingOf(-arm.out), HeadingOf(side.out)) > 0) arm.signal = Late, node.signals = 3;
        }
        const bool isRing = node.isRoundabout && StreetOf(arm).IsClosed();
        arm.hasCrossing = StreetOf(arm).HasKerbs() && !isRing && (rule == JunctionRule::Lights || node.isRoundabout);
    }
}

void StreetNetwork::LevelJunctions()
{
    std::vector<std::pair<float, float>> trims(pieces.size());
    for (size_t n = 0; n < nodes.size(); ++n)
        for (size_t i = 0; i < nodes[n].arms.size(); ++i)
        {
            const Arm& arm = nodes[n].arms[i];
            (arm.atStart ? trims[arm.piece].first : trims[arm.piece].second) = setbacks[n][i];
        }
    for (size_t i = 0; i < pieces.size(); ++i)
    {
        StreetPiece& piece = pieces[i];
        auto [before, behind] = trims[i];
        const float length = piece.line.Length(), rest = length - before - behind;
        constexpr float Shortest = 2;
        if (rest < Shortest)
        {
            const Vector3 middle = piece.line.At(length / 2);
            streets[piece.street].Problem(
                fmt::format("it is too short between its junctions near {:.0f},{:.0f}", middle.x, middle.z));
            const float scale = std::max(length - Shortest, 0.1f) / (before + behind);
            before *= scale, behind *= scale;
        }
        const Curve trimmed = piece.line.Part(before, length - behind);
        const float slope = std::clamp(rest, Shortest, LevelOut);
        std::vector<Vector3> points = trimmed.Points();
        for (size_t k = 0; k < points.size(); ++k)
        {
            float& height = points[k].y;
            const float fromStart = trimmed.DistanceOf(k), fromEnd = trimmed.Length() - fromStart;
            height = engine::Lerp(nodes[piece.from].position.y, height, Smooth(fromStart / slope));
            height = engine::Lerp(nodes[piece.to].position.y, height, Smooth(fromEnd / slope));
        }
        piece.line = Curve(std::move(points));
    }
}

void StreetNetwork::PlaceArms()
{
    for (Node& node : nodes)
        for (Arm& arm : node.arms)
        {
            const Curve& line = pieces[arm.piece].line;
            const auto& p = line.Points();
            arm.end = arm.atStart ? p.front() : p.back();
            const Vector3 out = arm.atStart ? p[1] - p[0] : p[p.size() - 2] - p.back();
            arm.out = engine::Normalized({out.x, 0, out.z});
            node.reach = std::max(node.reach, glm::distance(node.position, arm.end));
        }
}

Curve StreetNetwork::CornerOf(const Node& node, size_t i) const
{
    const Arm &arm = node.arms[i], &next = node.arms[(i + 1) % node.arms.size()];
    const Vector3 from = arm.end + RightOf(arm.out) * StreetOf(arm).Half(),
                  to = next.end - RightOf(next.out) * StreetOf(next).Half();
    if (node.arms.size() > 1) return Bow(from, -arm.out, to, next.out);
    std::vector<Vector3> points{from};        // around a place to turn
    constexpr float Radius = 8.5f, Open = 40; // degrees
    for (float angle = Open; angle <= 360 - Open; angle += 10)
        points.push_back(node.position + engine::AngleAxis(angle, engine::Up) * arm.out * Radius);
    points.push_back(to);
    return Curve(std::move(points));
}

}
