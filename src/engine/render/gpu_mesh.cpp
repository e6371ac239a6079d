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
    float section;
};

Packed Pack(const Vertex& vertex, bool stands)
{
    Packed packed{vertex.position, {}, vertex.uv, {}, 0};
    const Vector4 color = vertex.color;
    for (int i = 0; i < 3; ++i)
        packed.normal[i] = static_cast<int8_t>(std::lround(Clamp(vertex.normal[i], -1.0f, 1.0f) * 127));
    for (int i = 0; i < 4; ++i) packed.color[i] = static_cast<uint8_t>(std::lround(Clamp01(color[i]) * 255));
    packed.normal[3] = stands ? 127 : 0;
    return packed;
}

std::shared_ptr<GpuPage> PageFor(const ModelShape& shape)
{
    constexpr size_t Vertices = 1 << 18, Indices = 1 << 20; // 12 MB
    static std::weak_ptr<GpuPage> newest;
    auto page = newest.lock();
    if (page && page->layout != 0 && page->HasRoomFor(shape)) return page;
    page =
        std::make_shared<GpuPage>(std::max(Vertices, shape.vertices.size()), std::max(Indices, shape.indices.size()));
    newest = page;
    return page;
}
}

GpuPage::GpuPage(size_t vertexCount, size_t indexCount)
    : layout(gl::VertexArray::Make()),
      vertices(gl::Buffer::Make()),
      indices(gl::Buffer::Make()),
      vertexCount(vertexCount),
      indexCount(indexCount)
{
    glBindVertexArray(layout);
    glBindBuffer(GL_ARRAY_BUFFER, vertices);
    glBufferData(GL_ARRAY_BUFFER, vertexCount * sizeof(Packed), nullptr, GL_STATIC_DRAW);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, indexCount * sizeof(uint32_t), nullptr, GL_STATIC_DRAW);
    gl::Attribute(0, 3, GL_FLOAT, sizeof(Packed), offsetof(Packed, position));
    gl::Attribute(1, 4, GL_BYTE, sizeof(Packed), offsetof(Packed, normal));
    gl::Attribute(2, 2, GL_FLOAT, sizeof(Packed), offsetof(Packed, uv));
    gl::Attribute(3, 4, GL_UNSIGNED_BYTE, sizeof(Packed), offsetof(Packed, color));
    gl::Attribute(4, 1, GL_FLOAT, sizeof(Packed), offsetof(Packed, section));
}

bool GpuPage::HasRoomFor(const ModelShape& shape) const
{
    return usedVertices + shape.vertices.size() <= vertexCount && usedIndices + shape.indices.size() <= indexCount;
}

GpuMesh::GpuMesh(const ModelShape& shape)
    : page(PageFor(shape)),
      firstVertex(static_cast<uint32_t>(page->usedVertices)),
      firstIndex(static_cast<uint32_t>(page->usedIndices))
{
    std::vector<Packed> packed;
    packed.reserve(shape.vertices.size());
    for (const Vertex& vertex : shape.vertices) packed.push_back(Pack(vertex, shape.foot.has_value()));
    for (size_t section = 0; section < shape.sections.size(); ++section)
        for (uint32_t i = 0; i < shape.sections[section].indexCount; ++i)
            packed[shape.indices[shape.sections[section].firstIndex + i]].section = static_cast<float>(section);

    glBindVertexArray(page->layout);
    glBindBuffer(GL_ARRAY_BUFFER, page->vertices);
    glBufferSubData(GL_ARRAY_BUFFER, page->usedVertices * sizeof(Packed), packed.size() * sizeof(Packed),
                    packed.data());
    glBufferSubData(GL_ELEMENT_ARRAY_BUFFER, page->usedIndices * sizeof(uint32_t),
                    shape.indices.size() * sizeof(uint32_t), shape.indices.data());
    page->usedVertices += packed.size();
    page->usedIndices += shape.indices.size();
}

const GpuMesh& GpuMesh::Of(const ModelShape& shape)
{
    if (!shape.onGpu || shape.onGpu->page->layout == 0) shape.onGpu = std::make_shared<GpuMesh>(shape);
    return *shape.onGpu;
}

}
