// Collision shapes: made from what a collider says, and asked for ray casts, sphere casts and distances (the narrow phase).
#pragma once

#include "engine/physics/bullet.h"
#include "engine/physics/collider.h"
#include "engine/physics/mesh_shape.h"

#include <memory>

namespace engine::physics
{

enum class ShapeKind { None, Box, Sphere, Capsule, Mesh, FlatBox };
ShapeKind KindOf(const Collider& collider);

// What a shape is made from, besides the scale of its object.
struct ShapeSettings
{
    Vector3 center{0};
    Vector3 size{0}; // of a round one: its radius and its height
    MeshSource mesh;

    bool operator==(const ShapeSettings&) const = default;
};
ShapeSettings SettingsOf(const Collider& collider, ShapeKind kind);

// None for a collider without a form.
std::unique_ptr<btCollisionShape> MakeShape(ShapeKind kind, const ShapeSettings& settings, Vector3 scale);

struct RayHit
{
    btScalar fraction = 1; // of the way
    btVector3 normal{0, 0, 0};
};

// Whether the ray meets the shape nearer than `hit`, which then tells where. A ray that begins inside goes
// through.
bool RayMeets(const btCollisionShape& shape, const btTransform& place, const btVector3& from, const btVector3& to,
              RayHit& hit);
// The same for a sphere on its way. It passes what it overlaps from the beginning.
bool SphereMeets(const btCollisionShape& shape, const btTransform& place, const btVector3& from, const btVector3& to,
                 btScalar radius, RayHit& hit);

struct Nearest
{
    btScalar distance = BT_LARGE_FLOAT; // below 0 where the two overlap
    btVector3 point{0, 0, 0};           // on the other shape, unless they overlap
};
Nearest FindNearest(const btConvexShape& shape, const btTransform& place, const btCollisionShape& other,
                    const btTransform& otherPlace, btScalar farthest);
bool Overlap(const btCollisionShape& a, const btTransform& placeA, const btCollisionShape& b,
             const btTransform& placeB);

}
