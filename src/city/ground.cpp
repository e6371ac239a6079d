#include "city/ground.h"

#include "city/street_meshes.h"

#include <algorithm>

namespace city
{

namespace
{
constexpr float Below = 0.02f; // metres from the pavement down to what lies beside it
constexpr float Blend = 22;    // metres from a street on which the ground rises or falls to its own height
constexpr float Cell = 12;     // of the grids to search in
constexpr float Step = LawnPatch::Side;
// Of a square, where it is compared with the form that was found for it.
constexpr Vector2 Samples[] = {{0.5f, 0.5f},   {0.2f, 0.2f},   {0.2f, 0.8f},   {0.8f, 0.2f},   {0.8f, 0.8f},
                               {0.33f, 0.01f}, {0.67f, 0.01f}, {0.33f, 0.99f}, {0.67f, 0.99f}, {0.01f, 0.33f},
                               {0.01f, 0.67f}, {0.99f, 0.33f}, {0.99f, 0.67f}, {0.5f, 0.01f},  {0.5f, 0.99f},
                               {0.01f, 0.5f},  {0.99f, 0.5f}};
constexpr float Overlap = 0.3f;   // of pavement over ground
constexpr float InCorner = 0.33f; // the same, as a share of the pavement, whose edge is folded in narrow ones

// Above the street: a little below what lies along it.
float HeightBeside(const Street& street) { return (street.HasKerbs() ? KerbHeight : -Below) - Below; }

bool IsSeenFromAbove(Vector2 a, Vector2 b, Vector2 c) { return (b.x - a.x) * (c.y - a.y) < (b.y - a.y) * (c.x - a.x); }
}

Ground::Ground(const StreetNetwork& network, Terrain natural)
    : terrain(std::move(natural)), edges(Half, Cell), streets(Half, Cell), turns(Half, Cell)
{
    for (const StreetPiece& piece : network.pieces) AddPiece(network, piece);
    for (const Node& node : network.nodes) AddNode(network, node);
}

void Ground::AddEdge(Vector3 from, Vector3 to)
{
    const Vector2 reach(Blend);
    edges.Add(glm::min(Flat(from), Flat(to)) - reach, glm::max(Flat(from), Flat(to)) + reach, {from, to});
}

void Ground::AddTriangle(Vector2 a, Vector2 b, Vector2 c)
{
    if (!IsSeenFromAbove(a, b, c)) return;
    streets.Add(glm::min(a, glm::min(b, c)), glm::max(a, glm::max(b, c)), {a, b, c});
}

void Ground::AddPiece(const StreetNetwork& network, const StreetPiece& piece)
{
    constexpr float Seam = 0.01f; // metres into the junctions
    float at = -Seam;
    for (const Span& span : piece.spans)
    {
        AddStrip(network, piece, at, span.from, true);
        // A bank is still as high as the street where its bridge begins.
        constexpr float Bank = 3;
        const float hole = span.isTunnel ? PortalDepth : std::min(Bank, (span.to - span.from) / 2);
        const float behindWall = span.isTunnel ? 2 * Overlap : 0; // where it climbs
        AddStrip(network, piece, span.from, span.from + hole, false, behindWall);
        AddStrip(network, piece, span.to - hole, span.to, false, behindWall);
        if (span.isTunnel)
        {
            // Behind a portal the ground is at once as high as the hill.
            const float middle = PortalDepth / 2;
            portals.push_back({piece.line.At(span.from + middle), piece.line.WayAt(span.from + middle)});
            portals.push_back({piece.line.At(span.to - middle), -piece.line.WayAt(span.to - middle)});
        }
        at = span.to;
    }
    AddStrip(network, piece, at, piece.line.Length() + Seam, true);
}

void Ground::AddStrip(const StreetNetwork& network, const StreetPiece& piece, float from, float to, bool withEdges,
                      float wider)
{
    if (to - from < 0.1f) return;
    const Street& street = network.StreetOf(piece);
    const float outer = street.Half() + SideWidth(street) - Overlap + wider;
    const Vector3 up = engine::Up * HeightBeside(street);
    std::vector<float> stops{from};
    for (size_t i = 0; i < piece.line.Points().size(); ++i)
        if (const float at = piece.line.DistanceOf(i); at > from + 0.1f && at < to - 0.1f) stops.push_back(at);
    stops.push_back(to);
    for (size_t i = 0; i + 1 < stops.size(); ++i)
    {
        const Vector3 a = piece.line.At(stops[i]), b = piece.line.At(stops[i + 1]);
        const Vector3 asideA = RightOf(piece.line.WayAt(stops[i])) * outer,
                      asideB = RightOf(piece.line.WayAt(stops[i + 1])) * outer;
        if (withEdges)
        {
            AddEdge(a - asideA + up, b - asideB + up);
            AddEdge(a + asideA + up, b + asideB + up);
        }
        AddTriangle(Flat(a - asideA), Flat(b + asideB), Flat(a + asideA));
        AddTriangle(Flat(a - asideA), Flat(b - asideB), Flat(b + asideB));
    }
}

void Ground::AddNode(const StreetNetwork& network, const Node& node)
{
    std::vector<Vector2> road;
    for (size_t i = 0; i < node.arms.size(); ++i)
    {
        const Street &street = network.StreetOf(node.arms[i]),
                     &next = network.StreetOf(node.arms[(i + 1) % node.arms.size()]);
        const Curve corner = network.CornerOf(node, i);
        const float length = corner.Length(), half = SideInCorner(corner, street, next);
        std::vector<float> stops{length / 2};
        for (size_t k = 0; k < corner.Points().size(); ++k) stops.push_back(corner.DistanceOf(k));
        std::ranges::sort(stops);

        Vector3 lastKerb, lastOuter, lastEnd;
        for (const float at : stops)
        {
            const float share = at / length;
            const float width = share < 0.5f ? std::lerp(SideWidth(street), half, share * 2)
                                             : std::lerp(half, SideWidth(next), share * 2 - 1);
            // The pavement sinks towards a street without kerbs, while the long edges around it keep the ground up.
            constexpr float Lower = 0.2f; // metres
            const Vector3 up = engine::Up * (std::lerp(HeightBeside(street), HeightBeside(next), share) -
                                             (street.HasKerbs() == next.HasKerbs() ? 0 : Lower));
            const Vector3 kerb = corner.At(at), right = RightOf(corner.WayAt(at)), end = kerb - right * width,
                          outer = end + right * std::max(Overlap, width * InCorner) + up;
            const Vector2 reach(LawnPatch::Side);
            turns.Add(Flat(outer) - reach, Flat(outer) + reach, Flat(outer));
            if (at > stops.front())
            {
                AddEdge(lastOuter, outer);
                // Halved as the pavement is, of which only one half is seen where a narrow bend folds it.
                const bool isFolded = !IsSeenFromAbove(Flat(lastEnd), Flat(end), Flat(kerb));
                if (!isFolded) AddTriangle(Flat(lastOuter), Flat(outer), Flat(kerb));
                AddTriangle(Flat(isFolded ? lastKerb + (lastOuter - lastKerb) * 0.3f : lastOuter), Flat(kerb),
                            Flat(lastKerb));
            }
            lastKerb = kerb, lastOuter = outer, lastEnd = end;
            road.push_back(Flat(kerb));
        }
    }
    Vector2 middle(0);
    for (Vector2 point : road) middle += point / static_cast<float>(road.size());
    for (size_t i = 0; i < road.size(); ++i) AddTriangle(middle, road[i], road[(i + 1) % road.size()]);
}

bool Ground::IsStreet(Vector2 point) const
{
    return std::ranges::any_of(streets.At(point), [&](const Triangle& triangle) {
        auto side = [&](Vector2 from, Vector2 to) {
            return (to.x - from.x) * (point.y - from.y) - (to.y - from.y) * (point.x - from.x);
        };
        const float a = side(triangle.a, triangle.b), b = side(triangle.b, triangle.c),
                    c = side(triangle.c, triangle.a);
        return (a >= 0 && b >= 0 && c >= 0) || (a <= 0 && b <= 0 && c <= 0);
    });
}

float Ground::HeightAt(Vector2 point) const
{
    const float own = terrain.HeightAt(point) + KerbHeight - Below, river = terrain.RiverDepthAt(point);
    // The nearer an edge, the more it counts.
    constexpr float OwnWeight = 4;
    float sum = own * OwnWeight, weights = OwnWeight;
    auto isBehindPortal = [&](const Edge& edge) {
        return std::ranges::any_of(portals, [&](const Portal& portal) {
            constexpr float Reach = 45; // metres
            auto depthOf = [&](Vector2 place) { return glm::dot(place - Flat(portal.position), Flat(portal.way)); };
            return glm::distance(point, Flat(portal.position)) < Reach && depthOf(point) > 0 &&
                   depthOf(Flat(edge.from)) < 0;
        });
    };
    for (const Edge& edge : edges.At(point))
    {
        const Vector2 from = Flat(edge.from), way = Flat(edge.to) - from;
        const float share = engine::Clamp01(glm::dot(point - from, way) / std::max(glm::dot(way, way), 0.01f));
        const float apart = glm::distance(point, from + way * share);
        if (apart >= Blend || isBehindPortal(edge)) continue;
        const float near = (Blend - apart) / (apart + 0.05f), weight = near * near * glm::length(way);
        sum += weight * std::lerp(edge.from.y, edge.to.y, share);
        weights += weight;
    }
    return sum / weights - river;
}

// Beside a square that is looked at in quarters there may be a whole one, whose edge is straight: no gap is left between them.
float Ground::HeightInGrid(Vector2 point) const
{
    constexpr float Exact = 0.001f; // metres
    for (const int across : {0, 1})
    {
        const int along = 1 - across;
        const float line = (point[across] + Half) / Step;
        if (std::abs(line - std::round(line)) * Step > Exact) continue;
        Vector2 from = point, to = point;
        from[along] = std::floor((point[along] + Half) / Step) * Step - Half;
        to[along] = from[along] + Step;
        const auto isStreet = [&](float share) { return IsStreet(glm::mix(from, to, share)); };
        if (std::ranges::none_of(std::array{0.0f, 0.25f, 0.5f, 0.75f, 1.0f}, isStreet))
            return std::lerp(HeightAt(from), HeightAt(to), (point[along] - from[along]) / Step);
    }
    return HeightAt(point);
}

Vector3 Ground::NormalAt(Vector3 point) const
{
    const Vector2 place = Flat(point), x(1, 0), z(0, 1);
    return engine::Normalized(
        {HeightAt(place - x) - HeightAt(place + x), 2, HeightAt(place - z) - HeightAt(place + z)});
}

std::vector<LawnPatch> Ground::Build(const Plan& plan, MeshTiles& meshes) const
{
    std::vector<LawnPatch> lawns;
    std::vector<Curve> paths;
    for (const Path& path : plan.paths) std::ranges::move(BuildPath(path, meshes), std::back_inserter(paths));
    auto isOnPath = [&](Vector3 point) {
        return std::ranges::any_of(paths,
                                   [&](const Curve& path) { return path.NearestTo(point).apart < LawnPatch::Side; });
    };
    auto isCleared = [&](Vector3 point) { // for a car park, on whose asphalt nothing grows
        return std::ranges::any_of(plan.places, [&](const Place& place) {
            return std::ranges::any_of(place.points, [&](Vector3 middle) {
                const Vector2 apart = glm::abs(Flat(point) - Flat(middle));
                return std::max(apart.x, apart.y) < place.clear;
            });
        });
    };
    auto isInCorner = [&](Vector2 point) { // where the pavement may cover a part of it
        return std::ranges::any_of(turns.At(point), [&](Vector2 turn) {
            const Vector2 apart = glm::abs(point - turn);
            return std::max(apart.x, apart.y) < LawnPatch::Side / 2 + 1.6f;
        });
    };
    constexpr const Paint* Covers[] = {&paints::Grass, &paints::Paving, &paints::Earth,
                                       &paints::Crops, &paints::Wheat,  &paints::Asphalt}; // as Surface
    const int count = static_cast<int>(Half * 2 / Step);
    for (int x = 0; x < count; ++x)
        for (int z = 0; z < count; ++z)
        {
            const Vector2 corner(static_cast<float>(x) * Step - Half, static_cast<float>(z) * Step - Half);
            const Vector3 middle(corner.x + Step / 2, 0, corner.y + Step / 2);
            const Surface surface = plan.SurfaceAt(middle);
            const bool isBank = terrain.RiverDepthAt(Flat(middle)) > 1;
            auto patch = BuildCell(corner, Step, isBank ? paints::Bank : *Covers[static_cast<int>(surface)], meshes);
            constexpr Surface Bare[] = {Surface::Paving, Surface::Earth, Surface::Asphalt};
            if (!patch || isBank || std::ranges::count(Bare, surface)) continue;
            if (surface == Surface::Grass &&
                (edges.At(Flat(middle)).empty() || isInCorner(Flat(middle)) || isOnPath(middle) || isCleared(middle)))
                continue;
            patch->surface = surface;
            lawns.push_back(*patch);
        }
    BuildRivers(meshes);
    return lawns;
}

// The part of a square that no street covers. Where that is no simple form it is looked at in quarters.
std::optional<LawnPatch> Ground::BuildCell(Vector2 corner, float size, const Paint& paint, MeshTiles& meshes) const
{
    const Vector2 corners[] = {corner, corner + Vector2(0, size), corner + Vector2(size), corner + Vector2(size, 0)};
    bool isFree[4];
    for (int i = 0; i < 4; ++i) isFree[i] = !IsStreet(corners[i]);
    std::vector<Vector3> outline;
    auto add = [&](Vector2 point) { outline.push_back({point.x, 0, point.y}); };
    for (int i = 0; i < 4; ++i)
    {
        const int next = (i + 1) % 4;
        if (isFree[i]) add(corners[i]);
        if (isFree[i] == isFree[next]) continue;
        Vector2 free = corners[isFree[i] ? i : next], taken = corners[isFree[i] ? next : i];
        for (int round = 0; round < 6; ++round)
        {
            const Vector2 middle = (free + taken) / 2.0f;
            (IsStreet(middle) ? taken : free) = middle;
        }
        add(taken);
    }
    constexpr float Smallest = 0.7f, SmallestCorner = 1.3f; // the pavement's edge bends more sharply there
    const auto free = std::ranges::count(isFree, true);
    const bool isCorner = free > 0 && free < 4 && !turns.At(corner + size / 2).empty();
    if (size > Smallest && !streets.At(corner + size / 2).empty())
        for (const Vector2& inner : Samples)
        {
            const Vector2 point = corner + inner * size;
            const bool isRight = IsStreet(point) != IsInside(outline, {point.x, 0, point.y});
            if (isRight && !(isCorner && size > SmallestCorner)) continue;
            const float half = size / 2;
            for (const Vector2& quarter : {Vector2(0, 0), Vector2(half, 0), Vector2(0, half), Vector2(half)})
                BuildCell(corner + quarter, half, paint, meshes);
            return {};
        }
    for (Vector3& point : outline) point.y = HeightInGrid(Flat(point));
    const bool isBank = std::ranges::any_of(corners, [&](Vector2 point) { return terrain.RiverDepthAt(point) > 0; });
    for (size_t i = 1; i + 1 < outline.size(); ++i)
    {
        const Vector3 &a = outline[0], &b = outline[i], &c = outline[i + 1];
        isBank ? meshes.Face({a, b, c}, paint, {NormalAt(a), NormalAt(b), NormalAt(c)}) : meshes.Face({a, b, c}, paint);
    }
    if (free < 4) return {};
    return LawnPatch{{outline[0], outline[1], outline[2], outline[3]}};
}

std::vector<Curve> Ground::BuildPath(const Path& path, MeshTiles& meshes) const
{
    constexpr float Length = 0.5f, Above = 0.035f; // metres
    const Paint& paint = path.surface == Surface::Asphalt ? paints::Asphalt : paints::PavingDark;
    std::vector<std::vector<Vector3>> pieces(1);
    const Curve plain = Flattened(path.points);
    for (float at = 0; at <= plain.Length(); at += Length)
    {
        if (IsStreet(Flat(plain.At(at - Length))) && IsStreet(Flat(plain.At(at + Length))))
        {
            if (!pieces.back().empty()) pieces.emplace_back();
            continue;
        }
        const Vector3 point = plain.At(at), aside = RightOf(plain.WayAt(at)) * (path.width / 2);
        const float height =
            std::max({HeightAt(Flat(point)), HeightAt(Flat(point - aside)), HeightAt(Flat(point + aside))});
        pieces.back().push_back({point.x, height + Above, point.z});
    }
    std::vector<Curve> lines;
    for (std::vector<Vector3>& piece : pieces)
    {
        if (piece.size() < 2) continue;
        const Curve& line = lines.emplace_back(std::move(piece));
        const float half = path.width / 2, length = line.Length();
        meshes.Sweep(line, 0, length, {-half, 0}, {half, 0}, paint);
        for (const float side : {-1.0f, 1.0f})
            meshes.Sweep(line, 0, length, {half * side, side < 0 ? -0.3f : 0}, {half * side, side < 0 ? 0 : -0.3f},
                         paints::Kerb);
    }
    return lines;
}

void Ground::BuildRivers(MeshTiles& meshes) const
{
    for (const Terrain::Water& river : terrain.Rivers())
    {
        const float half = river.width / 2 + 3;
        meshes.Sweep(river.middle, 0, river.middle.Length(), {-half, -Terrain::WaterBelow},
                     {half, -Terrain::WaterBelow}, paints::Water);
    }
}

}
