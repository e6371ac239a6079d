#include "city/street_meshes.h"

#include "city/lanes.h"

#include <algorithm>

namespace city
{

namespace
{
using Rim = MeshTiles::Rim;
constexpr float KerbWidth = 0.25f, Skirt = 0.6f; // down into the ground, so that no gap shows
constexpr float Slope = 0.3f, Lower = 0.04f;     // of a pavement's edge: an upright one is a black line across a square
constexpr float LineWidth = 0.12f, TyreTrace = 0.42f;
constexpr float Underneath =
    0.1f; // the road's second floor: strips that bend differently leave hair-thin gaps between them

// A line on the road, from its left edge to its right one.
struct Mark
{
    float from, to;
    const Paint* paint;
    float dash = 0, gap = 0; // metres; 0: without gaps
    float lead = 0;          // metres before the first one
};

Mark Line(float right, const Paint& paint, float dash = 0, float gap = 0)
{
    return {right - LineWidth / 2, right + LineWidth / 2, &paint, dash, gap};
}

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
        for (const Node& node : network.nodes) AddJunction(node);
    }

private:
    void AddRoad(const StreetPiece& piece);
    const Arm& EndOf(const StreetPiece& piece, bool atStart) const;
    bool HasLine(const Arm& arm) const;
    float ReachOf(const Arm& arm) const;
    float AddEnd(const StreetPiece& piece, bool atStart);
    void Lay(const StreetPiece& piece, float from, float to, const std::vector<Mark>& marks);
    std::vector<Mark> Lines(const Street& street, bool nearJunction) const;
    static void AddPatches(std::vector<Mark>& marks, const Street& street);
    static std::vector<Mark> Stripes(const Street& street);
    void AddSide(const StreetPiece& piece, float side);
    void AddBays(const StreetPiece& piece, const BayRow& row);
    void AddGuardRail(const StreetPiece& piece);
    void AddBridge(const StreetPiece& piece, const Span& span);
    void AddRailing(const StreetPiece& piece, float from, float to, float side, float right);
    void AddTunnel(const StreetPiece& piece, const Span& span);
    void AddJunction(const Node& node);
    void AddRails(const Node& node);
    void AddTraces(const Node& node);
    void AddManhole(Vector3 place);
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

std::vector<Mark> StreetBuilder::Lines(const Street& street, bool nearJunction) const
{
    std::vector<Mark> marks;
    const float half = street.Half(), dash = nearJunction ? 0.0f : 2.0f;
    if (street.kind == StreetKind::Tram)
    {
        constexpr float Gauge = 1.435f / 2, Rail = 0.05f, Bed = 0.28f;
        for (int i = 0; i < street.lanes * 2; ++i)
            for (const float rail : {-Gauge, Gauge})
            {
                const float at = LaneOffset(street, i % street.lanes, i >= street.lanes) + rail;
                marks.push_back({at - Bed, at - Rail, &paints::PavingDark});
                marks.push_back({at - Rail, at + Rail, &paints::Steel});
                marks.push_back({at + Rail, at + Bed, &paints::PavingDark});
            }
        std::ranges::sort(marks, {}, &Mark::from);
        return marks;
    }
    const bool isFast = street.kind == StreetKind::Motorway || street.kind == StreetKind::Slip;
    const bool hasEdges = street.kind != StreetKind::Residential && street.kind != StreetKind::OneWay;
    const float edge = isFast ? half - (street.kind == StreetKind::Motorway ? 1.0f : 0.6f) : half - 0.35f;
    if (hasEdges) marks.push_back(Line(-edge, paints::White));
    for (int i = street.IsOneWay() ? 1 : -street.lanes + 1; i < street.lanes; ++i)
    {
        const float at = street.IsOneWay() ? LaneOffset(street, i, false) - street.LaneWidth() / 2
                                           : static_cast<float>(i) * street.LaneWidth();
        if (i == 0 && !street.IsOneWay() && street.lanes > 1)
        {
            marks.push_back(Line(-0.12f, paints::Yellow));
            marks.push_back(Line(0.12f, paints::Yellow));
        }
        else if (i == 0 && !street.IsOneWay())
            marks.push_back(Line(0, street.kind == StreetKind::Main ? paints::Yellow : paints::White, dash, 3));
        else
            marks.push_back(Line(at, paints::White, isFast ? 4 : dash, isFast ? 8 : 3));
    }
    if (hasEdges) marks.push_back(Line(edge, paints::White));
    if (!nearJunction) AddPatches(marks, street);
    return marks;
}

// Where the road was mended: something that rushes past.
void StreetBuilder::AddPatches(std::vector<Mark>& marks, const Street& street)
{
    constexpr float Short = 2.5f, Long = 7, Apart = 31; // metres
    const bool isOneWay = street.IsOneWay();
    for (int i = 0; i < street.lanes * (isOneWay ? 1 : 2); ++i)
    {
        const float middle = LaneOffset(street, i % street.lanes, i >= street.lanes), half = i % 2 ? 0.9f : 0.5f;
        marks.push_back({middle - half, middle + half * 0.6f, &paints::AsphaltPatch, i % 2 ? Short : Long,
                         Apart + 13 * static_cast<float>(i), 4 + 11 * static_cast<float>(i)});
    }
    std::ranges::sort(marks, {}, &Mark::from);
}

std::vector<Mark> StreetBuilder::Stripes(const Street& street)
{
    std::vector<Mark> stripes;
    for (float at = -street.Half() + 0.25f; at + 0.5f < street.Half(); ++at)
        stripes.push_back({at, at + 0.5f, &paints::White});
    return stripes;
}

const Arm& StreetBuilder::EndOf(const StreetPiece& piece, bool atStart) const
{
    const int number = static_cast<int>(&piece - network.pieces.data());
    return *std::ranges::find_if(network.nodes[atStart ? piece.from : piece.to].arms,
                                 [&](const Arm& each) { return each.piece == number && each.atStart == atStart; });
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
    const Arm& arm = EndOf(piece, atStart);
    const Street& street = network.StreetOf(piece);
    const float length = piece.line.Length();
    auto lay = [&](float from, float to, const std::vector<Mark>& marks) {
        atStart ? Lay(piece, from, to, marks) : Lay(piece, length - to, length - from, marks);
    };
    const bool hasLine = HasLine(arm);
    const float lineFrom = StreetNetwork::StopLineOf(arm), lineTo = ReachOf(arm);
    if (lineTo == 0 || length < lineTo + ReachOf(EndOf(piece, !atStart))) return 0;
    if (arm.hasCrossing)
    {
        lay(0, StreetNetwork::StripesFrom, {});
        lay(StreetNetwork::StripesFrom, StreetNetwork::StripesTo, Stripes(street));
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

void StreetBuilder::AddRoad(const StreetPiece& piece)
{
    const Street& street = network.StreetOf(piece);
    const float length = piece.line.Length();
    const float start = AddEnd(piece, true), end = length - AddEnd(piece, false);
    constexpr float Approach = 16, HalfCrossing = 1.75f;
    const float room = (end - start) / 2;
    const float solidTo = start + (start > 0 ? std::min(Approach, room) : 0);
    const float solidFrom = end - (end < length ? std::min(Approach, room) : 0);
    Lay(piece, start, solidTo, Lines(street, true));
    float at = solidTo;
    for (const float crossing : piece.crossings)
    {
        if (crossing - HalfCrossing < at || crossing + HalfCrossing > solidFrom) continue;
        Lay(piece, at, crossing - HalfCrossing, Lines(street, false));
        Lay(piece, crossing - HalfCrossing, crossing + HalfCrossing, Stripes(street));
        at = crossing + HalfCrossing;
    }
    Lay(piece, at, solidFrom, Lines(street, false));
    Lay(piece, solidFrom, end, Lines(street, true));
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
    auto kerb = [&](float from, float to, float at) {
        SweepSide(piece, from, to, side, {at, 0}, {at, KerbHeight}, paints::Kerb);
        SweepSide(piece, from, to, side, {at, KerbHeight}, {at + KerbWidth, KerbHeight}, paints::Kerb);
        if (at + KerbWidth < green)
            SweepSide(piece, from, to, side, {at + KerbWidth, KerbHeight}, {green, KerbHeight}, paints::Grass);
        SweepSide(piece, from, to, side, {std::max(green, at + KerbWidth), KerbHeight}, {outer, KerbHeight},
                  paints::Paving);
    };
    // Into a bus stop, or out of it.
    auto lead = [&](float from, float to, float at, float end) {
        const auto strip = [&](float a, float b, float aEnd, float bEnd, const Paint& paint) {
            SweepSide(piece, from, to, side, {a, KerbHeight}, {b, KerbHeight}, {aEnd, KerbHeight}, {bEnd, KerbHeight},
                      paint);
        };
        const float paving = std::max(green, at + KerbWidth), pavingEnd = std::max(green, end + KerbWidth);
        SweepSide(piece, from, to, side, {at, 0}, {at, KerbHeight}, {end, 0}, {end, KerbHeight}, paints::Kerb);
        strip(at, at + KerbWidth, end, end + KerbWidth, paints::Kerb);
        strip(at + KerbWidth, paving, end + KerbWidth, pavingEnd, paints::Grass);
        strip(paving, outer, pavingEnd, outer, paints::Paving);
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
    const Rim edge{outer + Slope, KerbHeight - Lower};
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

void StreetBuilder::AddJunction(const Node& node)
{
    std::vector<Vector3> edge;
    for (size_t i = 0; i < node.arms.size(); ++i)
    {
        const Street &street = network.StreetOf(node.arms[i]),
                     &next = network.StreetOf(node.arms[(i + 1) % node.arms.size()]);
        const Curve corner = network.CornerOf(node, i);
        edge.insert(edge.end(), corner.Points().begin(), corner.Points().end());

        // The corner leads into the junction and out again: what lies beside the streets is on its left.
        const float up = street.HasKerbs() ? KerbHeight : -0.02f, upEnd = next.HasKerbs() ? KerbHeight : -0.02f;
        const float length = corner.Length(), half = SideInCorner(corner, street, next);
        const Paint& ground = street.HasKerbs() || next.HasKerbs() ? paints::Paving : paints::Grass;
        struct Side
        {
            float at, width, up;
        } const sides[] = {
            {0, SideWidth(street), up}, {length / 2, half, (up + upEnd) / 2}, {length, SideWidth(next), upEnd}};
        for (int k = 0; k < 2; ++k)
        {
            const Side &a = sides[k], &b = sides[k + 1];
            auto sweep = [&](Rim left, Rim right, Rim leftEnd, Rim rightEnd, const Paint& paint) {
                meshes.Sweep(corner, a.at, b.at, left, right, leftEnd, rightEnd, paint);
            };
            sweep({0, a.up}, {0, 0}, {0, b.up}, {0, 0}, paints::Kerb);
            sweep({-KerbWidth, a.up}, {0, a.up}, {-KerbWidth, b.up}, {0, b.up}, paints::Kerb);
            sweep({-a.width, a.up}, {-KerbWidth, a.up}, {-b.width, b.up}, {-KerbWidth, b.up}, ground);
            const Rim edge{-a.width - Slope, a.up - Lower}, edgeEnd{-b.width - Slope, b.up - Lower};
            sweep(edge, {-a.width, a.up}, edgeEnd, {-b.width, b.up}, ground);
            sweep({edge.right, -Skirt}, edge, {edgeEnd.right, -Skirt}, edgeEnd, ground);
        }
        // Where it had to be narrower than on either side, its outer edge would have a torn notch.
        auto inward = [&](const Side& side, float width) {
            return corner.At(side.at) - RightOf(corner.WayAt(side.at)) * width + engine::Up * side.up;
        };
        const Vector3 begin = inward(sides[0], sides[0].width + Slope), end = inward(sides[2], sides[2].width);
        if (half < (SideWidth(street) + SideWidth(next)) / 2)
            for (const Vector3& tip : {inward(sides[1], half), inward(sides[1], KerbWidth), inward(sides[0], KerbWidth),
                                       inward(sides[2], KerbWidth)})
                if (glm::cross(end - begin, tip - begin).y > 0) meshes.Face({begin, end, tip}, ground);
    }
    AddRails(node);
    AddTraces(node);
    Vector3 middle(0);
    for (Vector3 point : edge) middle += point / static_cast<float>(edge.size());
    for (size_t i = 0; i < edge.size(); ++i)
        meshes.Face({middle, edge[i], edge[(i + 1) % edge.size()]}, paints::Asphalt);
}

// What years of driving leave on a junction: the dark bands of tyres on the ways through it, and covers of manholes.
void StreetBuilder::AddTraces(const Node& node)
{
    constexpr float Above = 0.004f; // metres: no wheel feels it
    if (node.arms.size() < 3 || node.isRoundabout) return;
    auto isRoad = [&](const Arm& arm) { return network.StreetOf(arm).kind != StreetKind::Tram; };
    for (const Arm& from : node.arms)
        for (const Arm& to : node.arms)
        {
            const Street &in = network.StreetOf(from), &out = network.StreetOf(to);
            if (&from == &to || !isRoad(from) || !isRoad(to)) continue;
            if ((in.IsOneWay() && from.atStart) || (out.IsOneWay() && !to.atStart)) continue;
            const bool turnsRight = glm::dot(RightOf(-from.out), to.out) > 0.5f;
            const int lanes = std::min(in.lanes, out.lanes), lane = turnsRight ? lanes - 1 : 0;
            const bool isStraight = glm::dot(from.out, to.out) < -0.7f;
            for (int i = isStraight ? 0 : lane; i < (isStraight ? lanes : lane + 1); ++i)
            {
                // Offsets count from the middle of a street, to the right of the way that it was drawn in.
                const float a = LaneOffset(in, i, from.atStart) * (from.atStart ? -1.0f : 1.0f),
                            b = LaneOffset(out, i, !to.atStart) * (to.atStart ? 1.0f : -1.0f);
                const Curve way =
                    Bow(from.end - RightOf(from.out) * a, -from.out, to.end + RightOf(to.out) * b, to.out);
                for (const float wheel : {-0.78f, 0.78f})
                    meshes.Sweep(way, 0, way.Length(), {wheel - TyreTrace / 2, Above}, {wheel + TyreTrace / 2, Above},
                                 paints::AsphaltWorn);
            }
        }
    AddManhole(node.position + RightOf(node.arms[0].out) * 1.9f + node.arms[0].out * 2.6f);
}

void StreetBuilder::AddManhole(Vector3 place)
{
    constexpr int Corners = 14;
    auto disc = [&](float radius, float up, const Paint& paint) {
        Vector3 last = place + Vector3(0, up, radius);
        for (int i = 1; i <= Corners; ++i)
        {
            const Vector3 next =
                place +
                engine::AngleAxis(360.0f * static_cast<float>(i) / Corners, engine::Up) * Vector3(0, 0, radius) +
                engine::Up * up;
            meshes.Face({place + engine::Up * up, last, next}, paint);
            last = next;
        }
    };
    disc(0.46f, 0.006f, paints::AsphaltPatch);
    disc(0.36f, 0.009f, paints::Cover);
}

// Those of a tram line that crosses a street.
void StreetBuilder::AddRails(const Node& node)
{
    const auto isTram = [&](const Arm& arm) { return network.StreetOf(arm).kind == StreetKind::Tram; };
    const auto from = std::ranges::find_if(node.arms, isTram);
    if (from == node.arms.end()) return;
    const auto to = std::find_if(from + 1, node.arms.end(), isTram);
    if (to == node.arms.end()) return;
    constexpr float AboveStreet = 0.015f;
    for (const Mark& rail : Lines(network.StreetOf(*from), false))
    {
        if (rail.paint != &paints::Steel) continue; // the street is their bed
        const Curve line = Bow(from->end, -from->out, to->end, to->out);
        meshes.Sweep(line, 0, line.Length(), {rail.from, AboveStreet}, {rail.to, AboveStreet}, *rail.paint);
    }
}
}

float SideWidth(const Street& street) { return std::max(street.verge + street.pavement, KerbWidth + 0.1f); }

float SideInCorner(const Curve& corner, const Street& street, const Street& next)
{
    const float room = glm::distance(corner.Points().front(), corner.Points().back()) / 2;
    return std::min((SideWidth(street) + SideWidth(next)) / 2, std::max(room, KerbWidth + 0.1f));
}

void BuildStreets(const StreetNetwork& network, const Terrain& terrain, MeshTiles& meshes)
{
    StreetBuilder(network, terrain, meshes);
}

}
