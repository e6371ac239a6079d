// Points on planes, around pivots, and the room that an object takes.
#pragma once

#include "engine/core/math.h"
#include "engine/core/object.h"

namespace framework::PositionHelper
{

struct Plane
{
    Vector3 normal, point;
};
inline constexpr Plane XzPlane{{0, 1, 0}, {0, 0, 0}}; // the ground
inline constexpr Plane XyPlane{{0, 0, 1}, {0, 0, 0}};

// What the main camera sees at a point of the screen, in pixels, on the plane. Zero where it sees none of the
// plane.
Vector3 GetPositionOnPlane(Vector2 position, const Plane& plane);
inline Vector3 GetPositionOnXzPlane(Vector2 position, float y = 0)
{
    return GetPositionOnPlane(position, {XzPlane.normal, {0, y, 0}});
}

inline Vector3 RotatePointAroundPivot(Vector3 point, Vector3 pivot, Quaternion turn)
{
    return pivot + turn * (point - pivot);
}
inline Vector3 RotatePointAroundPivot(Vector3 point, Vector3 pivot, Vector3 angles)
{
    return RotatePointAroundPivot(point, pivot, FromEuler(angles));
}

// Around all active colliders of the object and what stands below it; of no size without any.
Bounds GetBoundsFromColliders(const Object& object);

}
