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

void DrawSection(uint32_t firstIndex, uint32_t count, size_t copies)
{
    if (count == 0) return;
    glDrawElementsInstanced(GL_TRIANGLES, static_cast<GLsizei>(count), GL_UNSIGNED_INT,
                            reinterpret_cast<const void*>(size_t(firstIndex) * 4), static_cast<GLsizei>(copies));
}

bool IsBlended(const Material& material)
{
    return material.blend == Material::Blend::Transparent || material.blend == Material::Blend::Faded;
}

Vector4 TextureArea(const Material& material) { return {material.textureOffset, material.textureScale}; }
}

void MeshBatches::Clear()
{
    used = 0;
    byShape.clear();
}

MeshBatches::Batch& MeshBatches::Find(const CullingEntry& entry, const ModelShape& shape)
{
    const MeshRenderer& renderer = *entry.renderer;
    const bool isPlain = renderer.materials.empty(); // shows those of its model
    auto looksLike = [&](const Batch& batch) {
        if (batch.mirrored != entry.mirrored) return false;
        if (batch.isPlain && isPlain) return true;
        for (size_t i = 0; i < batch.materials.size(); ++i)
            if (batch.materials[i] != &Shown(renderer, i)) return false;
        return true;
    };
    auto [first, last] = byShape.equal_range(&shape);
    for (auto it = first; it != last; ++it)
        if (looksLike(batches[it->second])) return batches[it->second];

    byShape.emplace(&shape, used);
    if (used == batches.size()) batches.emplace_back();
    Batch& batch = batches[used++];
    batch.shape = &shape;
    batch.mirrored = entry.mirrored;
    batch.isPlain = isPlain;
    batch.materials.clear();
    for (size_t i = 0; i < shape.sections.size(); ++i) batch.materials.push_back(&Shown(renderer, i));
    batch.places.clear();
    batch.depths.clear();
    batch.nearest = std::numeric_limits<float>::max();
    return batch;
}

void MeshBatches::Add(const CullingEntry& entry, float distance, float detail)
{
    Batch& batch = Find(entry, entry.shape->LevelOfDetail(detail));
    batch.places.push_back(entry.place);
    batch.depths.push_back({distance, entry.order});
    batch.nearest = std::min(batch.nearest, distance - entry.size);
}

void MeshBatches::Send()
{
    std::vector<CullingEntry::Place> all;
    for (size_t i = 0; i < used; ++i)
    {
        batches[i].firstPlace = all.size();
        all.insert(all.end(), batches[i].places.begin(), batches[i].places.end());
    }
    if (places == 0) places = gl::Buffer::Make();
    glBindBuffer(GL_ARRAY_BUFFER, places);
    glBufferData(GL_ARRAY_BUFFER, all.size() * sizeof(CullingEntry::Place), all.data(), GL_STREAM_DRAW);
    order.resize(used);
    std::iota(order.begin(), order.end(), 0);
    std::ranges::sort(order, {}, [&](int i) { return batches[i].nearest; });
}

void MeshBatches::Bind(const Batch& batch, size_t copy) const
{
    glBindVertexArray(GpuMesh::Of(*batch.shape).layout);
    glFrontFace(batch.mirrored ? GL_CCW : GL_CW); // seen from outside; the axes are left-handed
    glBindBuffer(GL_ARRAY_BUFFER, places);
    for (int row = 0; row < 3; ++row)
        gl::Attribute(4 + row, 4, GL_FLOAT, sizeof(CullingEntry::Place),
                      (batch.firstPlace + copy) * sizeof(CullingEntry::Place) + row * sizeof(Vector4));
}

