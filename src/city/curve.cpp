#include "city/curve.h"

#include <algorithm>

namespace city
{

bool IsInside(const std::vector<Vector3>& outline, Vector3 point)
{
    bool inside = false;
    for (size_t i = 0, last = outline.size() - 1; i < outline.size(); last = i++)
    {
        const Vector3 a = outline[i], b = outline[last];
        if ((a.z > point.z) != (b.z > point.z) && point.x < (b.x - a.x) * (point.z - a.z) / (b.z - a.z) + a.x)
            inside = !inside;
    }
    return inside;
}

Curve Flattened(std::vector<Vector3> points)
{
    for (Vector3& point : points) point.y = 0;
    return Curve(std::move(points));
}

Curve::Curve(std::vector<Vector3> corners)
{
    for (Vector3 point : corners)
    {
        const float step = points.empty() ? 0 : glm::distance(points.back(), point);
        if (!points.empty() && step < 0.01f) continue;
        distances.push_back(Length() + step);
        points.push_back(point);
    }
}

size_t Curve::SegmentAt(float distance) const
{
    const auto next = std::ranges::upper_bound(distances, distance) - distances.begin();
    return std::clamp<ptrdiff_t>(next - 1, 0, std::max<ptrdiff_t>(std::ssize(points) - 2, 0));
}

Vector3 Curve::At(float distance) const
{
    if (points.size() < 2) return points.empty() ? Vector3(0) : points[0];
    const size_t i = SegmentAt(distance);
    return points[i] + (points[i + 1] - points[i]) * ((distance - distances[i]) / (distances[i + 1] - distances[i]));
}

Vector3 Curve::WayAt(float distance) const
{
    if (points.size() < 2) return engine::Forward;
    const size_t i = SegmentAt(distance);
    const Vector3 here = engine::Normalized(points[i + 1] - points[i]);
    // Between the middles of two pieces it turns evenly.
    const float middle = (distances[i] + distances[i + 1]) / 2;
    const size_t other = distance < middle ? (i == 0 ? i : i - 1) : std::min(i + 1, points.size() - 2);
    if (other == i) return here;
    const Vector3 there = engine::Normalized(points[other + 1] - points[other]);
    const float apart = std::abs((distances[other] + distances[other + 1]) / 2 - middle);
    return engine::Normalized(engine::Lerp(here, there, std::abs(distance - middle) / apart));
}

Curve Curve::Part(float from, float to) const
{
    std::vector<Vector3> part{At(from)};
    for (size_t i = 0; i < points.size(); ++i)
        if (distances[i] > from && distances[i] < to) part.push_back(points[i]);
    part.push_back(At(to));
    return Curve(std::move(part));
}

Curve Curve::Reversed() const { return Curve({points.rbegin(), points.rend()}); }

Curve Curve::Beside(float right) const
{
    std::vector<Vector3> moved;
    for (size_t i = 0; i < points.size(); ++i)
    {
        const Vector3 before = RightOf(points[i] - points[i == 0 ? 0 : i - 1]);
        const Vector3 after = RightOf(points[std::min(i + 1, points.size() - 1)] - points[i]);
        const Vector3 aside = engine::Normalized(before + after);
        // In a bend the corner lies a little farther out than the pieces that meet there.
        const float corner = std::max(glm::dot(aside, glm::dot(after, after) > 0 ? after : before), 0.5f);
        moved.push_back(points[i] + aside * (right / corner));
    }
    return Curve(std::move(moved));
}

Curve::Nearest Curve::NearestTo(Vector3 point) const
{
    if (points.size() < 2) return {0, std::numeric_limits<float>::max(), 0};
    size_t nearest = 0;
    float least = std::numeric_limits<float>::max(), at = 0;
    for (size_t i = 0; i + 1 < points.size(); ++i)
    {
        const Vector2 from = Flat(points[i]), way = Flat(points[i + 1]) - from, to = Flat(point) - from;
        const float share = engine::Clamp01(glm::dot(to, way) / glm::dot(way, way));
        const Vector2 apart = to - way * share;
        if (const float squared = glm::dot(apart, apart); squared < least) nearest = i, least = squared, at = share;
    }
    const Vector2 way = Flat(points[nearest + 1]) - Flat(points[nearest]), to = Flat(point) - Flat(points[nearest]);
    const float right = (to.x * way.y - to.y * way.x) / glm::length(way);
    return {distances[nearest] + (distances[nearest + 1] - distances[nearest]) * at, std::sqrt(least), right};
}

Curve Bow(Vector3 from, Vector3 wayFrom, Vector3 to, Vector3 wayTo)
{
    const float reach = glm::distance(from, to);
    const Vector3 a = from + wayFrom * (reach * 0.39f), b = to - wayTo * (reach * 0.39f); // nearly a circle
    const int steps = std::clamp(static_cast<int>(reach / 1.5f), 2, 16);
    constexpr float Straight = 0.1f; // metres at both ends, so that what comes beside it joins without a gap
    std::vector<Vector3> points{from, from + wayFrom * Straight};
    for (int i = 1; i < steps; ++i)
    {
        const float t = static_cast<float>(i) / static_cast<float>(steps), s = 1 - t;
        points.push_back(s * s * s * from + 3 * s * s * t * a + 3 * s * t * t * b + t * t * t * to);
    }
    points.push_back(to - wayTo * Straight);
    points.push_back(to);
    return Curve(std::move(points));
}

}
