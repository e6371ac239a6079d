// Level of detail: fewer triangles for what is far away, corners that lie close together along the surface become one.
#include "engine/render/model_shape.h"

#include <glm/gtx/hash.hpp>

namespace engine
{

namespace
{
class Clusters
{
public:
    Clusters(const std::vector<Vertex>& vertices, Vector3 middle) : middle(middle), places(vertices.size())
    {
        // Corners at the same place belong together, whatever their normals and colours.
        std::unordered_map<glm::ivec3, int> known;
        for (size_t i = 0; i < vertices.size(); ++i)
        {
            const Vector3 at = vertices[i].position;
            const auto [found, isNew] = known.emplace(glm::ivec3(glm::round(at * 2000.0f)), clusters.size());
            if (isNew) clusters.push_back({static_cast<int>(clusters.size()), at, at, at});
            places[i] = found->second;
        }
    }

    int Of(uint32_t vertex) { return Root(places[vertex]); }
    // The outermost of its corners: what stands out a little from a wall must not sink into it.
    Vector3 Place(int cluster) const { return clusters[cluster].place; }

    // Unless that makes it larger than `size`.
    void Join(int a, int b, float size)
    {
        a = Root(a);
        b = Root(b);
        if (a == b) return;
        Cluster &into = clusters[a], &from = clusters[b];
        const Vector3 low = glm::min(into.low, from.low), high = glm::max(into.high, from.high);
        if (const Vector3 both = high - low; std::max({both.x, both.y, both.z}) > size) return;
        const bool isFarther = glm::distance(from.place, middle) > glm::distance(into.place, middle);
        into = {a, low, high, isFarther ? from.place : into.place};
        from.parent = a;
    }

private:
    struct Cluster
    {
        int parent;
        Vector3 low, high, place;
    };
    int Root(int i)
    {
        while (clusters[i].parent != i) i = clusters[i].parent = clusters[clusters[i].parent].parent;
        return i;
    }

    Vector3 middle;
    std::vector<int> places; // of each vertex
    std::vector<Cluster> clusters;
};
}

std::unique_ptr<ModelShape> ModelShape::Simplified(float size) const
{
    Clusters clusters(vertices, bounds.center);
    struct Edge
    {
        float length;
        int a, b;
    };
    std::vector<Edge> edges;
    for (size_t i = 0; i < indices.size(); ++i)
    {
        const uint32_t a = indices[i], b = indices[i % 3 == 2 ? i - 2 : i + 1];
        const float length = glm::distance(vertices[a].position, vertices[b].position);
        if (length < size) edges.push_back({length, clusters.Of(a), clusters.Of(b)});
    }
    std::ranges::sort(edges, {}, &Edge::length);
    for (const Edge& edge : edges) clusters.Join(edge.a, edge.b, size);

    auto plain = std::make_unique<ModelShape>();
    plain->bounds = bounds;
    plain->foot = foot;
    std::vector<uint32_t> moved(vertices.size(), ~0u);
    for (const Section& section : sections)
    {
        const auto first = static_cast<uint32_t>(plain->indices.size());
        for (uint32_t i = section.firstIndex; i < section.firstIndex + section.indexCount; i += 3)
        {
            const int a = clusters.Of(indices[i]), b = clusters.Of(indices[i + 1]), c = clusters.Of(indices[i + 2]);
            if (a == b || b == c || c == a) continue;
            for (int corner = 0; corner < 3; ++corner)
            {
                const uint32_t from = indices[i + corner];
                if (moved[from] == ~0u)
                {
                    moved[from] = static_cast<uint32_t>(plain->vertices.size());
                    plain->vertices.push_back(vertices[from]);
                    plain->vertices.back().position = clusters.Place(clusters.Of(from));
                }
                plain->indices.push_back(moved[from]);
            }
        }
        plain->sections.push_back({section.material, first, static_cast<uint32_t>(plain->indices.size()) - first});
    }
    return plain;
}

const ModelShape& ModelShape::LevelOfDetail(float size) const
{
    constexpr float Sizes[] = {0.05f, 0.12f, 0.3f, 0.8f}; // metres
    const ModelShape* best = this;
    for (size_t i = 0; i < std::size(Sizes) && Sizes[i] <= size; ++i)
    {
        if (i == simplified.size())
        {
            simplified.push_back(best->Simplified(Sizes[i]));
            // Not worth a mesh of its own.
            if (simplified[i]->indices.size() * 4 > best->indices.size() * 3) simplified[i] = nullptr;
        }
        if (simplified[i]) best = simplified[i].get();
    }
    return *best;
}

}
