#include "engine/render/culling_list.h"

#include "engine/core/moved_objects.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/model_shape.h"

namespace engine
{

void CullingList::Add(MeshRenderer& renderer)
{
    renderer.place = entries.size();
    entries.push_back({.renderer = &renderer});
    sights.push_back({.before = renderer.visible});
    MarkDirty(renderer);
}

void CullingList::Remove(const MeshRenderer& renderer)
{
    entries[renderer.place] = {};
    sights[renderer.place] = {};
    ++gone;
}

void CullingList::MarkDirty(const MeshRenderer& renderer)
{
    if (!std::exchange(entries[renderer.place].isDirty, true)) dirty.push_back(renderer.place);
}

void CullingList::MarkMoved()
{
    std::vector<Object*>& moved = MovedObjects::For(Mirror::Culling);
    for (const Object* object : moved)
        for (const auto& component : object->Components())
            if (auto* renderer = CastTo<MeshRenderer>(component.get()); renderer && renderer->IsRunning())
                MarkDirty(*renderer);
    moved.clear();
}

void CullingList::Refresh(CullingEntry& entry)
{
    entry.isDirty = false;
    const MeshRenderer& renderer = *entry.renderer;
    const Object& owner = renderer.Owner();
    const Matrix4 rows = glm::transpose(owner.WorldMatrix());
    entry.shape = renderer.Shape();
    entry.bounds = renderer.WorldBounds();
    entry.size = entry.shape ? glm::length(entry.bounds.extents) : 0;
    entry.castsShadow = renderer.castsShadow;
    entry.place = {rows[0], rows[1], rows[2]};
    entry.mirrored = glm::determinant(glm::mat3(rows)) < 0;
    entry.order = renderer.order;
    entry.copies = renderer.copies ? &renderer.copies->places : nullptr;
    if (entry.copies) entry.size = renderer.copies->size;
}

void CullingList::CloseUp()
{
    size_t kept = 0;
    for (size_t i = 0; i < entries.size(); ++i)
    {
        if (!entries[i].renderer) continue;
        entries[i].renderer->place = kept;
        sights[kept] = sights[i];
        entries[kept++] = entries[i];
    }
    entries.resize(kept);
    sights.resize(kept);
    groups.clear();
    gone = 0;
}

CullingList::Group CullingList::Around(size_t first)
{
    Group group{.isStale = false};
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
    MarkMoved();
    if (const unsigned changes = Model::AllChanges(); modelChanges != changes)
    {
        modelChanges = changes;
        for (const CullingEntry& entry : entries)
            if (entry.renderer) MarkDirty(*entry.renderer);
    }
    groups.resize((entries.size() + GroupSize - 1) / GroupSize);
    for (const size_t i : dirty)
    {
        if (!entries[i].renderer) continue;
        Refresh(entries[i]);
        groups[i / GroupSize].isStale = true;
    }
    dirty.clear();
    if (gone > GroupSize && gone * 4 > entries.size())
    {
        CloseUp();
        groups.resize((entries.size() + GroupSize - 1) / GroupSize);
    }
    for (size_t i = 0; i < groups.size(); ++i)
        if (groups[i].isStale) groups[i] = Around(i * GroupSize);
}

}
