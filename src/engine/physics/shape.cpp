/*
 * Turns colliders into Bullet shapes and answers ray, sphere and distance questions about them.
 * KindOf() picks the kind, SettingsOf() copies the collider's fields into a comparable value, and
 * MakeShape() builds from that value and the object's scale. The casts share one RayHit, whose
 * fraction is both the limit going in and the result coming out, so one hit passed along several
 * shapes ends as the nearest. Distances come from Bullet's GJK solver, triangle by triangle for
 * concave shapes, and Overlap() is a distance of 0 or less.
 */
#include "engine/physics/shape.h"

#include "engine/physics/flat.h"

#include <BulletCollision/CollisionShapes/btTriangleShape.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>

namespace engine::physics
{

ShapeKind KindOf(const Collider& collider)
{
    if (dynamic_cast<const BoxCollider*>(&collider)) return ShapeKind::Box;
    if (dynamic_cast<const SphereCollider*>(&collider)) return ShapeKind::Sphere;
    if (dynamic_cast<const CapsuleCollider*>(&collider)) return ShapeKind::Capsule;
    if (dynamic_cast<const MeshCollider*>(&collider)) return ShapeKind::Mesh;
    if (dynamic_cast<const BoxCollider2D*>(&collider)) return ShapeKind::FlatBox;
    return ShapeKind::None;
}

// The kind has to be the one KindOf() gave for this same collider, because the casts below are
// unchecked. None gives the default settings.
ShapeSettings SettingsOf(const Collider& collider, ShapeKind kind)
{
    switch (kind)
    {
    case ShapeKind::Box:
    {
        auto& box = static_cast<const BoxCollider&>(collider);
        return {box.center, box.size};
    }
    case ShapeKind::Sphere:
    {
        auto& sphere = static_cast<const SphereCollider&>(collider);
        return {sphere.center, Vector3(sphere.radius)};
    }
    case ShapeKind::Capsule:
    {
        auto& capsule = static_cast<const CapsuleCollider&>(collider);
        const float radius = capsule.radius, height = capsule.height;
        // The size holds no extents here: x is the radius, y the whole height with both caps, and
        // z is unused.
        return {capsule.center, {radius, height, 0}};
    }
    case ShapeKind::Mesh: return {.mesh = SourceOf(static_cast<const MeshCollider&>(collider))};
    case ShapeKind::FlatBox:
    {
        constexpr float Depth = 2000; // metres: all that may stand behind each other
        auto& box = static_cast<const BoxCollider2D&>(collider);
        return {Vector3(Vector2(box.offset), 0), Vector3(Vector2(box.area), Depth)};
    }
    case ShapeKind::None: break;
    }
    return {};
}

std::unique_ptr<btCollisionShape> MakeShape(ShapeKind kind, const ShapeSettings& settings, Vector3 scale)
{
    constexpr float Thinnest = 0.001f; // metres: Bullet needs some extent
    scale = glm::abs(scale);
    // A size of 0 becomes 0.001, and a box is held to that again after scaling, in case the scale
    // is 0. A box of (2, 0, 2) at scale 3 grows to (6, 0.003, 6), so its half extents are (3,
    // 0.0015, 3).
    const Vector3 size = glm::max(glm::abs(settings.size), Vector3(Thinnest));
    switch (kind)
    {
    case ShapeKind::Box:
    case ShapeKind::FlatBox:
        return std::make_unique<btBoxShape>(ToBullet(glm::max(size * scale, Vector3(Thinnest)) / 2.0f));
    case ShapeKind::Sphere:
        // Bullet's sphere can't be stretched, so the largest of the three scales sets its radius.
        return std::make_unique<btSphereShape>(size.x * std::max({scale.x, scale.y, scale.z, Thinnest}));
    case ShapeKind::Capsule:
    {
        const float radius = size.x * std::max({scale.x, scale.z, Thinnest});
        // Bullet wants the length between the centers of the caps, along y. Radius 0.5 and height
        // 2 leave 1; a height below two radii leaves 0, which is a sphere.
        return std::make_unique<btCapsuleShape>(radius, std::max(0.0f, size.y * scale.y - 2 * radius));
    }
    case ShapeKind::Mesh: return MakeMeshShape(settings.mesh, scale);
    case ShapeKind::None: break;
    }
    return nullptr;
}

namespace
{
// Where the ray enters the box, by the slabs between its faces.
bool RayMeetsBox(const btVector3& half, const btTransform& place, const btVector3& from, const btVector3& to,
                 RayHit& hit)
{
    const btVector3 start = place.invXform(from);
    // A direction is only turned, not shifted; the transpose of a rotation is its inverse.
    const btVector3 way = place.getBasis().transpose() * (to - from);
    // Starting from the hit so far makes a box that lies behind it fail the last test.
    btScalar enter = -1, leave = hit.fraction;
    int side = -1;
    for (int i = 0; i < 3; ++i)
    {
        if (way[i] == 0)
        {
            // A ray parallel to these two faces never crosses them: it misses if it starts outside
            // them, and otherwise this axis sets no limit. This also avoids a division by zero.
            if (btFabs(start[i]) > half[i]) return false;
            continue;
        }
        const btScalar near = ((way[i] > 0 ? -half[i] : half[i]) - start[i]) / way[i];
        const btScalar far = ((way[i] > 0 ? half[i] : -half[i]) - start[i]) / way[i];
        if (near > enter) enter = near, side = i;
        leave = btMin(leave, far);
    }
    // With half extents of 1, a ray along x from -3 to 3 enters at (-1 + 3) / 6 = 1/3 and leaves
    // at 2/3. From 0 to 6 it would enter at -1/6, so it began inside and there is no hit.
    if (side < 0 || enter < 0 || enter >= leave) return false;
    hit = {enter, place.getBasis().getColumn(side) * (way[side] > 0 ? -1 : 1)};
    return true;
}

// Keeps the nearest of what Bullet finds.
template <class Callback, class Result>
struct FirstOnly : Callback
{
    RayHit& hit;
    bool isHit = false;

