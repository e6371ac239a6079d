#include "engine/render/billboards.h"

#include "engine/render/frame_data.h"
#include "engine/render/gl/gpu_texture.h"
#include "engine/render/shaders.h"

namespace engine
{

Billboards::Billboards()
    : program("billboard", {shaders::Frame, shaders::Billboard}),
      layout(gl::VertexArray::Make()),
      vertexData(gl::Buffer::Make()),
      indexData(gl::Buffer::Make())
{
    FrameData::Connect(program);
    program.SetUnits({{"picture", 0}});
    glBindVertexArray(layout);
    glBindBuffer(GL_ARRAY_BUFFER, vertexData);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexData);
    gl::Attribute(0, 3, GL_FLOAT, sizeof(BillboardVertex), offsetof(BillboardVertex, position));
    gl::Attribute(1, 2, GL_FLOAT, sizeof(BillboardVertex), offsetof(BillboardVertex, uv));
    gl::Attribute(2, 4, GL_UNSIGNED_BYTE, sizeof(BillboardVertex), offsetof(BillboardVertex, color));
}

void Billboards::Clear()
{
    billboards.clear();
    vertices.clear();
    indices.clear();
}

void Billboards::Begin(float distance, BillboardLook look)
{
    billboards.push_back({distance, look, static_cast<uint32_t>(indices.size()), 0});
}

void Billboards::AddTriangles(const std::vector<BillboardVertex>& corners, const std::vector<uint32_t>& corner)
{
    const auto first = static_cast<uint32_t>(vertices.size());
    vertices.insert(vertices.end(), corners.begin(), corners.end());
    for (uint32_t index : corner) indices.push_back(first + index);
    billboards.back().indexCount += static_cast<uint32_t>(corner.size());
}

void Billboards::AddQuad(const BillboardVertex& a, const BillboardVertex& b, const BillboardVertex& c,
                         const BillboardVertex& d)
{
    const auto first = static_cast<uint32_t>(vertices.size());
    vertices.insert(vertices.end(), {a, b, c, d});
    for (uint32_t index : {0, 1, 2, 0, 2, 3}) indices.push_back(first + index);
    billboards.back().indexCount += 6;
}

void Billboards::Send()
{
    glBindVertexArray(layout);
    glBindBuffer(GL_ARRAY_BUFFER, vertexData);
    glBufferData(GL_ARRAY_BUFFER, vertices.size() * sizeof(BillboardVertex), vertices.data(), GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, indices.size() * 4, indices.data(), GL_STREAM_DRAW);
}

void Billboards::Draw(int billboard) const
{
    const auto& [distance, look, firstIndex, count] = billboards[billboard];
    if (count == 0) return;
    program.Use();
    gl::Bind(0, look.texture);
    program.Set("lift", look.lift);
    program.Set("lit", look.lit ? 1.0f : 0.0f);
    program.Set("additive", look.additive ? 1.0f : 0.0f);
    program.Set("brightness", look.brightness);
    glBindVertexArray(layout);
    glDisable(GL_CULL_FACE);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(count), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(size_t(firstIndex) * 4));
}

}
