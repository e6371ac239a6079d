#include "engine/render/mesh_batches.h"

#include "engine/render/color_space.h"
#include "engine/render/gl/gpu_texture.h"
#include "engine/render/gpu_mesh.h"
#include "engine/render/mesh_renderer.h"

#include <numeric>

namespace engine
{

namespace
{
const Material& Shown(const MeshRenderer& renderer, size_t section)
{
    static const Material plain;
    const Material* material = renderer.SharedMaterial(static_cast<int>(section));
    return material ? *material : plain;
}

bool IsBlended(const Material& material)
{
    return material.blend == Material::Blend::Transparent || material.blend == Material::Blend::Faded;
}

void AddLook(std::vector<Vector4>& looks, const Material& material, float night, float awake)
{
    looks.push_back(ToLight(material.color));
    looks.emplace_back(Vector3(ToLight(material.glow)) * (material.glowsAtNightOnly ? night : 1),
                       material.glowsThrough ? 0.25f : 1);
    looks.emplace_back(Clamp(material.roughness, 0.02f, 1.0f), Clamp01(material.metal), material.isOfHouse ? awake : 1,
                       0);
    looks.emplace_back(material.textureOffset, material.textureScale);
}
}

void MeshBatches::Clear(bool turned)
{
    used = 0;
    this->turned = turned;
}

MeshBatches::Batch& MeshBatches::Find(const CullingEntry& entry, const ModelShape& shape)
{
    const bool mirrored = entry.mirrored != turned;
    auto looksLike = [&](const Batch& batch) {
        if (batch.mirrored != mirrored) return false;
        if (batch.isPlain && entry.isPlain) return true;
        for (size_t i = 0; i < batch.materials.size(); ++i)
            if (batch.materials[i] != &Shown(*entry.renderer, i)) return false;
        return true;
    };
    // Other lists note their batches there too: what is noted counts only where it is true.
    size_t& newest = shape.newestBatch;
    const size_t before = newest < used && batches[newest].shape == &shape ? newest : None;
    for (size_t i = before; i != None; i = batches[i].next)
        if (looksLike(batches[i])) return batches[i];

    newest = used;
    if (used == batches.size()) batches.emplace_back();
    Batch& batch = batches[used++];
    batch.next = before;
    batch.shape = &shape;
    batch.mirrored = mirrored;
    batch.isPlain = entry.isPlain;
    batch.materials.clear();
    for (size_t i = 0; i < shape.sections.size(); ++i) batch.materials.push_back(&Shown(*entry.renderer, i));
    batch.shown.clear();
    batch.nearest = std::numeric_limits<float>::max();
    return batch;
}

void MeshBatches::Add(const CullingBox& box, const CullingEntry& entry, float distance, float detail)
{
    Batch& batch = Find(entry, entry.shape->LevelOfDetail(detail / entry.detail));
    batch.shown.push_back({&entry, distance});
    batch.nearest = std::min(batch.nearest, distance - box.size);
}

void MeshBatches::Send(float night, float awake)
{
    sent.clear();
    std::vector<Vector4> allLooks;
    for (size_t i = 0; i < used; ++i)
    {
        Batch& batch = batches[i];
        batch.firstCopy = static_cast<uint32_t>(sent.size());
        const auto firstLook = static_cast<float>(allLooks.size() / 4);
        for (size_t k = 0; k < batch.shown.size(); ++k)
        {
            constexpr size_t Ahead = 8; // memory is slower than this loop
            if (k + Ahead < batch.shown.size()) __builtin_prefetch(&batch.shown[k + Ahead].entry->place);
            const CullingEntry& entry = *batch.shown[k].entry;
            if (entry.copies)
                for (const CullingEntry::Place& place : *entry.copies) sent.push_back({place, firstLook});
            else
                sent.push_back({entry.place, firstLook});
        }
        batch.copies = static_cast<uint32_t>(sent.size()) - batch.firstCopy;
        for (const Material* material : batch.materials) AddLook(allLooks, *material, night, awake);
    }
    if (copies == 0) copies = gl::Buffer::Make();
    glBindBuffer(GL_ARRAY_BUFFER, copies);
    glBufferData(GL_ARRAY_BUFFER, sent.size() * sizeof(Copy), sent.data(), GL_STREAM_DRAW);
    gl::SendToTexture(looks, lookTexture, GL_RGBA32F, allLooks.data(), allLooks.size() * sizeof(Vector4));
    order.resize(used);
    std::iota(order.begin(), order.end(), 0);
    std::ranges::sort(order, {}, [&](int i) { return batches[i].nearest; });
}

// To the bound vertex array.
void MeshBatches::BindCopies(size_t first) const
{
    glBindBuffer(GL_ARRAY_BUFFER, copies);
    for (int row = 0; row < 3; ++row)
        gl::Attribute(5 + row, 4, GL_FLOAT, sizeof(Copy), first * sizeof(Copy) + row * sizeof(Vector4));
    gl::Attribute(8, 1, GL_FLOAT, sizeof(Copy), first * sizeof(Copy) + offsetof(Copy, firstLook));
    for (int attribute = 5; attribute < 9; ++attribute) glVertexAttribDivisor(attribute, 1);
}

JoinedDraws::State MeshBatches::StateOf(const Batch& batch, const Material& material)
{
    return {.program = SurfacePrograms::NeedsOf(material),
            .page = GpuMesh::Of(*batch.shape).page.get(),
            .texture = material.texture,
            .mirrored = batch.mirrored,
            .backsToo = material.doubleSided};
}

JoinedDraws::Part MeshBatches::PartOf(const Batch& batch, uint32_t firstIndex, uint32_t count)
{
    const GpuMesh& mesh = GpuMesh::Of(*batch.shape);
    return {count, batch.copies, mesh.firstIndex + firstIndex, mesh.firstVertex, batch.firstCopy};
}

void MeshBatches::DrawDepth(const gl::Program& solid, const gl::Program& cutout, bool backsToo, float farthest)
{
    draws.Clear();
    for (int i : order)
    {
        const Batch& batch = batches[i];
        if (batch.nearest > farthest) break;
        const auto& sections = batch.shape->sections;
        for (size_t first = 0, last; first < sections.size(); first = last)
        {
            const Material& material = *batch.materials[first];
            last = first + 1;
            const bool isCutout = material.blend == Material::Blend::Cutout;
            const bool throwsShadow = backsToo && material.blend == Material::Blend::Faded;
            if (IsBlended(material) && !throwsShadow) continue;
            // What lies side by side and is drawn alike goes in one go.
            uint32_t count = sections[first].indexCount;
            while (!isCutout && last < sections.size() && batch.materials[last]->blend == material.blend &&
                   (backsToo || batch.materials[last]->doubleSided == material.doubleSided))
                count += sections[last++].indexCount;
            if (count == 0) continue;
            JoinedDraws::State state = StateOf(batch, material);
            state.program = isCutout;
            if (!isCutout) state.texture = nullptr;
            if (backsToo) state.backsToo = true, state.mirrored = false;
            draws.Add(state, PartOf(batch, sections[first].firstIndex, count));
        }
    }
    BindLooks();
    draws.Draw(
        [&](const JoinedDraws::State& state) {
            (state.program ? cutout : solid).Use();
            if (state.program) gl::Bind(0, state.texture);
        },
        [&](size_t first) { BindCopies(first); });
}

void MeshBatches::BindLooks() const
{
    glActiveTexture(GL_TEXTURE0 + SurfacePrograms::LookUnit);
    glBindTexture(GL_TEXTURE_BUFFER, lookTexture);
}

void MeshBatches::DrawJoined(SurfacePrograms& programs, int needs)
{
    BindLooks();
    draws.Draw(
        [&](const JoinedDraws::State& state) {
            programs.For(state.program | needs).Use();
            gl::Bind(SurfacePrograms::PictureUnit, state.texture);
            glDepthMask(state.onlyDepth || !state.isBlended);
            const GLboolean hasColor = !state.onlyDepth;
            glColorMask(hasColor, hasColor, hasColor, hasColor);
        },
        [&](size_t first) { BindCopies(first); });
}

void MeshBatches::DrawOpaque(SurfacePrograms& programs, int needs)
{
    draws.Clear();
    for (int i : order)
    {
        const Batch& batch = batches[i];
        const auto& sections = batch.shape->sections;
        for (size_t first = 0, last; first < sections.size(); first = last)
        {
            last = first + 1;
            if (IsBlended(*batch.materials[first])) continue;
            const JoinedDraws::State state = StateOf(batch, *batch.materials[first]);
            uint32_t count = sections[first].indexCount;
            while (last < sections.size() && !IsBlended(*batch.materials[last]) &&
                   StateOf(batch, *batch.materials[last]) == state)
                count += sections[last++].indexCount;
            if (count > 0) draws.Add(state, PartOf(batch, sections[first].firstIndex, count));
        }
    }
    DrawJoined(programs, needs);
}

void MeshBatches::ListTransparent(std::vector<Transparent>& list) const
{
    for (int i : order)
        for (size_t section = 0; section < batches[i].materials.size(); ++section)
        {
            if (!IsBlended(*batches[i].materials[section])) continue;
            int copy = 0;
            for (const auto& [entry, distance] : batches[i].shown)
                for (size_t k = entry->copies ? entry->copies->size() : 1; k > 0; --k)
                    list.push_back({distance, i, static_cast<int>(section), copy++, entry->order});
        }
}

void MeshBatches::DrawTransparent(SurfacePrograms& programs, int needs, int fadedNeeds,
                                  std::span<const Transparent> surfaces)
{
    draws.Clear();
    for (const Transparent& surface : surfaces)
    {
        const Batch& batch = batches[surface.batch];
        const Material& material = *batch.materials[surface.section];
        const auto& drawn = batch.shape->sections[surface.section];
        if (drawn.indexCount == 0) continue;
        JoinedDraws::State state = StateOf(batch, material);
        JoinedDraws::Part part = PartOf(batch, drawn.firstIndex, drawn.indexCount);
        part.firstCopy += surface.copy;
        part.copies = 1;
        state.isBlended = true;
        state.onlyDepth = material.blend == Material::Blend::Faded; // its front first
        if (state.onlyDepth) state.program |= fadedNeeds;
        if (state.onlyDepth) draws.AddInOrder(state, part);
        state.onlyDepth = false;
        draws.AddInOrder(state, part);
    }
    DrawJoined(programs, needs);
}

}
