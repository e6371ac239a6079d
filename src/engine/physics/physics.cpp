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
struct Visitor : btBroadphaseAabbCallback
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

// The way of a ray or a sphere, as it looks for the boxes of what it could meet.
class Way
{
public:
    Way(const btVector3& from, const btVector3& to, btScalar radius)
        : middle((from + to) / 2),
          half((to - from) / 2),
          size(half.absolute()),
          radius(radius, radius, radius),
          around(btDbvtVolume::FromCE(middle, size + this->radius))
    {
    }

    template <class F>
    void Search(const btDbvtNode* node, F&& found) const
    {
        if (!node || !Meets(node->volume)) return;
        if (node->isleaf()) return found(static_cast<const btBroadphaseProxy*>(node->data));
        __builtin_prefetch(node->childs[0]); // it waits for the other, and memory is slower than the search
        Search(node->childs[1], found);
        Search(node->childs[0], found);
    }

private:
    // Most ways follow a street, and with it an axis: the box around them tells of nearly all that is beside it.
    bool Meets(const btDbvtVolume& box) const
    {
        if (!Intersect(box, around)) return false;
        const btVector3 reach = box.Extents() + radius;
        const btVector3 across = half.cross(middle - box.Center()).absolute();
        return across.x() <= reach.y() * size.z() + reach.z() * size.y() + Rounding &&
               across.y() <= reach.z() * size.x() + reach.x() * size.z() + Rounding &&
               across.z() <= reach.x() * size.y() + reach.y() * size.x() + Rounding;
    }

    static constexpr btScalar Rounding = 1e-3f;
    btVector3 middle, half, size, radius;
    btDbvtVolume around;
};

// What a sphere meets on its way, or a ray where it has no radius; all of it or the nearest.
std::vector<Hit> Cast(Ray ray, float radius, float length, LayerMask layers, Triggers triggers, bool all)
{
    std::vector<Hit> hits;
    const Vector3 direction = Normalized(ray.direction);
    length = std::min(length, Horizon);
    const btVector3 from = ToBullet(ray.origin), to = ToBullet(ray.origin + direction * length);
    Way way(from, to, radius);
    RayHit nearest;
    Visitor visitor(layers, triggers, [&](Part& part) {
        RayHit hit = all ? RayHit() : nearest;
        const btTransform place = part.WorldPlace();
        if (!(radius > 0 ? SphereMeets(*part.shape, place, from, to, radius, hit)
                         : RayMeets(*part.shape, place, from, to, hit)))
            return;
        if (!all) hits.clear(), way = Way(from, from.lerp(to, hit.fraction), radius);
        nearest = hit;
        const float distance = hit.fraction * length;
        const Vector3 normal = FromBullet(hit.normal);
        hits.push_back({part.collider, ray.origin + direction * distance - normal * radius, normal, distance});
    });
    World::Get().Now();
    for (const btDbvt& tree : World::Get().Broadphase().m_sets)
        way.Search(tree.m_root, [&](const btBroadphaseProxy* proxy) { visitor.process(proxy); });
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
