#include "engine/physics/physics.h"

#include "engine/core/object.h"
#include "engine/physics/world.h"

#include <algorithm>

namespace engine::physics
{

namespace
{
constexpr float Horizon = 10000; // metres: what "Far" comes down to

// Calls visit for every collider that the mask and the triggers' choice let through.
template <class F>
struct Visitor : btBroadphaseRayCallback
{
    LayerMask layers;
    Triggers triggers;
    F visit;

    Visitor(LayerMask layers, Triggers triggers, F visit) : layers(layers), triggers(triggers), visit(visit) {}

    bool process(const btBroadphaseProxy* proxy) override
    {
        ForEachPart(*static_cast<btCollisionObject*>(proxy->m_clientObject), [&](Part& part) {
            if (layers.Has(part.Layer()) && (triggers == Triggers::Hit || !part.form.isTrigger)) visit(part);
        });
        return true;
    }
};

// What a sphere meets on its way, or a ray where it has no radius; all of it or the nearest.
std::vector<Hit> Cast(Ray ray, float radius, float length, LayerMask layers, Triggers triggers, bool all)
{
    std::vector<Hit> hits;
    const Vector3 direction = Normalized(ray.direction);
    length = std::min(length, Horizon);
    const btVector3 from = ToBullet(ray.origin), to = ToBullet(ray.origin + direction * length);
    RayHit nearest;
    Visitor visitor(layers, triggers, [&](Part& part) {
        RayHit hit = all ? RayHit() : nearest;
        const btTransform place = part.WorldPlace();
        if (!(radius > 0 ? SphereMeets(*part.shape, place, from, to, radius, hit)
                         : RayMeets(*part.shape, place, from, to, hit)))
            return;
        nearest = hit;
        if (!all) hits.clear();
        const float distance = hit.fraction * length;
        const Vector3 normal = FromBullet(hit.normal);
        hits.push_back({part.collider, ray.origin + direction * distance - normal * radius, normal, distance});
    });
    Aim(visitor, from, to);
    const btVector3 around(radius, radius, radius);
    World::Get().Now().getBroadphase()->rayTest(from, to, visitor, -around, around);
    std::ranges::stable_sort(hits, {}, &Hit::distance);
    return hits;
}

std::optional<Hit> First(const std::vector<Hit>& hits)
{
    return hits.empty() ? std::nullopt : std::optional(hits.front());
}
}

std::optional<Hit> Raycast(Ray ray, float length, LayerMask layers, Triggers triggers)
{
    return First(Cast(ray, 0, length, layers, triggers, false));
}

std::vector<Hit> RaycastAll(Ray ray, float length, LayerMask layers, Triggers triggers)
{
    return Cast(ray, 0, length, layers, triggers, true);
}

std::optional<Hit> SphereCast(Ray ray, float radius, float length, LayerMask layers, Triggers triggers)
{
    return First(Cast(ray, radius, length, layers, triggers, false));
}

std::vector<Hit> SphereCastAll(Ray ray, float radius, float length, LayerMask layers, Triggers triggers)
{
    return Cast(ray, radius, length, layers, triggers, true);
}

std::vector<Collider*> OverlapSphere(Vector3 center, float radius, LayerMask layers, Triggers triggers)
{
    std::vector<Collider*> found;
    const btSphereShape sphere(radius);
    const btTransform place(btQuaternion::getIdentity(), ToBullet(center));
    Visitor visitor(layers, triggers, [&](Part& part) {
        if (Overlap(sphere, place, *part.shape, part.WorldPlace())) found.push_back(&part.collider);
    });
    btVector3 low, high;
    sphere.getAabb(place, low, high);
    World::Get().Now().getBroadphase()->aabbTest(low, high, visitor);
    return found;
}

void SetGravity(Vector3 gravity) { World::Get().gravity = gravity; }

}
