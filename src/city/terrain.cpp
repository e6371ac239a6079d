/*
 * Answers, for a point seen from above, how high the hills raise the ground and how deep a river
 * has cut into it. The constructor rounds each river's corners into a middle line and puts a box
 * around it, with which RiverDepthAt passes over rivers that are too far away. HeightAt leaves
 * rivers out, so whoever wants the bed has to combine both.
 */
#include "city/terrain.h"

namespace city
{

namespace
{
constexpr float Bank = 9; // metres across
}

Terrain::Terrain(const Plan& plan) : hills(plan.hills)
{
    for (const River& river : plan.rivers)
    {
        Water& water = rivers.emplace_back(Rounded(river.points, 80, false), river.width, river.depth);
        water.low = water.high = Flat(water.middle.Points().front());
        for (const Vector3& point : water.middle.Points())
            water.low = glm::min(water.low, Flat(point)), water.high = glm::max(water.high, Flat(point));
        // The depth ends half a bank beyond the river's edge; a smaller box would cut the bank off
        // with a step.
        const float reach = (river.width + Bank) / 2;
        water.low -= reach, water.high += reach;
    }
}

float Terrain::HeightAt(Vector2 point) const
{
    float height = 0;
    for (const Hill& hill : hills)
    {
        const float away = glm::distance(point, Flat(hill.points[0])) / hill.radius;
        if (away < 1) height += hill.height * Smooth(1 - away);
    }
    return height;
}

float Terrain::RiverDepthAt(Vector2 point) const
{
    float depth = 0;
    for (const Water& river : rivers)
    {
        if (glm::any(glm::lessThan(point, river.low)) || glm::any(glm::greaterThan(point, river.high))) continue;
        const float beside = river.middle.NearestTo({point.x, 0, point.y}).apart - river.width / 2;
        // Half the depth at the edge, all of it 4.5 metres further in, none 4.5 metres outside.
        // Where rivers meet, the deeper one counts, not their sum.
        depth = std::max(depth, river.depth * Smooth(-beside / Bank + 0.5f));
    }
    return depth;
}

Curve Rounded(const std::vector<Vector3>& corners, float radius, bool isClosed)
{
    const auto count = std::ssize(corners) - (isClosed ? 1 : 0); // a ring names its first corner twice
    auto corner = [&](ptrdiff_t i) { return Flat(corners[(i + count) % count]); };
    std::vector<Vector3> points;
    auto add = [&](Vector2 point) { points.push_back({point.x, 0, point.y}); };
    for (ptrdiff_t i = 0; i < count; ++i)
    {
        const Vector2 here = corner(i);
        if (!isClosed && (i == 0 || i == count - 1))
        {
            add(here);
            continue;
        }
        const Vector2 back = corner(i - 1) - here, on = corner(i + 1) - here;
        const float room = std::min(glm::length(back), glm::length(on)) / 2;
        const Vector2 a = back / glm::length(back), b = on / glm::length(on);
        const float half = std::acos(glm::clamp(glm::dot(a, b), -1.0f, 1.0f)) / 2; // of the angle between the two
        const float turn = glm::pi<float>() - 2 * half;
        // Nearly straight: a + b would be close to zero, and the division by its length below
        // would fail.
        if (turn < 0.02f)
        {
            add(here);
            continue;
        }
        // A right angle with radius 80 and sides of 60 has room for 30, so reach and r shrink to
        // 29.4. The 2 percent keep the arcs of neighbouring corners apart.
        const float reach = std::min(radius / std::tan(half), room * 0.98f), r = reach * std::tan(half);
        const Vector2 middle = here + (a + b) / glm::length(a + b) * (r / std::sin(half));
        const Vector2 from = here + a * reach - middle;
        const float way = a.x * b.y - a.y * b.x > 0 ? -1.0f : 1.0f;
        // Steps of at most 0.13 radians and 8 metres: a quarter turn with radius 80 takes 16.
        const int steps = std::max(2, static_cast<int>(std::ceil(std::max(turn / 0.13f, turn * r / 8))));
        for (int k = 0; k <= steps; ++k)
        {
            const float angle = way * turn * static_cast<float>(k) / static_cast<float>(steps);
            add(middle + Vector2(from.x * std::cos(angle) - from.y * std::sin(angle),
                                 from.x * std::sin(angle) + from.y * std::cos(angle)));
        }
    }
    if (isClosed) points.push_back(points.front());
    return Curve(std::move(points));
}

}
