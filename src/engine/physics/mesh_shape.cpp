/*
 * Builds Bullet shapes from a model's vertices, either as a convex hull or as a triangle mesh.
 * SourceOf picks the model part, and MakeMeshShape turns it into a shape at a given scale.
 * Triangle data is costly to sort, so TrianglesOf shares it among shapes of equal source and scale
 * for as long as one of them holds it; hulls are made afresh for each call.
 */
#include "engine/physics/mesh_shape.h"

#include "engine/physics/physics.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/model_shape.h"

#include <BulletCollision/CollisionShapes/btShapeHull.h>
#include <mutex>

namespace engine::physics
{

namespace
{
constexpr btScalar Skin = 0.005f; // metres that bodies keep from a triangle

// Keeps copies, so that the model may go before the colliders.
struct Triangles
{
    std::vector<Vector3> points;
    std::vector<uint32_t> corners;
    btTriangleIndexVertexArray mesh;
    std::unique_ptr<btBvhTriangleMeshShape> sorted; // owns the tree of boxes that all shapes search

    Triangles(const ModelShape& model, Vector3 scale) : corners(model.indices)
    {
        for (const Vertex& vertex : model.vertices) points.push_back(vertex.position * scale);
        // Bullet copies only this description, not the arrays. `corners` and `points` must
        // therefore keep their size and place from here on, and the struct must not be copied or
        // moved.
        btIndexedMesh part;
        part.m_numTriangles = static_cast<int>(corners.size() / 3);
        part.m_triangleIndexBase = reinterpret_cast<const unsigned char*>(corners.data());
        part.m_triangleIndexStride = 3 * sizeof(uint32_t);
        part.m_numVertices = static_cast<int>(points.size());
        part.m_vertexBase = reinterpret_cast<const unsigned char*>(points.data());
        part.m_vertexStride = sizeof(Vector3);
        mesh.addIndexedMesh(part);
        sorted = std::make_unique<btBvhTriangleMeshShape>(&mesh, true);
        mesh.setPremadeAabb(sorted->getLocalAabbMin(), sorted->getLocalAabbMax()); // else each shape looks for it again
    }
};

struct MeshShape : btBvhTriangleMeshShape
{
    std::shared_ptr<Triangles> triangles;

    // The base is built before the member takes over `shared`, so reading the mesh from it here is
    // still valid. The last argument stops Bullet from building a tree of its own; the shared one
    // is set below.
    explicit MeshShape(std::shared_ptr<Triangles> shared)
        : btBvhTriangleMeshShape(&shared->mesh, true, false), triangles(std::move(shared))
    {
        setOptimizedBvh(triangles->sorted->getOptimizedBvh());
        setMargin(Skin);
    }
};

std::shared_ptr<Triangles> TrianglesOf(const MeshSource& source, Vector3 scale)
{
    using Key = std::tuple<MeshSource, float, float, float>;
    static std::mutex oneAtATime;
    // Weak, so that the table keeps nothing alive: the triangles go with their last holder, and
    // the next call drops the dead entry.
    static std::map<Key, std::weak_ptr<Triangles>> known;
    const Key key{source, scale.x, scale.y, scale.z};
    {
        const std::lock_guard lock(oneAtATime);
        std::erase_if(known, [](const auto& entry) { return entry.second.expired(); });
        if (const auto found = known.find(key); found != known.end())
            if (auto triangles = found->second.lock()) return triangles;
    }
    // Two threads that miss at the same time each build a set. Both sets work, and the later one
    // stays in the table.
    auto triangles = std::make_shared<Triangles>(*source.shape, scale); // others needn't wait for it
    const std::lock_guard lock(oneAtATime);
    known[key] = triangles;
    return triangles;
}

std::unique_ptr<btCollisionShape> MakeHull(const ModelShape& model, Vector3 scale)
{
    btConvexHullShape all;
    for (const Vertex& vertex : model.vertices) all.addPoint(ToBullet(vertex.position * scale), false);
    // Corners are picked with the margin included, so it is zero here; otherwise the skin would be
    // added to the hull twice.
    all.setMargin(0);
    all.recalcLocalAabb();
    btShapeHull few(&all); // Bullet's own choice of the corners that matter
    few.buildHull(0);
    auto hull = std::make_unique<btConvexHullShape>(&few.getVertexPointer()->x(), few.numVertices());
    hull->setMargin(Skin);
    return hull;
}
}

// While the caller holds the result, colliders that use this part unscaled find its triangles
// ready in the table.
std::shared_ptr<const void> SortTriangles(const Model& model)
{
    const ModelShape& shape = model.ShapeOf("");
    return shape.indices.empty() ? nullptr : TrianglesOf({&shape, model.Version()}, Vector3(1));
}

MeshSource SourceOf(const MeshCollider& collider)
{
    // The collider's own model comes first; the renderer is asked only when there is none.
    const auto* renderer = collider.model ? nullptr : collider.Get<MeshRenderer>();
    const Model* model = renderer ? renderer->model : collider.model;
    if (!model) return {};
    return {renderer ? renderer->Shape() : &model->ShapeOf(""), model->Version(), collider.convex};
}

std::unique_ptr<btCollisionShape> MakeMeshShape(const MeshSource& source, Vector3 scale)
{
    if (!source.shape || source.shape->indices.empty()) return nullptr;
    if (source.convex) return MakeHull(*source.shape, scale);
    std::shared_ptr<Triangles> triangles = TrianglesOf(source, scale);
    return std::make_unique<MeshShape>(std::move(triangles));
}

}
