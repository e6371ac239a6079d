// Level of detail: single leaves give way to fewer and larger ones.
#include "engine/render/model_shape.h"

#include <glm/gtx/hash.hpp>
#include <set>
#include <span>

namespace engine
{

// Leaves are pairs of triangles that touch nothing else. False where there are too few of them to be foliage.
bool ModelShape::ThinFoliage(float size)
{
    constexpr uint32_t Leaf = 6; // indices
    constexpr size_t Foliage = 40;
    std::unordered_map<Vector3, int> uses;
    for (uint32_t index : indices) ++uses[vertices[index].position];
    std::vector<uint32_t> leaves; // their first indices
    for (uint32_t i = 0; i + Leaf <= indices.size(); i += 3)
    {
        int touching = 0;
        for (uint32_t k = i; k < i + Leaf; ++k) touching += uses[vertices[indices[k]].position];
        if (touching != 1 + 1 + 4 * 2) continue; // two of its corners belong to both triangles
        leaves.push_back(i);
        i += 3;
    }
    if (leaves.size() < Foliage) return false;

    const Vector3 all = bounds.extents;
    const float wanted = std::min(size * 7, std::min({all.x, all.y, all.z}));
    float due = 0.5f;
    for (uint32_t first : leaves)
    {
        const auto corners = std::span(indices).subspan(first, Leaf);
        Vector3 low = vertices[corners[0]].position, high = low;
        for (uint32_t corner : corners)
        {
            low = glm::min(low, vertices[corner].position);
            high = glm::max(high, vertices[corner].position);
        }
        const float growth = std::max(1.0f, wanted / glm::distance(low, high));
        due += 1 / (growth * growth);
        const float scale = due < 1 ? 0 : growth; // one that goes becomes a point
        if (due >= 1) --due;
        const Vector3 middle = (low + high) / 2.0f;
        std::set<uint32_t> moved(corners.begin(), corners.end());
        for (uint32_t corner : moved) vertices[corner].position = middle + (vertices[corner].position - middle) * scale;
    }
    return true;
}

}
