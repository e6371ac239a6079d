// A model's shape on the GPU, packed small.
#pragma once

#include "engine/render/gl/handle.h"
#include "engine/render/model_shape.h"

namespace engine
{

struct GpuMesh
{
    explicit GpuMesh(const ModelShape& shape);

    // Sent when first asked for.
    static GpuMesh& Of(const ModelShape& shape);

    gl::VertexArray layout; // attributes 4 to 6, the place of the object, are left to the caller
    gl::Buffer vertices, indices;
};

}
