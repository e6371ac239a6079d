#include "framework/display/position_helper.h"

#include "engine/physics/collider.h"
#include "engine/render/camera.h"

namespace framework::PositionHelper
{

using engine::Vector3;

Vector3 GetPositionOnPlane(Vector2 position, const Plane& plane)
{
    const Camera* camera = Camera::Main();
    if (!camera) return Vector3(0);
    const Ray ray = camera->ScreenRay(position);
    const float toward = glm::dot(ray.direction, plane.normal);
    if (Approximately(toward, 0)) return Vector3(0);
    const float distance = glm::dot(plane.point - ray.origin, plane.normal) / toward;
    return distance > 0 ? ray.origin + ray.direction * distance : Vector3(0);
}

Bounds GetBoundsFromColliders(const Object& object)
{
    Bounds all{Vector3(0), Vector3(0)};
    for (const Collider* collider : object.GetAllInChildren<Collider>())
    {
        const Bounds one = collider->WorldBounds();
        if (all.extents == Vector3(0))
        {
            all = one;
            continue;
        }
        const Vector3 low = glm::min(all.Min(), one.Min()), high = glm::max(all.Max(), one.Max());
        all = {(low + high) / 2.0f, (high - low) / 2.0f};
    }
    return all;
}

}
