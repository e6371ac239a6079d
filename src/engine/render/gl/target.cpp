#include "engine/render/gl/target.h"

namespace engine::gl
{

namespace
{
void Attach(GLenum place, TextureName& texture, int width, int height, GLenum format, const TargetFormat& wanted)
{
    if (!format) return;
    texture = TextureName::Make();
    if (wanted.samples > 1)
    {
        glBindTexture(GL_TEXTURE_2D_MULTISAMPLE, texture);
        glTexImage2DMultisample(GL_TEXTURE_2D_MULTISAMPLE, wanted.samples, format, width, height, GL_TRUE);
        glFramebufferTexture2D(GL_FRAMEBUFFER, place, GL_TEXTURE_2D_MULTISAMPLE, texture, 0);
        return;
    }
    const bool isDepth = place == GL_DEPTH_ATTACHMENT;
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexImage2D(GL_TEXTURE_2D, 0, format, width, height, 0, isDepth ? GL_DEPTH_COMPONENT : GL_RGBA,
                 isDepth ? GL_UNSIGNED_INT : GL_UNSIGNED_BYTE, nullptr);
    const GLint blend = wanted.smooth && !isDepth ? GL_LINEAR : GL_NEAREST;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, blend);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, blend);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glFramebufferTexture2D(GL_FRAMEBUFFER, place, GL_TEXTURE_2D, texture, 0);
}
}

Target::Target(int width, int height, TargetFormat format)
    : width(width), height(height), samples(format.samples), buffer(FrameBuffer::Make())
{
    glBindFramebuffer(GL_FRAMEBUFFER, buffer);
    Attach(GL_COLOR_ATTACHMENT0, color, width, height, format.color, format);
    Attach(GL_DEPTH_ATTACHMENT, depth, width, height, format.depth, format);
    if (!format.color) glDrawBuffer(GL_NONE);
}

void Target::Resize(int newWidth, int newHeight, TargetFormat format)
{
    if (buffer == 0 || width != newWidth || height != newHeight || samples != format.samples)
        *this = Target(newWidth, newHeight, format);
}

void Target::Draw() const
{
    glBindFramebuffer(GL_FRAMEBUFFER, buffer);
    glViewport(0, 0, width, height);
}

void Target::CopyTo(const Target& other) const
{
    glBindFramebuffer(GL_READ_FRAMEBUFFER, buffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, other.buffer);
    const bool isAsLarge = width == other.width && height == other.height;
    glBlitFramebuffer(0, 0, width, height, 0, 0, other.width, other.height, GL_COLOR_BUFFER_BIT,
                      isAsLarge ? GL_NEAREST : GL_LINEAR);
}

}
