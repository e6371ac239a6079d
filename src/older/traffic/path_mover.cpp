/*
 * Makes a closed curve from the children of the path's object at the start, and then puts its
 * owner on it in each frame. The place is kept as a share of the whole length, so a change of the
 * time alters the speed without a jump.
 */
#include "older/traffic/path_mover.h"

#include "engine/core/field_types.h"
#include "engine/core/time.h"

using namespace engine;

SCENE_FIELDS(PathMover, path, time)
SCENE_OPERATIONS(PathMover, ChangeSpeed)
SCENE_NEEDS(PathMover, path)

// A smooth curve through all points, which lie a few metres apart afterwards.
void PathMover::OnStart()
{
    std::vector<Vector3> corners;
    for (const Object* corner : path->Owner().Children()) corners.push_back(corner->Position());
    const size_t count = corners.size();
    std::vector<Vector3> points;
    for (size_t i = 0; i < count; ++i)
    {
        // A Catmull-Rom piece from b to c, bent by the neighbours a and d. The remainders join the
        // last corner to the first.
        const Vector3 a = corners[(i + count - 1) % count], b = corners[i], c = corners[(i + 1) % count],
                      d = corners[(i + 2) % count];
        // Corners 7 apart give 3 steps, at t = 0, 1/3 and 2/3. The point c is left to the next
        // piece, so that it doesn't come twice.
        const int steps = std::max(static_cast<int>(glm::distance(b, c) / 2), 1);
        for (int k = 0; k < steps; ++k)
        {
            const float t = static_cast<float>(k) / static_cast<float>(steps);
            points.push_back(0.5f * (2.0f * b + (c - a) * t + (2.0f * a - 5.0f * b + 4.0f * c - d) * (t * t) +
                                     (3.0f * b - a - 3.0f * c + d) * (t * t * t)));
        }
    }
    if (!points.empty()) points.push_back(points.front());
    curve = city::Curve(std::move(points));
}

void PathMover::OnFrame()
{
    if (curve.Length() <= 0 || time <= 0) return;
    // With a time of 10, a frame of 0.02 seconds adds 0.002 of a round.
    way = Repeat(way + time::Delta() / time, 1);
    const float at = way * curve.Length();
    Owner().SetPlace(curve.At(at), LookRotation(curve.WayAt(at)));
}
