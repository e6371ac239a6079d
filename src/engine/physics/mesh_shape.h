// Triangle meshes and convex hulls as collision shapes, made from models. Colliders that show the same part of a model share
// its triangles.
#pragma once

#include "engine/physics/bullet.h"

#include <memory>

namespace engine
{

class MeshCollider;
struct ModelShape;

namespace physics
{

// What a mesh collider is made from.
struct MeshSource
{
    const ModelShape* shape = nullptr; // none: it has no form
    unsigned version = 0;              // of its model; no two models share one
    bool convex = false;

    auto operator<=>(const MeshSource&) const = default;
};
MeshSource SourceOf(const MeshCollider& collider);

std::unique_ptr<btCollisionShape> MakeMeshShape(const MeshSource& source, Vector3 scale);

}
}
