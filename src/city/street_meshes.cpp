#include "city/street_meshes.h"

#include "city/road_marks.h"

#include <algorithm>

namespace city
{

namespace
{
using Rim = MeshTiles::Rim;
// The road's second floor, metres down: strips that bend differently leave hair-thin gaps between them.
constexpr float Underneath = 0.1f;

class StreetBuilder
{
public:
    StreetBuilder(const StreetNetwork& network, const Terrain& terrain, MeshTiles& meshes)
        : network(network), terrain(terrain), meshes(meshes)
    {
        for (const StreetPiece& piece : network.pieces)
        {
            AddRoad(piece);
            for (const float side : {-1.0f, 1.0f}) AddSide(piece, side);
            for (const Span& span : piece.spans) span.isTunnel ? AddTunnel(piece, span) : AddBridge(piece, span);
        }
        for (const Node& node : network.nodes) BuildJunction(network, node, meshes);
    }

private:
    void AddRoad(const StreetPiece& piece);
    bool HasLine(const Arm& arm) const;
    float ReachOf(const Arm& arm) const;
    float AddEnd(const StreetPiece& piece, bool atStart);
    float BesideSlip(const StreetPiece& piece, bool atStart) const;
    void Lay(const StreetPiece& piece, float from, float to, const std::vector<Mark>& marks);
    void AddSide(const StreetPiece& piece, float side);
    void AddBays(const StreetPiece& piece, const BayRow& row);
    void AddGuardRail(const StreetPiece& piece);
    void AddBridge(const StreetPiece& piece, const Span& span);
    void AddRailing(const StreetPiece& piece, float from, float to, float side, float right);
    void AddTunnel(const StreetPiece& piece, const Span& span);
    // Along a piece of street, except where its bridge opens. In its tunnels it stays dry.
    void Sweep(const StreetPiece& piece, float from, float to, Rim a, Rim b, const Paint& paint)
    {
        const Paint dry{paint.stuff == Stuff::Asphalt  ? Stuff::DryAsphalt
                        : paint.stuff == Stuff::Paving ? Stuff::DryPaving
                                                       : paint.stuff,
                        paint.color};
        for (const Span& span : piece.spans)
        {
            if (!span.isTunnel || span.from > to || span.to < from) continue;
            SweepOpen(piece, from, span.from, a, b, paint);
            SweepOpen(piece, std::max(from, span.from), std::min(to, span.to), a, b, dry);
            from = std::max(from, span.to);
        }
        SweepOpen(piece, from, to, a, b, paint);
    }
    void SweepOpen(const StreetPiece& piece, float from, float to, Rim a, Rim b, const Paint& paint)
    {
        meshes.Sweep(piece.line, from, std::min(to, piece.opening.from), a, b, paint);
        meshes.Sweep(piece.line, std::max(from, piece.opening.to), to, a, b, paint);
    }
    // On either side of it: mirrored where side is -1.
    void SweepSide(const StreetPiece& piece, float from, float to, float side, Rim a, Rim b, const Paint& paint)
    {
        const Rim left{-a.right, a.up}, right{-b.right, b.up};
        side > 0 ? Sweep(piece, from, to, a, b, paint) : Sweep(piece, from, to, right, left, paint);
    }
    // The same, changing evenly into other points; where neither bridge nor tunnel is.
    void SweepSide(const StreetPiece& piece, float from, float to, float side, Rim a, Rim b, Rim aEnd, Rim bEnd,
                   const Paint& paint)
    {
        const auto mirrored = [](Rim rim) { return Rim{-rim.right, rim.up}; };
        if (side > 0)
            meshes.Sweep(piece.line, from, to, a, b, aEnd, bEnd, paint);
        else
            meshes.Sweep(piece.line, from, to, mirrored(b), mirrored(a), mirrored(bEnd), mirrored(aEnd), paint);
    }

