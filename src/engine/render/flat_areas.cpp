// Level of detail: takes away the corners that a flat area, or a straight edge between two, does without.
#include "engine/render/model_shape.h"

#include <glm/gtx/hash.hpp>

namespace engine
{

namespace
{
// Thins a mesh by moving places onto their neighbours. A place is a position, where several
// vertices with different looks may lie; around knows the triangles at each. The constructor joins
// vertices that look alike, then numbers the places; Merge tries each place until none can go.
// Only the indices of the shape change: the vertices stay where they are, and a triangle that
// vanishes stays as three equal indices.
class FlatAreas
{
public:
    FlatAreas(ModelShape& shape, float likeness) : shape(shape), likeness(likeness), placeOf(shape.vertices.size())
    {
        std::unordered_map<Vector3, std::vector<uint32_t>> looks; // the different vertices at each place
        for (const ModelShape::Section& section : shape.sections)
        {
            looks.clear(); // sections share places, but no vertices
            for (uint32_t i = section.firstIndex; i < section.firstIndex + section.indexCount; ++i)
            {
                uint32_t& vertex = shape.indices[i];
                auto& here = looks[shape.vertices[vertex].position];
                auto alike = std::ranges::find_if(here, [&](uint32_t other) { return LookAlike(vertex, other); });
                // The first vertex seen with a look stands for those like it at that place;
                // otherwise tiny differences would make a border of an edge inside a flat area.
                vertex = alike == here.end() ? here.emplace_back(vertex) : *alike;
            }
        }
        std::unordered_map<Vector3, int> places;
        for (uint32_t i = 0; i < shape.indices.size(); ++i)
        {
            const uint32_t vertex = shape.indices[i];
            // A known position keeps its number, a new one gets the next: 0, 1, 2 and so on.
            placeOf[vertex] = places.emplace(shape.vertices[vertex].position, places.size()).first->second;
            around.resize(places.size());
            around[placeOf[vertex]].push_back(i / 3);
        }
    }

    void Merge()
    {
        // A place that goes can free a neighbour that was tried before, so passes repeat until one
        // changes nothing. Each success leaves a place without triangles for good, so this ends.
        for (bool changed = true; changed;)
        {
            changed = false;
            for (size_t place = 0; place < around.size(); ++place) changed |= Remove(static_cast<int>(place));
        }
    }

private:
    // From a place to a neighbour: the vertices at both ends, as each of its triangles has them.
    struct Edge
    {
        int to;
        // An inner edge has two triangles and thus two pairs; an open one has a single pair.
        std::vector<std::pair<uint32_t, uint32_t>> sides;

        // Where the surface ends, bends or changes its look.
        bool IsBorder() const { return sides.size() != 2 || sides[0] != sides[1]; }
    };

    const Vertex& At(uint32_t vertex) const { return shape.vertices[vertex]; }
    bool LookAlike(uint32_t a, uint32_t b) const
    {
        const Vertex &one = At(a), &other = At(b);
        return glm::dot(one.normal, other.normal) > 0.98f && HaveLikeColors(a, b) &&
               glm::distance(one.uv, other.uv) < 0.1f;
    }
    bool HaveLikeColors(uint32_t a, uint32_t b) const
    {
        const Vector4 difference = glm::abs(Vector4(At(a).color) - Vector4(At(b).color));
        // Strictly less, so with a likeness of 0 no place ever moves.
        return std::max({difference.r, difference.g, difference.b, difference.a}) < likeness;
    }
    Vector3 Normal(uint32_t a, uint32_t b, uint32_t c) const
    {
        return Normalized(glm::cross(At(b).position - At(a).position, At(c).position - At(a).position));
    }

