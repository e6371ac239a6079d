/*
 * Uploads a DrawList to the graphics card and draws its commands one after another over what is in
 * the bound target. The constructor records the vertex layout once; each draw sends the whole list
 * anew, then sets a clip and a texture for each command.
 */
#include "engine/render/flat_pass.h"

#include "engine/render/gl/gpu_texture.h"
#include "engine/render/shaders.h"

namespace engine
{

namespace
{
const void* Offset(size_t bytes) { return reinterpret_cast<const void*>(bytes); }
}

FlatPass::FlatPass()
    : program("flat", {shaders::Flat}),
      layout(gl::VertexArray::Make()),
      vertices(gl::Buffer::Make()),
      indices(gl::Buffer::Make())
{
    program.SetUnits({{"picture", 0}});
    glBindVertexArray(layout);
    glBindBuffer(GL_ARRAY_BUFFER, vertices);
    // The vertex array remembers this binding, so Send gets the index buffer just by binding
    // layout.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
    gl::Attribute(0, 2, GL_FLOAT, sizeof(DrawVertex), offsetof(DrawVertex, position));
    gl::Attribute(1, 2, GL_FLOAT, sizeof(DrawVertex), offsetof(DrawVertex, uv));
    gl::Attribute(2, 4, GL_UNSIGNED_BYTE, sizeof(DrawVertex), offsetof(DrawVertex, color));
}

void FlatPass::Send(const DrawList& list)
{
    glBindVertexArray(layout);
    // The vertex array doesn't remember this one, so it is bound again for the upload.
    glBindBuffer(GL_ARRAY_BUFFER, vertices);
    glBufferData(GL_ARRAY_BUFFER, list.vertices.size() * sizeof(DrawVertex), list.vertices.data(), GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, list.indices.size() * 4, list.indices.data(), GL_STREAM_DRAW);
}

void FlatPass::DrawOnScreen(const DrawList& list, int width, int height)
{
    if (list.commands.empty()) return;
    Send(list);
    program.Use();
    program.Set("place", glm::ortho<float>(0, static_cast<float>(width), 0, static_cast<float>(height), -1, 1));
    // The order of the commands alone decides what lies on top.
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    // Expects colours that are already multiplied by their opacity.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    for (const DrawCommand& command : list.commands)
    {
        const Rect& clip = command.clip;
        if (clip.width < 0)
            glDisable(GL_SCISSOR_TEST);
        else
        {
            // Whole pixels, so that neighbours that clip at the same edge neither overlap nor leave a gap.
            const Vector2 low = glm::round(Vector2(clip.x, clip.y));
            // Rounds the far edge, not the width: a clip from 0.4 that is 10.2 wide ends at 11,
            // where a neighbour from 10.6 begins.
            const Vector2 high = glm::round(Vector2(clip.x + clip.width, clip.y + clip.height));
            glEnable(GL_SCISSOR_TEST);
            glScissor(static_cast<int>(low.x), static_cast<int>(low.y), static_cast<int>(high.x - low.x),
                      std::max(0, static_cast<int>(high.y - low.y)));
        }
        gl::Bind(0, command.texture);
        glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(command.indexCount), GL_UNSIGNED_INT,
                       Offset(command.firstIndex * sizeof(uint32_t)));
    }
    // A clip left on would also cut later drawing and clearing.
    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_BLEND);
}

}
