#include "null_gpu.h"

#include <cstdint>
#include <epoxy/gl.h>

namespace
{
NullGpu* gpu = nullptr;

void Count(long corners, long copies = 1)
{
    ++gpu->calls;
    ++gpu->draws;
    gpu->triangles += corners / 3 * copies;
}

// Joined draws: the driver finds them in a buffer.
struct Part
{
    uint32_t corners, copies, firstIndex, firstVertex, firstCopy;
};
std::vector<Part> parts;
}

template <class Answer, class... Arguments>
void NullGpu::Replace(Answer (*&function)(Arguments...), Answer (*with)(Arguments...))
{
    undo.push_back([&function, real = function] { function = real; });
    function = with;
}

template <class... Functions>
void NullGpu::Silence(Functions&... functions)
{
    auto silence = [this]<class... Arguments>(void (*&function)(Arguments...)) {
        this->Replace(
            function, +[](Arguments...) { ++gpu->calls; });
    };
    (silence(functions), ...);
}

NullGpu::NullGpu()
{
    gpu = this;
    Replace(
        epoxy_glDrawArrays, +[](GLenum, GLint, GLsizei corners) { Count(corners); });
    Replace(
        epoxy_glDrawElements, +[](GLenum, GLsizei corners, GLenum, const void*) { Count(corners); });
    Replace(
        epoxy_glDrawElementsInstanced,
        +[](GLenum, GLsizei corners, GLenum, const void*, GLsizei copies) { Count(corners, copies); });
    Replace(
        epoxy_glMultiDrawElementsIndirect, +[](GLenum, GLenum, const void* from, GLsizei count, GLsizei) {
            const size_t first = reinterpret_cast<size_t>(from) / sizeof(Part);
            for (size_t i = first; i < first + count; ++i) gpu->triangles += parts[i].corners / 3 * parts[i].copies;
            gpu->joined += count;
            ++gpu->draws;
            ++gpu->calls;
        });
    Replace(
        epoxy_glBufferData, +[](GLenum target, GLsizeiptr size, const void* data, GLenum) {
            ++gpu->calls;
            if (target != GL_DRAW_INDIRECT_BUFFER) return;
            const Part* first = static_cast<const Part*>(data);
            parts.assign(first, first + size / sizeof(Part));
        });
    // All that a frame calls once models, pictures and shaders are there.
    Silence(epoxy_glActiveTexture, epoxy_glBindBuffer, epoxy_glBindBufferBase, epoxy_glBindFramebuffer,
            epoxy_glBindTexture, epoxy_glBindVertexArray, epoxy_glBlendFunc, epoxy_glBlendFuncSeparate,
            epoxy_glBlitFramebuffer, epoxy_glBufferSubData, epoxy_glClear, epoxy_glClearColor, epoxy_glColorMask,
            epoxy_glDepthFunc, epoxy_glDepthMask, epoxy_glDisable, epoxy_glDrawBuffer, epoxy_glEnable,
            epoxy_glEnableVertexAttribArray, epoxy_glFramebufferTextureLayer, epoxy_glFrontFace, epoxy_glGenerateMipmap,
            epoxy_glPolygonOffset, epoxy_glScissor, epoxy_glTexBuffer, epoxy_glTexImage2D, epoxy_glTexImage3D,
            epoxy_glTexParameteri, epoxy_glUniform1f, epoxy_glUniform1i, epoxy_glUniform2fv, epoxy_glUniform3fv,
            epoxy_glUniform4fv, epoxy_glUniformMatrix3fv, epoxy_glUniformMatrix4fv, epoxy_glUseProgram,
            epoxy_glVertexAttribDivisor, epoxy_glVertexAttribPointer, epoxy_glViewport);
}

NullGpu::~NullGpu()
{
    for (auto& each : undo) each();
}
