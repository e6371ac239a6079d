#include "engine/render/gl/gpu_texture.h"

namespace engine::gl
{

namespace
{
// Also for a texture without pixels yet.
GLuint White()
{
    static TextureName white;
    if (white == 0)
    {
        const uint8_t pixel[] = {255, 255, 255, 255};
        white = TextureName::Make();
        glBindTexture(GL_TEXTURE_2D, white);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixel);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    }
    return white;
}

// Nothing at all where the pixels are missing.
std::vector<uint8_t> WithOpacityMultiplied(const Texture& texture)
{
    std::vector<uint8_t> pixels = texture.pixels;
    pixels.resize(static_cast<size_t>(texture.width) * texture.height * 4);
    for (size_t i = 0; i + 3 < pixels.size(); i += 4)
        if (const int opacity = pixels[i + 3]; opacity < 255)
            for (int c = 0; c < 3; ++c) pixels[i + c] = static_cast<uint8_t>((pixels[i + c] * opacity + 127) / 255);
    return pixels;
}

void Send(const Texture& texture)
{
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, texture.width, texture.height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 WithOpacityMultiplied(texture).data());
    const bool mipmaps = texture.mipmaps;
    if (mipmaps) glGenerateMipmap(GL_TEXTURE_2D);
    const GLint blend = texture.smooth ? GL_LINEAR : GL_NEAREST;
    const GLint wrap = texture.repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, mipmaps ? GL_LINEAR_MIPMAP_LINEAR : blend);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, blend);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
    // The processor would look at every pixel that a slanted one covers: minutes for a single picture.
    const bool sharpens = !Context::IsSoftware() && epoxy_has_gl_extension("GL_EXT_texture_filter_anisotropic");
    if (mipmaps && sharpens) glTexParameterf(GL_TEXTURE_2D, GL_TEXTURE_MAX_ANISOTROPY_EXT, 4);
}
}

GLuint NameOf(const Texture* texture)
{
    if (!texture || texture->width <= 0 || texture->height <= 0) return White();
    if (!texture->onGpu) texture->onGpu = std::make_shared<GpuTexture>();
    GpuTexture& copy = *texture->onGpu;
    if (copy.target.Color()) return copy.target.Color();
    if (copy.name == 0)
    {
        copy.name = TextureName::Make();
        copy.version = 0;
    }
    if (copy.version != texture->Version())
    {
        glBindTexture(GL_TEXTURE_2D, copy.name);
        Send(*texture);
        copy.version = texture->Version();
    }
    return copy.name;
}

const Target& TargetOf(const RenderTexture& texture)
{
    if (!texture.onGpu) texture.onGpu = std::make_shared<GpuTexture>();
    texture.onGpu->target.Resize(std::max(texture.width, 1), std::max(texture.height, 1), {.color = GL_RGBA8});
    return texture.onGpu->target;
}

void Bind(int unit, const Texture* texture)
{
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(GL_TEXTURE_2D, NameOf(texture));
}

}
