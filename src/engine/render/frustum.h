// Frustum culling: what a camera can see of the world, the space between six planes.
#pragma once

#include "engine/core/math.h"

#include <array>

namespace engine
{

class Frustum
{
public:
    Frustum() = default;
    explicit Frustum(const Matrix4& viewProjection)
    {
        const Matrix4 rows = glm::transpose(viewProjection);
        for (int i = 0; i < 6; ++i) planes[i] = i % 2 ? rows[3] - rows[i / 2] : rows[3] + rows[i / 2];
    }

    // Now and then true for a box beside a corner.
    bool Meets(const Bounds& box) const
    {
        for (const Vector4& plane : planes)
        {
            const Vector3 normal(plane);
            if (glm::dot(normal, box.center) + plane.w < -glm::dot(glm::abs(normal), box.extents)) return false;
        }
        return true;
    }

private:
    std::array<Vector4, 6> planes; // inside is positive
};

}
