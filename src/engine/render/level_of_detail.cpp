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

    Vector3 Extent(int cluster) const { return clusters[cluster].high - clusters[cluster].low; }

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

void ModelShape::JoinCorners(float size)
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
    const std::vector<Vertex> before = vertices;
    for (uint32_t i = 0; i < vertices.size(); ++i) vertices[i].position = clusters.Place(clusters.Of(i));
    KeepPosts(before, size);
}

// A post or a trunk would become a line, and what it carries would hang in the air.
void ModelShape::KeepPosts(const std::vector<Vertex>& before, float size)
{
    Clusters parts(before, bounds.center); // of corners that hang together
    for (size_t i = 0; i < indices.size(); ++i)
        if (i % 3 != 2) parts.Join(parts.Of(indices[i]), parts.Of(indices[i + 1]), std::numeric_limits<float>::max());
    struct Rest
    {
        float area = 0;                                                                           // as it was
        Vector3 low{std::numeric_limits<float>::max()}, high{-std::numeric_limits<float>::max()}; // of what is left
    };
    std::unordered_map<int, Rest> rests;
    for (size_t i = 0; i < indices.size(); i += 3)
    {
        const uint32_t a = indices[i], b = indices[i + 1], c = indices[i + 2];
        Rest& rest = rests[parts.Of(a)];
        const Vector3 first = before[a].position;
        rest.area += glm::length(glm::cross(before[b].position - first, before[c].position - first)) / 2;
        const Vector3 now[] = {vertices[a].position, vertices[b].position, vertices[c].position};
        if (now[0] == now[1] || now[1] == now[2] || now[2] == now[0]) continue;
        for (const Vector3& corner : now)
        {
            rest.low = glm::min(rest.low, corner);
            rest.high = glm::max(rest.high, corner);
        }
    }
    for (uint32_t i = 0; i < vertices.size(); ++i)
    {
        const int part = parts.Of(i);
        const Rest& rest = rests[part];
        const float length = glm::length(parts.Extent(part)),
                    left = rest.low.x > rest.high.x ? 0 : glm::distance(rest.low, rest.high);
        const float thickness = rest.area / 2 / length;
        if (thickness > size / 2 && thickness < length / 4 && left < length * 0.7f)
            vertices[i].position = before[i].position;
    }
}

// Without the triangles that have become lines or points, and without the vertices that nothing uses.
void ModelShape::CloseUp()
{
    std::vector<uint32_t> keptIndices, moved(vertices.size(), ~0u);
    std::vector<Vertex> keptVertices;
    for (Section& section : sections)
    {
        const auto first = static_cast<uint32_t>(keptIndices.size());
        for (uint32_t i = section.firstIndex; i < section.firstIndex + section.indexCount; i += 3)
        {
            auto at = [&](int corner) { return vertices[indices[i + corner]].position; };
            if (at(0) == at(1) || at(1) == at(2) || at(2) == at(0)) continue;
            for (int corner = 0; corner < 3; ++corner)
            {
                uint32_t& place = moved[indices[i + corner]];
                if (place == ~0u)
                {
                    place = static_cast<uint32_t>(keptVertices.size());
                    keptVertices.push_back(vertices[indices[i + corner]]);
                }
                keptIndices.push_back(place);
            }
        }
        section.firstIndex = first;
        section.indexCount = static_cast<uint32_t>(keptIndices.size()) - first;
    }
    vertices = std::move(keptVertices);
    indices = std::move(keptIndices);
}

std::unique_ptr<ModelShape> ModelShape::Simplified(float size) const
{
    auto plain = std::make_unique<ModelShape>();
    plain->sections = sections;
    plain->vertices = vertices;
    plain->indices = indices;
    plain->bounds = bounds;
    plain->foot = foot;
    const bool isFoliage = plain->ThinFoliage(size);
    plain->JoinCorners(isFoliage ? size * 2 : size); // a crown's exact form doesn't matter
    plain->CloseUp();
    plain->MergeFlatAreas(std::min(0.1f + size / 2, 0.4f));
    plain->CloseUp();
    return plain;
}

const ModelShape& ModelShape::LevelOfDetail(float size) const
{
    constexpr float Sizes[] = {0.05f, 0.12f, 0.3f, 0.8f}; // metres
    if (far && size >= Sizes[1]) return *far;
    const ModelShape* best = this;
    for (size_t i = 0; i < std::size(Sizes) && Sizes[i] <= size; ++i)
    {
        if (i == simplified.size())
        {
            simplified.push_back(Simplified(Sizes[i]));
            // Not worth a mesh of its own.
            if (simplified[i]->indices.size() * 4 > best->indices.size() * 3) simplified[i] = nullptr;
        }
        if (simplified[i]) best = simplified[i].get();
    }
    return *best;
}

}
