// Cascaded shadow maps, what sun or moon can see: one map for the near ground, coarser ones for what lies farther.
#pragma once

#include "engine/render/mesh_batches.h"
#include "engine/render/quality.h"
#include "engine/render/visibility.h"

#include <array>

namespace engine
{

class ShadowMaps
{
public:
    ShadowMaps();

    void Draw(const CameraView& view, Vector3 toLight, const QualityTier& tier);
    void Bind(int unit) const;

    // From the world into the maps, 0..1.
    const std::array<Matrix4, 3>& Places() const { return places; }

private:
    void Resize(const QualityTier& tier);
    float TexelOf(float radius) const { return radius * 2 / static_cast<float>(size); } // metres
    Matrix4 ViewFromLight(Vector3 toLight, Vector3 center, float radius) const;
    void DrawMap(int number, const CameraView& view, Vector3 toLight, const Matrix4& into, float texel, float near,
                 float far);

    gl::Program solid, cutout;
    MeshBatches batches;
    gl::TextureName maps;
    gl::FrameBuffer buffer;
    int size = 0, count = 0;
    std::array<Matrix4, 3> places;
};

}