void MeshBatches::DrawDepth(const gl::Program& solid, const gl::Program& cutout, bool backsToo, float farthest) const
{
    solid.Use();
    for (int i : order)
    {
        const Batch& batch = batches[i];
        if (batch.nearest > farthest) break;
        Bind(batch);
        const auto& sections = batch.shape->sections;
        for (size_t first = 0, last; first < sections.size(); first = last)
        {
            const Material& material = *batch.materials[first];
            last = first + 1;
            const bool throwsShadow = backsToo && material.blend == Material::Blend::Faded;
            if (material.blend != Material::Blend::Opaque && !throwsShadow) continue;
            // What lies side by side and is drawn alike goes in one go.
            uint32_t count = sections[first].indexCount;
            while (last < sections.size() && batch.materials[last]->blend == material.blend &&
                   (backsToo || batch.materials[last]->doubleSided == material.doubleSided))
                count += sections[last++].indexCount;
            backsToo || material.doubleSided ? glDisable(GL_CULL_FACE) : glEnable(GL_CULL_FACE);
            DrawSection(sections[first].firstIndex, count, batch.places.size());
        }
    }
    cutout.Use();
    for (int i : order)
        for (size_t section = 0; section < batches[i].materials.size() && batches[i].nearest <= farthest; ++section)
        {
            const Material& material = *batches[i].materials[section];
            if (material.blend != Material::Blend::Cutout) continue;
            Bind(batches[i]);
            gl::Bind(0, material.texture);
            cutout.Set("textureArea", TextureArea(material));
            backsToo || material.doubleSided ? glDisable(GL_CULL_FACE) : glEnable(GL_CULL_FACE);
            const auto& drawn = batches[i].shape->sections[section];
            DrawSection(drawn.firstIndex, drawn.indexCount, batches[i].places.size());
        }
}

void MeshBatches::SetLook(const gl::Program& program, const Material& material, float night)
{
    gl::Bind(0, material.texture);
    program.Set("tint", ToLight(material.color));
    program.Set("glowing", Vector4(Vector3(ToLight(material.glow)) * (material.glowsAtNightOnly ? night : 1),
                                   material.glowsThrough ? 0.25f : 1));
    program.Set("finish", Vector2(Clamp(material.roughness, 0.02f, 1.0f), Clamp01(material.metal)));
    program.Set("textureArea", TextureArea(material));
    material.doubleSided ? glDisable(GL_CULL_FACE) : glEnable(GL_CULL_FACE);
}

void MeshBatches::DrawOpaque(SurfacePrograms& programs, int needs, float night) const
{
    for (int kind = 0; kind < SurfacePrograms::Kinds; ++kind)
    {
        const gl::Program* program = nullptr;
        const Material* last = nullptr;
        for (int i : order)
        {
            const Batch& batch = batches[i];
            bool bound = false;
            for (size_t section = 0; section < batch.materials.size(); ++section)
            {
                const Material* material = batch.materials[section];
                const auto& drawn = batch.shape->sections[section];
                if (IsBlended(*material) || drawn.indexCount == 0 || SurfacePrograms::NeedsOf(*material) != kind)
                    continue;
                if (!program) (program = &programs.For(kind | needs))->Use();
                if (!std::exchange(bound, true)) Bind(batch);
                if (std::exchange(last, material) != material) SetLook(*program, *material, night);
                DrawSection(drawn.firstIndex, drawn.indexCount, batch.places.size());
            }
        }
    }
}

void MeshBatches::ListTransparent(std::vector<Transparent>& list) const
{
    for (int i : order)
        for (size_t section = 0; section < batches[i].materials.size(); ++section)
        {
            if (!IsBlended(*batches[i].materials[section])) continue;
            for (size_t copy = 0; copy < batches[i].depths.size(); ++copy)
                list.push_back({batches[i].depths[copy].distance, i, static_cast<int>(section), static_cast<int>(copy),
                                batches[i].depths[copy].order});
        }
}

void MeshBatches::DrawTransparent(SurfacePrograms& programs, int needs, const Transparent& surface, float night) const
{
    const Batch& batch = batches[surface.batch];
    const Material& material = *batch.materials[surface.section];
    const gl::Program& program = programs.For(SurfacePrograms::NeedsOf(material) | needs);
    program.Use();
    Bind(batch, surface.copy);
    SetLook(program, material, night);
    const auto& drawn = batch.shape->sections[surface.section];
    if (material.blend == Material::Blend::Faded) // its front first, as depth only
    {
        glDepthMask(GL_TRUE);
        glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
        DrawSection(drawn.firstIndex, drawn.indexCount, 1);
        glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
        glDepthMask(GL_FALSE);
    }
    DrawSection(drawn.firstIndex, drawn.indexCount, 1);
}

}