    // Bullet skips what lies beyond this fraction, so a result that arrives is nearer than the hit
    // passed in.
    explicit FirstOnly(RayHit& hit) : hit(hit) { this->m_closestHitFraction = hit.fraction; }
    btScalar addSingleResult(Result& result, bool) override
    {
        isHit = true;
        hit = {result.m_hitFraction, result.m_hitNormalLocal};
        return this->m_closestHitFraction = hit.fraction;
    }
};

btTransform At(const btVector3& point) { return btTransform(btQuaternion::getIdentity(), point); }
}

bool RayMeets(const btCollisionShape& shape, const btTransform& place, const btVector3& from, const btVector3& to,
              RayHit& hit)
{
    if (shape.getShapeType() == BOX_SHAPE_PROXYTYPE)
        return RayMeetsBox(static_cast<const btBoxShape&>(shape).getHalfExtentsWithMargin(), place, from, to, hit);
    FirstOnly<btCollisionWorld::RayResultCallback, btCollisionWorld::LocalRayResult> first(hit);
    // There is no collision object to pass, which is fine as FirstOnly reads just the fraction and
    // the normal.
    btCollisionWorld::rayTestSingle(At(from), At(to), nullptr, &shape, place, first);
    return first.isHit;
}

bool SphereMeets(const btCollisionShape& shape, const btTransform& place, const btVector3& from, const btVector3& to,
                 btScalar radius, RayHit& hit)
{
    const btSphereShape sphere(radius);
    if (Overlap(sphere, At(from), shape, place)) return false;
    FirstOnly<btCollisionWorld::ConvexResultCallback, btCollisionWorld::LocalConvexResult> first(hit);
    btCollisionWorld::objectQuerySingle(&sphere, At(from), At(to), nullptr, &shape, place, first, 0);
    return first.isHit;
}

namespace
{
Nearest NearestOfConvex(const btConvexShape& a, const btTransform& placeA, const btConvexShape& b,
                        const btTransform& placeB)
{
    btGjkEpaSolver2::sResults result;
    // The solver finds no distance where the cores themselves overlap. The -1 then only says that
    // they do; it isn't a depth.
    if (!btGjkEpaSolver2::Distance(&a, placeA, &b, placeB, placeB.getOrigin() - placeA.getOrigin(), result))
        return {-1, placeA.getOrigin()};
    // It measures between the cores of the shapes, within their margins.
    const btScalar marginB = b.getMargin();
    // Two spheres of radius 0.5 with centers 3 apart have points as cores, so 3 - 0.5 - 0.5 = 2.
    // The result drops below 0 where only the margins overlap. The normal points from b to a,
    // which moves the witness from b's core out to its surface.
    return {result.distance - a.getMargin() - marginB, result.witnesses[1] + result.normal * marginB};
}

struct NearestTriangle : btTriangleCallback
{
    const btConvexShape& shape;
    const btTransform& place;
    const btTransform& meshPlace;
    Nearest nearest;

    NearestTriangle(const btConvexShape& shape, const btTransform& place, const btTransform& meshPlace)
        : shape(shape), place(place), meshPlace(meshPlace)
    {
    }
    void processTriangle(btVector3* corners, int, int) override
    {
        // One overlapping triangle settles the answer, so the rest are passed over.
        if (nearest.distance <= 0) return;
        btTriangleShape triangle(corners[0], corners[1], corners[2]);
        // Without a margin the triangle is the bare surface, and only the convex shape's own
        // margin counts.
        triangle.setMargin(0);
        const Nearest found = NearestOfConvex(shape, place, triangle, meshPlace);
        if (found.distance < nearest.distance) nearest = found;
    }
};
}

Nearest FindNearest(const btConvexShape& shape, const btTransform& place, const btCollisionShape& other,
                    const btTransform& otherPlace, btScalar farthest)
{
    if (other.isConvex()) return NearestOfConvex(shape, place, static_cast<const btConvexShape&>(other), otherPlace);
    if (!other.isConcave()) return {};
    NearestTriangle nearest(shape, place, otherPlace);
    btVector3 low, high;
    shape.getAabb(otherPlace.inverseTimes(place), low, high);
    const btVector3 around(farthest, farthest, farthest);
    // Triangles are looked up in the mesh's own space, in the shape's box widened by `farthest` on
    // each side. Those outside are not measured, so the distance stays BT_LARGE_FLOAT if none is
    // near. For convex shapes `farthest` has no effect.
    static_cast<const btConcaveShape&>(other).processAllTriangles(&nearest, low - around, high + around);
    return nearest.nearest;
}

bool Overlap(const btCollisionShape& a, const btTransform& placeA, const btCollisionShape& b, const btTransform& placeB)
{
    if (a.isConvex()) return FindNearest(static_cast<const btConvexShape&>(a), placeA, b, placeB, 0).distance <= 0;
    // Only the first shape of FindNearest() must be convex, so the two change places once. Two
    // concave shapes never count as overlapping.
    return b.isConvex() && Overlap(b, placeB, a, placeA);
}

}
