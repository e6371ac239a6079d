// What a renderer shows of a model: one part with what stands below it, joined into one mesh for each
// material.
#pragma once

#include "engine/render/model.h"

namespace engine
{

struct GpuMesh;

struct ModelShape
{
    ModelShape() = default;
    ModelShape(const Model& model, const std::string& part);

    // Level of detail: the same for a distance from which forms smaller than this, in metres, can't be made out. Its
    // sections are as many; some may be empty.
    const ModelShape& LevelOfDetail(float size) const;
    // Those that have been made, as bytes for kept_forms.h.
    void WriteLevels(std::string& bytes) const;
    void ReadLevels(std::string_view& bytes) const;

    // The indices that one material covers.
    struct Section
    {
        int material; // its position in the model's list
        uint32_t firstIndex, indexCount;
    };
    std::vector<Section> sections; // in the order of the model's materials
    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;
    Bounds bounds;
    // Where it touches the ground, for one that stands on it: there it gets darker towards its foot.
    std::optional<Bounds> foot;

    // The renderer's copy on the GPU.
    mutable std::shared_ptr<GpuMesh> onGpu;
    mutable size_t newestBatch = 0; // in which MeshBatches draws it

private:
    std::optional<Bounds> FindFoot() const;
    std::unique_ptr<ModelShape> Simplified(float size) const;
    bool ThinFoliage(float size);
    void JoinCorners(float size);
    void KeepPosts(const std::vector<Vertex>& before, float size);
    void MergeFlatAreas(float likeness);
    void CloseUp();
    std::unique_ptr<ModelShape> FarVersion(const Model& model) const;

    std::unique_ptr<ModelShape> far; // drawn by hand: the model's part "Far", which stands for its first part
    mutable std::vector<std::unique_ptr<ModelShape>> simplified; // made when first asked for
};

}
