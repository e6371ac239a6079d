/*
 * Gathers patches of triangles in memory, sends them to the GPU together and draws them one at a
 * time. The order is Clear, then Begin and the adds for each patch, then Send, then Draw by the
 * patch's position. All share one vertex list and one index list, and a patch keeps only its range
 * of indices. PackColor makes the four colour bytes of a vertex.
 */
#include "engine/render/patches.h"

#include "engine/render/frame_data.h"
#include "engine/render/gl/card_texture.h"
#include "engine/render/shaders.h"

namespace engine
{

Patches::Patches()
    : program("patch", {shaders::Frame, shaders::Patch}),
      layout(gl::VertexArray::Make()),
      vertexData(gl::Buffer::Make()),
      indexData(gl::Buffer::Make())
{
    FrameData::Connect(program);
    program.SetUnits({{"picture", 0}});
    // Bound first, because it records the index buffer and the attributes that are set below.
    glBindVertexArray(layout);
    glBindBuffer(GL_ARRAY_BUFFER, vertexData);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexData);
    gl::Attribute(0, 3, GL_FLOAT, sizeof(PatchVertex), offsetof(PatchVertex, position));
    gl::Attribute(1, 2, GL_FLOAT, sizeof(PatchVertex), offsetof(PatchVertex, uv));
    gl::Attribute(2, 4, GL_UNSIGNED_BYTE, sizeof(PatchVertex), offsetof(PatchVertex, color));
}

void Patches::Clear()
{
    patches.clear();
    vertices.clear();
    indices.clear();
}

void Patches::Begin(float distance, PatchLook look)
{
    // The range begins where the indices end now and grows with each add. Adds count towards the
    // last patch, so one must have begun before them, and an earlier one can't be taken up again.
    patches.push_back({distance, look, static_cast<uint32_t>(indices.size()), 0});
}

void Patches::AddTriangles(const std::vector<PatchVertex>& corners, const std::vector<uint32_t>& corner)
{
    const auto first = static_cast<uint32_t>(vertices.size());
    vertices.insert(vertices.end(), corners.begin(), corners.end());
    // The caller counts from 0 within its own corners: with 10 vertices already here, 2 becomes
    // 12.
    for (uint32_t index : corner) indices.push_back(first + index);
    patches.back().indexCount += static_cast<uint32_t>(corner.size());
}

void Patches::AddQuad(const PatchVertex& a, const PatchVertex& b, const PatchVertex& c, const PatchVertex& d)
{
    const auto first = static_cast<uint32_t>(vertices.size());
    vertices.insert(vertices.end(), {a, b, c, d});
    // Two triangles that share the line from a to c, so the corners must come in order around the
    // quad.
    for (uint32_t index : {0, 1, 2, 0, 2, 3}) indices.push_back(first + index);
    patches.back().indexCount += 6;
}

void Patches::Send()
{
    // The index buffer comes with the layout; the vertex buffer's binding does not, and is made by
    // hand.
    glBindVertexArray(layout);
    glBindBuffer(GL_ARRAY_BUFFER, vertexData);
    glBufferData(GL_ARRAY_BUFFER, vertices.size() * sizeof(PatchVertex), vertices.data(), GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, indices.size() * 4, indices.data(), GL_STREAM_DRAW);
}

void Patches::Draw(int patch) const
{
    const auto& [distance, look, firstIndex, count] = patches[patch];
    if (count == 0) return;
    program.Use();
    gl::Bind(0, look.texture);
    program.Set("lift", look.lift);
    program.Set("lit", look.lit ? 1.0f : 0.0f);
    program.Set("shines", look.shines ? 1.0f : 0.0f);
    program.Set("brightness", look.brightness);
    glBindVertexArray(layout);
    glDisable(GL_CULL_FACE);
    // The shader's colour is added as it is, so it must already be multiplied by its alpha. This
    // and the culling stay as set here after the call.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    // The offset is in bytes, four for each index: a patch that begins at index 6 starts at byte
    // 24.
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(count), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(size_t(firstIndex) * 4));
}

uint32_t PackColor(Color color)
{
    // Adding a half rounds to the nearest: 0.5 gives 128. Values outside 0 to 1 are clamped, so
    // none spills into the next byte.
    const auto byte = [](float value) { return static_cast<uint32_t>(Clamp01(value) * 255 + 0.5f); };
    // Red is the lowest byte, so on a little-endian machine the bytes lie in memory as red, green,
    // blue, alpha.
    return byte(color.r) | byte(color.g) << 8 | byte(color.b) << 16 | byte(color.a) << 24;
}

}
