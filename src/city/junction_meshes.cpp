#include "city/lanes.h"
#include "city/road_marks.h"
#include "city/street_meshes.h"

#include <algorithm>

namespace city
{

namespace
{
void AddManhole(Vector3 place, MeshTiles& meshes)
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

// What years of driving leave on a junction: the dark bands of tyres on the ways through it, and covers of manholes.
void AddTraces(const StreetNetwork& network, const Node& node, MeshTiles& meshes)
{
    constexpr float Above = 0.004f, TyreTrace = 0.42f; // metres: no wheel feels it
    if (node.arms.size() < 3 || node.isRoundabout) return;
    auto isRoad = [&](const Arm& arm) { // from a slip road they would lie over lines and grass
        const StreetKind kind = network.StreetOf(arm).kind;
        return kind != StreetKind::Tram && kind != StreetKind::Slip;
    };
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
    AddManhole(node.position + RightOf(node.arms[0].out) * 1.9f + node.arms[0].out * 2.6f, meshes);
}

// Those of a tram line that crosses a street.
void AddRails(const StreetNetwork& network, const Node& node, MeshTiles& meshes)
{
    const auto isTram = [&](const Arm& arm) { return network.StreetOf(arm).kind == StreetKind::Tram; };
    const auto from = std::ranges::find_if(node.arms, isTram);
    if (from == node.arms.end()) return;
    const auto to = std::find_if(from + 1, node.arms.end(), isTram);
    if (to == node.arms.end()) return;
    constexpr float AboveStreet = 0.015f;
    for (const Mark& rail : RoadLines(network.StreetOf(*from), false))
    {
        if (rail.paint != &paints::Steel) continue; // the street is their bed
        const Curve line = Bow(from->end, -from->out, to->end, to->out);
        meshes.Sweep(line, 0, line.Length(), {rail.from, AboveStreet}, {rail.to, AboveStreet}, *rail.paint);
    }
}

using Outline = std::vector<Vector3>;

// The part of it that doesn't lie ahead of a point.
Outline Behind(const Outline& outline, Vector3 point, Vector3 way)
{
    Outline part;
    for (size_t i = 0; i < outline.size(); ++i)
    {
        const Vector3 here = outline[i], next = outline[(i + 1) % outline.size()];
        const float ahead = glm::dot(here - point, way), nextAhead = glm::dot(next - point, way);
        if (ahead <= 0) part.push_back(here);
        if ((ahead <= 0) != (nextAhead <= 0)) part.push_back(glm::mix(here, next, ahead / (ahead - nextAhead)));
    }
    return part;
}

// A slip road joins at so small an angle that the junction would reach over the motorway, whose lines are to be seen.
std::vector<Outline> BesideStreet(const Outline& outline, const Arm& arm, float half)
{
    constexpr float Seam = 0.2f; // metres that they lie on each other
    const Vector3 right = RightOf(arm.out), edge = right * (half - Seam), from = arm.end + arm.out * Seam;
    const Outline along = Behind(outline, from, -arm.out);
    if (Behind(Behind(along, from + edge, right), from - edge, -right).empty()) return {outline};
    return {Behind(outline, from, arm.out), Behind(along, from + edge, -right), Behind(along, from - edge, right)};
}

// The pavement or lawn from one street to the next.
void AddCorner(const Curve& corner, const Street& street, const Street& next, MeshTiles& meshes)
{
    using Rim = MeshTiles::Rim;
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
        const Rim edge{-a.width - EdgeSlope, a.up - EdgeDrop}, edgeEnd{-b.width - EdgeSlope, b.up - EdgeDrop};
        sweep(edge, {-a.width, a.up}, edgeEnd, {-b.width, b.up}, ground);
        sweep({edge.right, -Skirt}, edge, {edgeEnd.right, -Skirt}, edgeEnd, ground);
    }
    // Where it had to be narrower than on either side, its outer edge would have a torn notch.
    auto inward = [&](const Side& side, float width) {
        return corner.At(side.at) - RightOf(corner.WayAt(side.at)) * width + engine::Up * side.up;
    };
    const Vector3 begin = inward(sides[0], sides[0].width + EdgeSlope), end = inward(sides[2], sides[2].width);
    if (half < (SideWidth(street) + SideWidth(next)) / 2)
        for (const Vector3& tip : {inward(sides[1], half), inward(sides[1], KerbWidth), inward(sides[0], KerbWidth),
                                   inward(sides[2], KerbWidth)})
            if (glm::cross(end - begin, tip - begin).y > 0) meshes.Face({begin, end, tip}, ground);
}
}

void BuildJunction(const StreetNetwork& network, const Node& node, MeshTiles& meshes)
{
    std::vector<Vector3> edge;
    for (size_t i = 0; i < node.arms.size(); ++i)
    {
        const Street &street = network.StreetOf(node.arms[i]),
                     &next = network.StreetOf(node.arms[(i + 1) % node.arms.size()]);
        const Curve corner = network.CornerOf(node, i);
        edge.insert(edge.end(), corner.Points().begin(), corner.Points().end());
        AddCorner(corner, street, next, meshes);
    }
    AddRails(network, node, meshes);
    AddTraces(network, node, meshes);
    Vector3 middle(0);
    for (Vector3 point : edge) middle += point / static_cast<float>(edge.size());
    for (size_t i = 0; i < edge.size(); ++i)
    {
        std::vector<Outline> asphalt{{middle, edge[i], edge[(i + 1) % edge.size()]}};
        for (const Arm& arm : node.arms)
        {
            std::vector<Outline> rest;
            for (const Outline& each : asphalt)
                std::ranges::move(BesideStreet(each, arm, network.StreetOf(arm).Half()), std::back_inserter(rest));
            asphalt = std::move(rest);
        }
        for (const Outline& each : asphalt)
            for (size_t k = 1; k + 1 < each.size(); ++k) meshes.Face({each[0], each[k], each[k + 1]}, paints::Asphalt);
    }
}

float SideInCorner(const Curve& corner, const Street& street, const Street& next)
{
    const float room = glm::distance(corner.Points().front(), corner.Points().back()) / 2;
    return std::min((SideWidth(street) + SideWidth(next)) / 2, std::max(room, KerbWidth + 0.1f));
}

}
