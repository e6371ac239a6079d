#include "engine/render/gpu_mesh.h"

namespace engine
{

namespace
{
struct Packed
{
    Vector3 position;
    int8_t normal[4]; // the last: whether it belongs to something that stands on the ground
    Vector2 uv;
    uint8_t color[4];
};

Packed Pack(const Vertex& vertex, bool stands)
{
    Packed packed{vertex.position, {}, vertex.uv, {}};
    const Vector4 color = vertex.color;
    for (int i = 0; i < 3; ++i)
        packed.normal[i] = static_cast<int8_t>(std::lround(Clamp(vertex.normal[i], -1.0f, 1.0f) * 127));
    for (int i = 0; i < 4; ++i) packed.color[i] = static_cast<uint8_t>(std::lround(Clamp01(color[i]) * 255));
    packed.normal[3] = stands ? 127 : 0;
    return packed;
}
}

GpuMesh::GpuMesh(const ModelShape& shape)
    : layout(gl::VertexArray::Make()), vertices(gl::Buffer::Make()), indices(gl::Buffer::Make())
{
    std::vector<Packed> packed;
    packed.reserve(shape.vertices.size());
    for (const Vertex& vertex : shape.vertices) packed.push_back(Pack(vertex, shape.foot.has_value()));

    glBindVertexArray(layout);
    glBindBuffer(GL_ARRAY_BUFFER, vertices);
    glBufferData(GL_ARRAY_BUFFER, packed.size() * sizeof(Packed), packed.data(), GL_STATIC_DRAW);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, shape.indices.size() * 4, shape.indices.data(), GL_STATIC_DRAW);
    gl::Attribute(0, 3, GL_FLOAT, sizeof(Packed), offsetof(Packed, position));
    gl::Attribute(1, 4, GL_BYTE, sizeof(Packed), offsetof(Packed, normal));
    gl::Attribute(2, 2, GL_FLOAT, sizeof(Packed), offsetof(Packed, uv));
    gl::Attribute(3, 4, GL_UNSIGNED_BYTE, sizeof(Packed), offsetof(Packed, color));
    for (int row = 4; row < 7; ++row)
    {
        glEnableVertexAttribArray(row);
        glVertexAttribDivisor(row, 1);
    }
}

GpuMesh& GpuMesh::Of(const ModelShape& shape)
{
    if (!shape.onGpu || shape.onGpu->layout == 0) shape.onGpu = std::make_shared<GpuMesh>(shape);
    return *shape.onGpu;
}

}
