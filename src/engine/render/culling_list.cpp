#include "engine/render/culling_list.h"

#include "engine/core/moved_objects.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/model_shape.h"

namespace engine
{

void CullingList::Add(MeshRenderer& renderer)
{
    renderer.place = entries.size();
    renderer.Owner().ListMoves(Mirror::Culling);
    boxes.emplace_back();
    entries.push_back({.renderer = &renderer});
    MarkDirty(renderer);
}

void CullingList::Remove(const MeshRenderer& renderer)
{
    boxes[renderer.place] = {};
    entries[renderer.place] = {};
    ++gone;
    ++changes;
}

const CullingBox& CullingList::BoxOf(const MeshRenderer& renderer) { return boxes[renderer.place]; }

void CullingList::MarkStale(const MeshRenderer& renderer, CullingEntry::Stale how)
{
    CullingEntry& entry = entries[renderer.place];
    if (entry.stale == CullingEntry::Stale::No) stale.push_back(renderer.place);
    entry.stale = std::max(entry.stale, how);
}

void CullingList::MarkMoved()
{
    std::vector<Object*>& moved = MovedObjects::For(Mirror::Culling);
    for (const Object* object : moved)
        for (const auto& component : object->Components())
            if (auto* renderer = CastTo<MeshRenderer>(component.get()); renderer && renderer->IsRunning())
                MarkStale(*renderer, CullingEntry::Stale::Moved);
    moved.clear();
}

void CullingList::Refresh(size_t i)
{
    CullingBox& box = boxes[i];
    CullingEntry& entry = entries[i];
    const Object& owner = entry.renderer->Owner();
    const Matrix4& place = owner.WorldMatrix();
    const bool hasChanged = std::exchange(entry.stale, CullingEntry::Stale::No) == CullingEntry::Stale::Changed;
    if (hasChanged) TakeLook(entry);
    const Matrix4 rows = glm::transpose(place);
    const CullingEntry::Place before = std::exchange(entry.place, {rows[0], rows[1], rows[2]});
    changes += hasChanged || before != entry.place; // some are put each frame to where they are
    entry.mirrored = glm::determinant(glm::mat3(rows)) < 0;
    box.layer = owner.layer;
    if (entry.copies)
    {
        box.bounds = entry.renderer->copies->bounds;
        box.size = entry.renderer->copies->size;
        return;
    }
    box.bounds = entry.shape ? Transformed(entry.shape->bounds, place) : Bounds{owner.Position(), Vector3(0)};
    box.size = glm::length(box.bounds.extents) * entry.detail;
}

void CullingList::TakeLook(CullingEntry& entry)
{
    const MeshRenderer& renderer = *entry.renderer;
    const std::vector<Ref<Material>>& materials = renderer.materials;
    entry.shape = renderer.Shape();
    entry.copies = renderer.copies ? &renderer.copies->places : nullptr;
    entry.isPlain = materials.empty();
    entry.castsShadow = renderer.castsShadow;
    entry.order = renderer.order;
    entry.detail = renderer.detail;
}

void CullingList::CloseUp()
{
    size_t kept = 0;
    for (size_t i = 0; i < entries.size(); ++i)
    {
        if (!entries[i].renderer) continue;
        entries[i].renderer->place = kept;
        boxes[kept] = boxes[i];
        entries[kept++] = entries[i];
    }
    boxes.resize(kept);
    entries.resize(kept);
    groups.clear();
    gone = 0;
}

CullingList::Group CullingList::Around(size_t first)
{
    Group group{.isStale = false};
    Vector3 low(std::numeric_limits<float>::max()), high = -low;
    for (size_t i = first; i < std::min(first + GroupSize, entries.size()); ++i)
    {
        if (boxes[i].size == 0) continue;
        low = glm::min(low, boxes[i].bounds.Min());
        high = glm::max(high, boxes[i].bounds.Max());
        group.size = std::max(group.size, boxes[i].size);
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
    for (const size_t i : stale)
    {
        if (!entries[i].renderer) continue;
        Refresh(i);
        groups[i / GroupSize].isStale = true;
    }
    stale.clear();
    if (gone > GroupSize && gone * 4 > entries.size())
    {
        CloseUp();
        groups.resize((entries.size() + GroupSize - 1) / GroupSize);
    }
    for (size_t i = 0; i < groups.size(); ++i)
        if (groups[i].isStale) groups[i] = Around(i * GroupSize);
}

}
