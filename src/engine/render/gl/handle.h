// Owns one OpenGL object. One that outlives its context has nothing left to free.
#pragma once

#include "engine/render/gl/context.h"

#include <epoxy/gl.h>
#include <utility>

namespace engine::gl
{

template <class Kind>
class Handle
{
public:
    Handle() = default;
    Handle(Handle&& other) noexcept : name(std::exchange(other.name, 0)), context(std::exchange(other.context, 0)) {}
    Handle& operator=(Handle&& other) noexcept
    {
        std::swap(name, other.name);
        std::swap(context, other.context);
        return *this;
    }
    ~Handle()
    {
        if (name && context == Context::Current()) Kind::Free(name);
    }

    static Handle Make()
    {
        Handle made;
        made.name = Kind::Make();
        made.context = Context::Current();
        return made;
    }

    operator GLuint() const { return context == Context::Current() ? name : 0; }

private:
    GLuint name = 0;
    unsigned context = 0;
};

#define ENGINE_GL_KIND(Name, make, free)                                                                               \
    struct Name##Kind                                                                                                  \
    {                                                                                                                  \
        static GLuint Make()                                                                                           \
        {                                                                                                              \
            GLuint name = 0;                                                                                           \
            make;                                                                                                      \
            return name;                                                                                               \
        }                                                                                                              \
        static void Free(GLuint name) { free; }                                                                        \
    };                                                                                                                 \
    using Name = Handle<Name##Kind>;

ENGINE_GL_KIND(Buffer, glGenBuffers(1, &name), glDeleteBuffers(1, &name))
ENGINE_GL_KIND(VertexArray, glGenVertexArrays(1, &name), glDeleteVertexArrays(1, &name))
ENGINE_GL_KIND(TextureName, glGenTextures(1, &name), glDeleteTextures(1, &name))
ENGINE_GL_KIND(FrameBuffer, glGenFramebuffers(1, &name), glDeleteFramebuffers(1, &name))
ENGINE_GL_KIND(ProgramName, name = glCreateProgram(), glDeleteProgram(name))
#undef ENGINE_GL_KIND

// Describes one part of the vertices in the bound buffer, to the bound vertex array. Whole numbers stand for
// 0..1.
inline void Attribute(int place, int components, GLenum kind, size_t stride, size_t offset)
{
    glEnableVertexAttribArray(place);
    glVertexAttribPointer(place, components, kind, kind != GL_FLOAT, static_cast<GLsizei>(stride),
                          reinterpret_cast<const void*>(offset));
}

// Data that a shader looks up by number.
inline void SendToTexture(Buffer& buffer, TextureName& texture, GLenum format, const void* data, size_t size)
{
    if (buffer == 0)
    {
        buffer = Buffer::Make();
        texture = TextureName::Make();
    }
    glBindBuffer(GL_TEXTURE_BUFFER, buffer);
    glBufferData(GL_TEXTURE_BUFFER, static_cast<GLsizeiptr>(size), data, GL_STREAM_DRAW);
    glBindTexture(GL_TEXTURE_BUFFER, texture);
    glTexBuffer(GL_TEXTURE_BUFFER, format, buffer);
}

}
