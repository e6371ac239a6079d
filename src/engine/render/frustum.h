// Frustum culling: what a camera can see of the world, the space between six planes.
#pragma once

#include "engine/core/math.h"

#include <array>

namespace engine
{

class Frustum
{
public:
    Frustum() = default; // without limits
    explicit Frustum(const Matrix4& viewProjection)
    {
        const Matrix4 rows = glm::transpose(viewProjection);
        for (int i = 0; i < 6; ++i) planes[count++] = i % 2 ? rows[3] - rows[i / 2] : rows[3] + rows[i / 2];
    }

    // Now and then true for a box beside a corner.
    bool Meets(const Bounds& box) const
    {
        for (int i = 0; i < count; ++i)
            if (Inside(planes[i], box) < -Reach(planes[i], box)) return false;
        return true;
    }

    // For what lies in the box: only the planes that cut through it.
    Frustum Within(const Bounds& box) const
    {
        Frustum within;
        for (int i = 0; i < count; ++i)
            if (Inside(planes[i], box) < Reach(planes[i], box)) within.planes[within.count++] = planes[i];
        return within;
    }

private:
    // How far the middle of the box is inside, and how far the box reaches from there.
    static float Inside(const Vector4& plane, const Bounds& box)
    {
        return glm::dot(Vector3(plane), box.center) + plane.w;
    }
    static float Reach(const Vector4& plane, const Bounds& box)
    {
        return glm::dot(glm::abs(Vector3(plane)), box.extents);
    }

    std::array<Vector4, 6> planes; // inside is positive
    int count = 0;
};

}