    std::vector<Edge> EdgesFrom(int place) const
    {
        std::vector<Edge> edges;
        for (uint32_t triangle : around[place])
        {
            const uint32_t* corners = &shape.indices[triangle * 3];
            const uint32_t* here = std::find_if(corners, corners + 3, [&](uint32_t v) { return placeOf[v] == place; });
            for (int k = 0; k < 3; ++k)
            {
                if (&corners[k] == here) continue;
                auto edge = std::ranges::find(edges, placeOf[corners[k]], &Edge::to);
                if (edge == edges.end()) edge = edges.insert(edge, {placeOf[corners[k]], {}});
                edge->sides.emplace_back(*here, corners[k]);
            }
        }
        return edges;
    }

    // Moves the place to one of its neighbours, if that can't be seen.
    bool Remove(int place)
    {
        std::vector<Edge> edges = EdgesFrom(place);
        const auto inner = std::ranges::partition(edges, &Edge::IsBorder).begin();
        if (inner != edges.begin())
        {
            // A border may only lose a place that it runs straight through. With one border edge,
            // or three and more, the place is an end or a junction and must stay.
            if (inner - edges.begin() != 2) return false;
            const auto [here, one] = edges[0].sides[0];
            const Vector3 middle = At(here).position, a = At(one).position - middle,
                          b = At(edges[1].sides[0].second).position - middle;
            // The two directions must be opposite, within about a degree.
            if (glm::dot(Normalized(a), Normalized(b)) > -0.9999f) return false;
            // Only along the border, as a move inwards would dent it.
            edges.resize(2);
        }
        for (const Edge& edge : edges)
            if (CanFollow(place, edge))
            {
                Follow(place, edge);
                return true;
            }
        return false;
    }

    bool CanFollow(int place, const Edge& edge) const
    {
        for (const auto& [here, there] : edge.sides)
            if (!HaveLikeColors(here, there)) return false;
        for (uint32_t triangle : around[place])
        {
            const uint32_t* old = &shape.indices[triangle * 3];
            // It has both ends of the edge, so it collapses and needs no test.
            if (std::any_of(old, old + 3, [&](uint32_t v) { return placeOf[v] == edge.to; })) continue;
            std::array<uint32_t, 3> moved{old[0], old[1], old[2]};
            for (uint32_t& corner : moved)
                if (placeOf[corner] == place)
                {
                    auto side = std::ranges::find(edge.sides, corner, [](auto& side) { return side.first; });
                    // This look has no counterpart at the other end, so the corner would have no
                    // vertex to become.
                    if (side == edge.sides.end()) return false;
                    corner = side->second;
                }
            // Refuses a triangle that would tilt, and one that would flip over, where the product
            // is near -1.
            if (glm::dot(Normal(moved[0], moved[1], moved[2]), Normal(old[0], old[1], old[2])) < 0.9999f) return false;
        }
        return true;
    }

    // To be called only after CanFollow agreed, as the search for a side counts on finding one. Of
    // six triangles around an inner place, two collapse and four go over to the neighbour.
    void Follow(int place, const Edge& edge)
    {
        // Leaves the place empty, so that later passes find no edges there and pass it by.
        for (uint32_t triangle : std::exchange(around[place], {}))
        {
            uint32_t* corners = &shape.indices[triangle * 3];
            if (std::any_of(corners, corners + 3, [&](uint32_t v) { return placeOf[v] == edge.to; }))
            {
                for (int k = 0; k < 3; ++k)
                    if (placeOf[corners[k]] != place) std::erase(around[placeOf[corners[k]]], triangle);
                // Draws nothing, yet keeps its three indices, so that triangle numbers and the
                // sections' ranges stay right.
                std::fill_n(corners, 3, corners[0]);
                continue;
            }
            for (int k = 0; k < 3; ++k)
                if (placeOf[corners[k]] == place)
                    corners[k] = std::ranges::find(edge.sides, corners[k], [](auto& s) { return s.first; })->second;
            around[edge.to].push_back(triangle);
        }
    }

    ModelShape& shape;
    float likeness;                            // how far colours may differ that become one
    std::vector<int> placeOf;                  // of each vertex
    std::vector<std::vector<uint32_t>> around; // the triangles at each place
};
}

void ModelShape::MergeFlatAreas(float likeness) { FlatAreas(*this, likeness).Merge(); }

}
