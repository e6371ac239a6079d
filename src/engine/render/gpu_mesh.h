// A model's shape on the GPU, packed small. Many lie in one page, so that they can be drawn together.
#pragma once

#include "engine/render/gl/handle.h"
#include "engine/render/model_shape.h"

namespace engine
{

struct GpuPage
{
    GpuPage(size_t vertexCount, size_t indexCount);
    bool HasRoomFor(const ModelShape& shape) const;

    gl::VertexArray layout; // what each object has for itself is left to the caller, from attribute 5 on
    gl::Buffer vertices, indices;
    size_t vertexCount, indexCount, usedVertices = 0, usedIndices = 0;
};

struct GpuMesh
{
    explicit GpuMesh(const ModelShape& shape);

    // Sent when first asked for.
    static const GpuMesh& Of(const ModelShape& shape);

    std::shared_ptr<GpuPage> page; // goes with its last shape
    uint32_t firstVertex, firstIndex;
};

}
