// A render target: a picture on the GPU that is drawn into, with depth where that is asked for.
#pragma once

#include "engine/render/gl/handle.h"

namespace engine::gl
{

struct TargetFormat
{
    GLenum color = GL_RGBA8; // 0: depth alone
    GLenum depth = 0;        // 0: none
    int samples = 1;
    bool smooth = true; // blended between pixels when read
};

class Target
{
public:
    Target() = default;
    Target(int width, int height, TargetFormat format);

    // Does nothing when the size is right already.
    void Resize(int newWidth, int newHeight, TargetFormat format);
    void Draw() const;                      // into all of it from now on
    void CopyTo(const Target& other) const; // its colours, stretched

    int Width() const { return width; }
    int Height() const { return height; }
    GLuint Color() const { return color; }
    GLuint Depth() const { return depth; }
    GLuint Buffer() const { return buffer; }

private:
    int width = 0, height = 0, samples = 1;
    TextureName color, depth;
    FrameBuffer buffer;
};

}
