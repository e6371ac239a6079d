#include "engine/render/culling_list.h"

#include "engine/render/mesh_renderer.h"
#include "engine/render/model_shape.h"

namespace engine
{

void CullingList::Add(MeshRenderer& renderer)
{
    renderer.place = entries.size();
    entries.push_back({.visible = renderer.visible, .renderer = &renderer});
}

void CullingList::Remove(const MeshRenderer& renderer)
{
    entries[renderer.place] = {};
    ++gone;
}

// Whether its bounds have changed.
bool CullingList::UpdateEntry(CullingEntry& entry)
{
    const MeshRenderer& renderer = *entry.renderer;
    const Object& owner = renderer.Owner();
    const ModelShape* shape = renderer.Shape();
    entry.layer = owner.layer;
    entry.castsShadow = renderer.castsShadow;
    entry.isPlain = renderer.materials.empty();
    entry.order = renderer.order;
    if (entry.moves == owner.Moves() && entry.shape == shape && entry.version == renderer.known.version) return false;
    entry.shape = shape;
    entry.version = renderer.known.version;
    entry.moves = owner.Moves();
    entry.bounds = renderer.WorldBounds();
    entry.size = shape ? glm::length(entry.bounds.extents) : 0;
    const Matrix4 rows = glm::transpose(owner.WorldMatrix());
    entry.place = {rows[0], rows[1], rows[2]};
    entry.mirrored = glm::determinant(glm::mat3(rows)) < 0;
    return true;
}

CullingList::Group CullingList::Around(size_t first)
{
    Group group;
    Vector3 low(std::numeric_limits<float>::max()), high = -low;
    for (size_t i = first; i < std::min(first + GroupSize, entries.size()); ++i)
    {
        if (entries[i].size == 0) continue;
        low = glm::min(low, entries[i].bounds.Min());
        high = glm::max(high, entries[i].bounds.Max());
        group.size = std::max(group.size, entries[i].size);
    }
    if (group.size > 0) group.bounds = {(low + high) / 2.0f, (high - low) / 2.0f};
    return group;
}

void CullingList::Update()
{
    const bool closesUp = gone > GroupSize && gone * 4 > entries.size();
    if (closesUp)
    {
        std::erase_if(entries, [](const CullingEntry& entry) { return !entry.renderer; });
        for (size_t i = 0; i < entries.size(); ++i) entries[i].renderer->place = i;
        gone = 0;
    }
    groups.resize((entries.size() + GroupSize - 1) / GroupSize);
    for (size_t first = 0; first < entries.size(); first += GroupSize)
    {
        bool changed = closesUp;
        for (size_t i = first; i < std::min(first + GroupSize, entries.size()); ++i)
            if (entries[i].renderer) changed |= UpdateEntry(entries[i]);
        if (changed) groups[first / GroupSize] = Around(first);
    }
}

}
