// Textures on the GPU: sent there when first drawn with, and again after a change.
#pragma once

#include "engine/render/gl/target.h"
#include "engine/render/texture.h"

namespace engine
{

struct GpuTexture
{
    gl::TextureName name;
    unsigned version = 0; // of the pixels that were sent
    gl::Target target;    // in place of all that, for one that a camera draws into
};

namespace gl
{

// Colours are stored with their opacity multiplied in, so that edges blend cleanly. None is a white picture.
GLuint NameOf(const Texture* texture);
void Bind(int unit, const Texture* texture);
const Target& TargetOf(const RenderTexture& texture);

}

}