    const StreetNetwork& network;
    const Terrain& terrain;
    MeshTiles& meshes;
};

// All of it is cut out of one surface, so that nothing lies on anything else and flickers in the distance.
void StreetBuilder::Lay(const StreetPiece& piece, float from, float to, const std::vector<Mark>& marks)
{
    const Street& street = network.StreetOf(piece);
    const Paint& ground = street.kind == StreetKind::Tram ? paints::Grass : paints::Asphalt;
    float done = -street.Half();
    for (const Mark& mark : marks)
    {
        Sweep(piece, from, to, {done, 0}, {mark.from, 0}, ground);
        const float period = mark.dash > 0 ? mark.dash + mark.gap : to - from;
        const float first = std::min(to, from + mark.lead);
        Sweep(piece, from, first, {mark.from, 0}, {mark.to, 0}, ground);
        for (float at = first; at < to - 0.01f; at += period)
        {
            const float dashEnd = std::min(to, at + (mark.dash > 0 ? mark.dash : period));
            Sweep(piece, at, dashEnd, {mark.from, 0}, {mark.to, 0}, *mark.paint);
            Sweep(piece, dashEnd, std::min(to, at + period), {mark.from, 0}, {mark.to, 0}, ground);
        }
        done = mark.to;
    }
    Sweep(piece, from, to, {done, 0}, {street.Half(), 0}, ground);
}

bool StreetBuilder::HasLine(const Arm& arm) const
{
    return arm.rule != Rule::Free && arm.rule != Rule::RightFirst && network.StreetOf(arm).kind != StreetKind::Tram;
}

// How far from the junction there are stripes, or the line to wait at.
float StreetBuilder::ReachOf(const Arm& arm) const
{
    if (!HasLine(arm) && !arm.hasCrossing) return 0;
    return StreetNetwork::StopLineOf(arm) + (arm.rule == Rule::Yield ? 0.6f : 0.4f);
}

// Stripes and the line to wait at; answers how far from the junction they reach.
float StreetBuilder::AddEnd(const StreetPiece& piece, bool atStart)
{
    const Arm& arm = network.EndOf(piece, atStart);
    const Street& street = network.StreetOf(piece);
    const float length = piece.line.Length();
    auto lay = [&](float from, float to, const std::vector<Mark>& marks) {
        atStart ? Lay(piece, from, to, marks) : Lay(piece, length - to, length - from, marks);
    };
    const bool hasLine = HasLine(arm);
    const float lineFrom = StreetNetwork::StopLineOf(arm), lineTo = ReachOf(arm);
    if (lineTo == 0 || length < lineTo + ReachOf(network.EndOf(piece, !atStart))) return 0;
    if (arm.hasCrossing)
    {
        lay(0, StreetNetwork::StripesFrom, {});
        lay(StreetNetwork::StripesFrom, StreetNetwork::StripesTo, CrossingStripes(street));
        lay(StreetNetwork::StripesTo, lineFrom, {});
    }
    else
        lay(0, lineFrom, {});
    if (!hasLine || (street.IsOneWay() && atStart))
    {
        lay(lineFrom, lineTo, {});
        return lineTo;
    }
    const float from = street.IsOneWay() || atStart ? -street.Half() + 0.25f : 0.2f;
    const float to = !street.IsOneWay() && atStart ? -0.2f : street.Half() - 0.25f;
    std::vector<Mark> line{{from, to, &paints::White}};
    if (arm.rule == Rule::Yield) // a broken line
    {
        line.clear();
        for (float at = from; at + 0.5f <= to; at += 0.8f) line.push_back({at, at + 0.5f, &paints::White});
    }
    lay(lineFrom, lineTo, line);
    return lineTo;
}

// For how many metres from a junction a slip road lies beside the motorway.
float StreetBuilder::BesideSlip(const StreetPiece& piece, bool atStart) const
{
    if (network.StreetOf(piece).kind != StreetKind::Motorway) return 0;
    const Arm& arm = network.EndOf(piece, atStart);
    float metres = 0;
    for (const Arm& other : network.nodes[atStart ? piece.from : piece.to].arms)
        if (network.StreetOf(other).kind == StreetKind::Slip)
            metres = std::max(metres, glm::dot(other.end - arm.end, arm.out));
    return metres;
}

void StreetBuilder::AddRoad(const StreetPiece& piece)
{
    const Street& street = network.StreetOf(piece);
    const float length = piece.line.Length();
    const float start = AddEnd(piece, true), end = length - AddEnd(piece, false);
    constexpr float Approach = 16, HalfCrossing = StreetNetwork::HalfCrossing;
    const float room = (end - start) / 2;
    const float solidTo = start + (start > 0 ? std::min(Approach, room) : 0);
    const float solidFrom = end - (end < length ? std::min(Approach, room) : 0);
    Lay(piece, start, solidTo, RoadLines(street, true));
    const float leavesTo = solidTo + BesideSlip(piece, true), joinsFrom = solidFrom - BesideSlip(piece, false);
    Lay(piece, solidTo, leavesTo, RoadLines(street, false, true));
    float at = leavesTo;
    for (const float crossing : piece.crossings)
    {
        if (crossing - HalfCrossing < at || crossing + HalfCrossing > solidFrom) continue;
        Lay(piece, at, crossing - HalfCrossing, RoadLines(street, false));
        Lay(piece, crossing - HalfCrossing, crossing + HalfCrossing, CrossingStripes(street));
        at = crossing + HalfCrossing;
    }
    Lay(piece, at, joinsFrom, RoadLines(street, false));
    Lay(piece, joinsFrom, solidFrom, RoadLines(street, false, true));
    Lay(piece, solidFrom, end, RoadLines(street, true));
    for (const BayRow& row : piece.bays) AddBays(piece, row);
    const Paint& ground = street.kind == StreetKind::Tram ? paints::Grass : paints::AsphaltDark;
    Sweep(piece, 0, length, {-street.Half(), -Underneath}, {street.Half(), -Underneath}, ground);
    if (street.kind == StreetKind::Motorway) AddGuardRail(piece);
}

void StreetBuilder::AddBays(const StreetPiece& piece, const BayRow& row)
{
    const float kerb = network.StreetOf(piece).Half(), wall = kerb + Bay::Width;
    if (row.isBusStop)
    {
        const auto strip = [&](float from, float to, float begin, float end) {
            for (const auto& [up, paint] : {std::pair(0.0f, paints::AsphaltDark), {-Underneath, paints::AsphaltDark}})
                SweepSide(piece, from, to, row.side, {kerb, up}, {begin, up}, {kerb, up}, {end, up}, paint);
        };
        strip(row.Begin(), row.from, kerb, wall);
        strip(row.from, row.to, wall, wall);
        strip(row.to, row.End(), wall, kerb);
        return;
    }
    auto strip = [&](float from, float to, const Paint& paint) {
        SweepSide(piece, from, to, row.side, {kerb, 0}, {wall, 0}, paint);
    };
    float at = row.from;
    for (; at < row.to - 0.1f; at += Bay::Length)
    {
        strip(at, at + LineWidth, paints::White);
        strip(at + LineWidth, at + Bay::Length - (at + Bay::Length > row.to - 0.1f ? LineWidth : 0),
              paints::AsphaltDark);
    }
    strip(row.to - LineWidth, row.to, paints::White);
    SweepSide(piece, row.from, row.to, row.side, {kerb, -Underneath}, {wall, -Underneath}, paints::AsphaltDark);
    // Where the green begins again.
    for (const bool isEnd : {false, true})
    {
        const float end = isEnd ? row.to : row.from;
        const Vector3 middle = piece.line.At(end), aside = RightOf(piece.line.WayAt(end)) * row.side,
                      up = engine::Up * KerbHeight;
        const Vector3 a = middle + aside * kerb, b = middle + aside * wall;
        if (isEnd == (row.side > 0))
            meshes.Face({a, a + up, b + up, b}, paints::Kerb);
        else
            meshes.Face({b, b + up, a + up, a}, paints::Kerb);
    }
}

void StreetBuilder::AddSide(const StreetPiece& piece, float side)
{
    const Street& street = network.StreetOf(piece);
    const float half = street.Half(), green = half + street.verge, outer = half + SideWidth(street);
    if (!street.HasKerbs())
    {
        SweepSide(piece, 0, piece.line.Length(), side, {half, 0}, {outer, -0.02f}, paints::Grass);
        SweepSide(piece, 0, piece.line.Length(), side, {outer, -0.02f}, {outer, -Skirt}, paints::Grass);
        return;
    }
    const auto strip = [&](float from, float to, float inner, float end, const Paint& paint) {
        SweepSide(piece, from, to, side, {inner, KerbHeight}, {end, KerbHeight}, paint);
    };
    const std::vector<Vector2> ways = network.WaysOverGreen(piece);
    auto verge = [&](float from, float to, float inner) {
        for (const Vector2& way : ways)
        {
            const float begin = std::max(way.x, from), end = std::min(way.y, to);
            if (begin >= end) continue;
            strip(from, begin, inner, green, paints::Grass);
            strip(begin, end, inner, green, paints::Paving);
            from = end;
        }
        strip(from, to, inner, green, paints::Grass);
    };
    auto kerb = [&](float from, float to, float at) {
        SweepSide(piece, from, to, side, {at, 0}, {at, KerbHeight}, paints::Kerb);
        strip(from, to, at, at + KerbWidth, paints::Kerb);
        if (at + KerbWidth < green) verge(from, to, at + KerbWidth);
        strip(from, to, std::max(green, at + KerbWidth), outer, paints::Paving);
    };
    // Into a bus stop, or out of it.
    auto lead = [&](float from, float to, float at, float end) {
        const auto slanted = [&](float a, float b, float aEnd, float bEnd, const Paint& paint) {
            SweepSide(piece, from, to, side, {a, KerbHeight}, {b, KerbHeight}, {aEnd, KerbHeight}, {bEnd, KerbHeight},
                      paint);
        };
        const float paving = std::max(green, at + KerbWidth), pavingEnd = std::max(green, end + KerbWidth);
        SweepSide(piece, from, to, side, {at, 0}, {at, KerbHeight}, {end, 0}, {end, KerbHeight}, paints::Kerb);
        slanted(at, at + KerbWidth, end, end + KerbWidth, paints::Kerb);
        slanted(at + KerbWidth, paving, end + KerbWidth, pavingEnd, paints::Grass);
        slanted(paving, outer, pavingEnd, outer, paints::Paving);
    };
    float at = 0;
    for (const BayRow& row : piece.bays)
    {
        if (row.side != side) continue;
        const float wall = half + Bay::Width;
        kerb(at, row.Begin(), half);
        if (row.isBusStop) lead(row.Begin(), row.from, half, wall);
        kerb(row.from, row.to, wall);
        if (row.isBusStop) lead(row.to, row.End(), wall, half);
        at = row.End();
    }
    kerb(at, piece.line.Length(), half);
    const Rim edge{outer + EdgeSlope, KerbHeight - EdgeDrop};
    SweepSide(piece, 0, piece.line.Length(), side, {outer, KerbHeight}, edge, paints::Paving);
    SweepSide(piece, 0, piece.line.Length(), side, edge, {edge.right, -Skirt}, paints::Paving);
}

// Towards the cars that come the other way.
void StreetBuilder::AddGuardRail(const StreetPiece& piece)
{
    constexpr float Low = 0.42f, High = 0.74f, Thick = 0.08f, Post = 4, FromEnds = 14; // metres
    const float at = network.StreetOf(piece).Half() + 0.7f, end = piece.line.Length() - FromEnds;
    const Rim band[] = {{at, Low}, {at, High}, {at + Thick, High}, {at + Thick, Low}};
    for (int i = 0; i < 3; ++i) SweepSide(piece, FromEnds, end, -1, band[i], band[i + 1], paints::Steel);
    for (float post = FromEnds; post < end; post += Post)
    {
        const Vector3 way = piece.line.WayAt(post), foot = piece.line.At(post) - RightOf(way) * (at + Thick * 1.5f);
        meshes.Box(foot + engine::Up * (High / 2 - 0.1f), way, {Thick, High, Thick}, paints::Iron);
    }
}

// One looks over the river through it.
void StreetBuilder::AddRailing(const StreetPiece& piece, float from, float to, float side, float right)
{
    constexpr float Top = 1.05f, Half = 0.06f, Post = 2.6f; // metres
    auto bar = [&](float up, float thick, const Paint& paint) {
        const Rim rims[] = {{right - thick, up - thick},
                            {right - thick, up + thick},
                            {right + thick, up + thick},
                            {right + thick, up - thick}};
        for (int i = 0; i < 4; ++i) SweepSide(piece, from, to, side, rims[i], rims[(i + 1) % 4], paint);
    };
    bar(Top, Half, paints::Rail);
    bar(0.7f, Half / 2, paints::Steel);
    const int posts = static_cast<int>(std::ceil((to - from) / Post));
    for (int i = 0; i <= posts; ++i)
    {
        const float at = std::lerp(from, to, static_cast<float>(i) / static_cast<float>(posts));
        if (at > piece.opening.from && at < piece.opening.to) continue;
        const Vector3 way = piece.line.WayAt(at), foot = piece.line.At(at) + RightOf(way) * (side * right);
        meshes.Box(foot + engine::Up * (Top / 2), engine::Normalized({way.x, 0, way.z}), {Half, Top, Half},
                   paints::Steel);
    }
}

void StreetBuilder::AddBridge(const StreetPiece& piece, const Span& span)
{
    constexpr float Rail = 0.34f, Thick = 0.35f, Deck = -1.1f, Between = 18;
    const float outer = network.StreetOf(piece).Half() + SideWidth(network.StreetOf(piece));
    for (const float side : {-1.0f, 1.0f})
    {
        const Rim wall[] = {{outer, 0}, {outer, Rail}, {outer + Thick, Rail}, {outer + Thick, Deck}};
        for (int i = 0; i < 3; ++i) SweepSide(piece, span.from, span.to, side, wall[i], wall[i + 1], paints::Concrete);
        AddRailing(piece, span.from, span.to, side, outer + Thick / 2);
        for (const float end : {span.from, span.to})
        {
            const Vector3 way = piece.line.WayAt(end), aside = RightOf(way) * side;
            meshes.Box(piece.line.At(end) + aside * (outer + Thick / 2) + engine::Up * 0.2f,
                       engine::Normalized({way.x, 0, way.z}), {0.6f, 2.2f, 0.6f}, paints::Concrete);
        }
    }
    Sweep(piece, span.from, span.to, {outer + Thick, Deck}, {-outer - Thick, Deck}, paints::Concrete);
    const auto addPier = [&](float at) {
        const Vector3 top = piece.line.At(at), way = piece.line.WayAt(at);
        const float ground = terrain.HeightAt(Flat(top)) - terrain.RiverDepthAt(Flat(top)) - 1;
        const float height = top.y + Deck - ground;
        meshes.Box({top.x, ground + height / 2, top.z}, engine::Normalized({way.x, 0, way.z}),
                   {outer * 1.4f, height, 1.2f}, paints::Concrete);
    };
    const Opening& opening = piece.opening;
    const bool opens = opening.from > span.from && opening.to < span.to;
    for (float at = span.from + Between; at < span.to - Between / 2; at += Between)
        if (!opens || at < opening.from - Between / 2 || at > opening.to + Between / 2) addPier(at);
    if (!opens) return;
    for (const float end : {opening.from - 0.6f, opening.to + 0.6f}) // what the leaves hang on
    {
        addPier(end);
        const Vector3 way = piece.line.WayAt(end);
        meshes.Box(piece.line.At(end) + engine::Up * (Deck / 2 - 0.02f), engine::Normalized({way.x, 0, way.z}),
                   {outer * 2, -Deck, 1.2f}, paints::Concrete);
    }
}

void StreetBuilder::AddTunnel(const StreetPiece& piece, const Span& span)
{
    constexpr float Height = 5, Thick = 1.2f;
    const float outer = network.StreetOf(piece).Half() + SideWidth(network.StreetOf(piece));
    for (const float side : {-1.0f, 1.0f})
    {
        SweepSide(piece, span.from, span.to, side, {outer, 0}, {outer, Height}, paints::Concrete);
        SweepSide(piece, span.from, span.to, side, {outer - 0.6f, Height - 0.05f}, {outer - 0.9f, Height - 0.05f},
                  paints::White);
        for (const float end : {span.from, span.to})
        {
            const Vector3 way = piece.line.WayAt(end) * (end == span.from ? 1.0f : -1.0f),
                          flat = engine::Normalized({way.x, 0, way.z});
            constexpr float Wing = 14;
            const Vector3 middle = piece.line.At(end) + flat * (PortalDepth / 2 - 0.5f);
            meshes.Box(middle + RightOf(flat) * (side * (outer + Wing / 2)) + engine::Up * (Height / 2 + Thick / 2),
                       flat, {Wing, Height + Thick + 1, PortalDepth}, paints::Concrete);
            if (side > 0)
                meshes.Box(middle + engine::Up * (Height + Thick / 2 + 0.25f), flat,
                           {outer * 2, Thick + 0.5f, PortalDepth}, paints::Concrete);
        }
    }
    Sweep(piece, span.from, span.to, {outer, Height}, {-outer, Height}, paints::Concrete);
}

}

float SideWidth(const Street& street) { return std::max(street.verge + street.pavement, KerbWidth + 0.1f); }

void BuildStreets(const StreetNetwork& network, const Terrain& terrain, MeshTiles& meshes)
{
    StreetBuilder(network, terrain, meshes);
}

}
