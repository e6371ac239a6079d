// A line over the ground: the middle of a street, a lane, a pavement. Its corners lie a few metres apart, and distances
// along it are measured from its beginning, in metres.
#pragma once

#include "engine/core/math.h"

#include <vector>

namespace city
{

using engine::Vector2;
using engine::Vector3;

// To the right of a direction, level, with length 1.
inline Vector3 RightOf(Vector3 way) { return engine::Normalized({way.z, 0, -way.x}); }
inline Vector2 Flat(Vector3 point) { return {point.x, point.z}; }
// Degrees to the right of north, up to 180 either way.
inline float HeadingOf(Vector3 way) { return glm::degrees(std::atan2(way.x, way.z)); }

// Seen from above.
bool IsInside(const std::vector<Vector3>& outline, Vector3 point);

// A line of a plan, where the ground decides how high it lies: all of it at height 0.
class Curve Flattened(std::vector<Vector3> points);

class Curve
{
public:
    Curve() = default;
    explicit Curve(std::vector<Vector3> points); // what lies closer together than a centimetre counts once

    const std::vector<Vector3>& Points() const { return points; }
    float Length() const { return distances.empty() ? 0 : distances.back(); }
    float DistanceOf(size_t point) const { return distances[point]; }
    // Before its beginning and beyond its end it goes straight on.
    Vector3 At(float distance) const;
    // Where it leads there; level ground gives a level direction.
    Vector3 WayAt(float distance) const;

    Curve Part(float from, float to) const;
    Curve Reversed() const;
    // The same line, `right` metres to its right and at the same height.
    Curve Beside(float right) const;

    struct Nearest
    {
        float distance; // along it
        float apart;    // from the point, seen from above
        float right;    // how far the point lies to its right
    };
    Nearest NearestTo(Vector3 point) const;

private:
    size_t SegmentAt(float distance) const;

    std::vector<Vector3> points;
    std::vector<float> distances; // of each point
};

// Straight on from one place into another: the way through a junction.
Curve Bow(Vector3 from, Vector3 wayFrom, Vector3 to, Vector3 wayTo);

}
