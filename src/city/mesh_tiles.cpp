#include "city/mesh_tiles.h"

#include "engine/core/workers.h"
#include "engine/render/model_shape.h"

namespace city
{

namespace
{
constexpr float PictureSizes[] = {5, 1, 2, 4, 5, 1, 5, 2}; // metres
static_assert(std::size(PictureSizes) == StuffCount);

Vector2 PictureAt(Vector3 point, Vector3 normal, float size)
{
    const Vector3 way = glm::abs(normal);
    if (way.y >= way.x && way.y >= way.z) return Vector2(point.x, point.z) / size;
    return (way.x > way.z ? Vector2(point.z, -point.y) : Vector2(point.x, -point.y)) / size;
}
}

void MeshTiles::Face(std::initializer_list<Vector3> corners, const Paint& paint, std::initializer_list<Vector3> normals)
{
    const Vector3* p = corners.begin();
    Vector3 middle(0), normal(0);
    for (size_t i = 0; i < corners.size(); ++i)
    {
        middle += p[i] / static_cast<float>(corners.size());
        normal += glm::cross(p[i] - p[0], p[(i + 1) % corners.size()] - p[0]);
    }
    if (glm::dot(normal, normal) < 1e-10f) return;
    normal = engine::Normalized(normal);
    const std::pair<int, int> place(std::floor(middle.x / size), std::floor(middle.z / size));
    engine::Mesh& mesh = tiles[place].meshes[static_cast<int>(paint.stuff)];
    const auto first = static_cast<uint32_t>(mesh.vertices.size());
    for (size_t i = 0; i < corners.size(); ++i)
        mesh.vertices.push_back({p[i], normals.size() > i ? normals.begin()[i] : normal,
                                 PictureAt(p[i], normal, PictureSizes[static_cast<int>(paint.stuff)]), paint.color});
    for (uint32_t i = 1; i + 1 < corners.size(); ++i)
        for (const uint32_t corner : {0u, i, i + 1}) mesh.indices.push_back(first + corner);
}

void MeshTiles::Sweep(const Curve& line, float from, float to, Rim a, Rim b, const Paint& paint)
{
    Sweep(line, from, to, a, b, a, b, paint);
}

void MeshTiles::Sweep(const Curve& line, float from, float to, Rim a, Rim b, Rim aEnd, Rim bEnd, const Paint& paint)
{
    Vector3 lastA, lastB;
    bool isFirst = true;
    auto add = [&](float at) {
        const Vector3 middle = line.At(at), aside = RightOf(line.WayAt(at));
        const float t = (at - from) / (to - from);
        const Vector3 nextA =
            middle + aside * std::lerp(a.right, aEnd.right, t) + engine::Up * std::lerp(a.up, aEnd.up, t);
        const Vector3 nextB =
            middle + aside * std::lerp(b.right, bEnd.right, t) + engine::Up * std::lerp(b.up, bEnd.up, t);
        if (!isFirst) Face({lastA, nextA, nextB, lastB}, paint);
        lastA = nextA, lastB = nextB, isFirst = false;
    };
    if (to - from < 0.01f) return;
    add(from);
    for (size_t i = 0; i < line.Points().size(); ++i)
        if (const float at = line.DistanceOf(i); at > from + 0.01f && at < to - 0.01f) add(at);
    add(to);
}

void MeshTiles::Box(Vector3 middle, Vector3 ahead, Vector3 size, const Paint& paint)
{
    const Vector3 z = ahead * (size.z / 2), x = RightOf(ahead) * (size.x / 2), y = engine::Up * (size.y / 2);
    const Vector3 axes[] = {x, y, z};
    for (int side = 0; side < 6; ++side)
    {
        const Vector3 out = axes[side / 2] * (side % 2 ? 1.0f : -1.0f);
        const Vector3 u = axes[(side / 2 + 1) % 3], v = axes[(side / 2 + 2) % 3] * (side % 2 ? 1.0f : -1.0f);
        Face({middle + out - u - v, middle + out + u - v, middle + out + u + v, middle + out - u + v}, paint);
    }
}

namespace
{
std::unique_ptr<engine::Model> MakeModel(std::vector<engine::Mesh> meshes)
{
    auto model = std::make_unique<engine::Model>();
    model->materials.resize(StuffCount);
    model->parts.emplace_back().meshes = std::move(meshes);
    model->Changed();
    return model;
}

// The same surface with as few triangles as it needs.
std::unique_ptr<engine::Model> Merged(const engine::Model& model)
{
    constexpr float Finest = 0.05f; // metres
    const engine::ModelShape& shape = model.ShapeOf("").LevelOfDetail(Finest);
    std::vector<engine::Mesh> meshes;
    for (const engine::ModelShape::Section& section : shape.sections)
    {
        engine::Mesh& mesh = meshes.emplace_back();
        mesh.material = section.material;
        std::unordered_map<uint32_t, uint32_t> places;
        for (uint32_t i = section.firstIndex; i < section.firstIndex + section.indexCount; ++i)
        {
            const uint32_t vertex = shape.indices[i];
            const auto [place, isNew] = places.emplace(vertex, mesh.vertices.size());
            if (isNew) mesh.vertices.push_back(shape.vertices[vertex]);
            mesh.indices.push_back(place->second);
        }
    }
    return MakeModel(std::move(meshes));
}
}

std::vector<std::unique_ptr<engine::Model>> MeshTiles::Finish(bool merge)
{
    std::vector<std::vector<engine::Mesh>> all;
    for (auto& [place, tile] : tiles)
    {
        std::vector<engine::Mesh>& meshes = all.emplace_back();
        for (int i = 0; i < StuffCount; ++i)
        {
            if (tile.meshes[i].indices.empty()) continue;
            tile.meshes[i].material = i;
            meshes.push_back(std::move(tile.meshes[i]));
        }
    }
    tiles.clear();

    std::vector<std::unique_ptr<engine::Model>> models(all.size());
    engine::ShareAmongThreads(all.size(), [&](size_t i) {
        models[i] = MakeModel(std::move(all[i]));
        if (merge) models[i] = Merged(*models[i]);
        constexpr float Coarsest = 0.8f;
        models[i]->ShapeOf("").LevelOfDetail(Coarsest); // and all finer ones: none is made during the drive
    });
    return models;
}

}
