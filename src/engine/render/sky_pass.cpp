/*
 * Draws the sky with a single triangle that takes no vertex data, either into the bound target or
 * into the six sides of a small cube map. Both programs share one shader source and read a noise
 * texture that is computed once, in the constructor. Updating the reflection changes the
 * framebuffer and viewport and turns the depth test off, so whoever draws next has to set these
 * again.
 */
#include "engine/render/sky_pass.h"

#include "engine/render/gl/cube_sides.h"
#include "engine/render/shaders.h"

#include <cstring>

namespace engine
{

namespace
{
constexpr int NoiseSize = 256, ReflectionSize = 64;

// Soft random hills that go on seamlessly at the edges, 0..1.
float Hills(float x, float y, uint32_t cells, uint32_t seed)
{
    // A fixed random height for each grid point. The remainder makes the grid wrap: with 4 cells,
    // the right neighbour of column 3 is column 0, so the edges meet.
    auto height = [&](uint32_t cx, uint32_t cy) {
        uint32_t h = (cx % cells) * 374761393u + (cy % cells) * 668265263u + seed * 2246822519u;
        h = (h ^ h >> 13) * 1274126177u;
        return static_cast<float>((h ^ h >> 16) & 0xffff) / 65535.0f;
    };
    const float px = x * static_cast<float>(cells), py = y * static_cast<float>(cells);
    const auto cx = static_cast<uint32_t>(px), cy = static_cast<uint32_t>(py);
    // Flat at 0 and at 1, so that no creases show where cells meet; 0.25 becomes about 0.16.
    const auto ease = [](float t) { return t * t * (3 - 2 * t); };
    const float u = ease(px - static_cast<float>(cx)), v = ease(py - static_cast<float>(cy));
    return Lerp(Lerp(height(cx, cy), height(cx + 1, cy), u), Lerp(height(cx, cy + 1), height(cx + 1, cy + 1), u), v);
}

float Rough(float x, float y, uint32_t cells, uint32_t seed)
{
    // The shares add up to 63/64, so the sum stays below 1 and fits a byte after the
    // multiplication by 255.
    float sum = 0, share = 0.5f;
    for (uint32_t octave = 0; octave < 6; ++octave, cells *= 2, share /= 2)
        sum += Hills(x, y, cells, seed + octave) * share;
    return sum;
}

gl::TextureName MakeNoise()
{
    std::vector<uint8_t> pixels;
    for (int y = 0; y < NoiseSize; ++y)
        for (int x = 0; x < NoiseSize; ++x)
        {
            const float u = static_cast<float>(x) / NoiseSize, v = static_cast<float>(y) / NoiseSize;
            pixels.push_back(static_cast<uint8_t>(Rough(u, v, 4, 1) * 255));
            // Six octaves use the seeds 9 to 14 here and 1 to 6 above, so the two channels don't
            // repeat each other.
            pixels.push_back(static_cast<uint8_t>(Rough(u, v, 8, 9) * 255));
        }
    auto texture = gl::TextureName::Make();
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RG8, NoiseSize, NoiseSize, 0, GL_RG, GL_UNSIGNED_BYTE, pixels.data());
    glGenerateMipmap(GL_TEXTURE_2D);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    return texture;
}
}

SkyPass::SkyPass()
    : back("sky", {shaders::Frame, shaders::Sky}),
      cube("reflected sky", {shaders::Frame, shaders::Sky}, {"CUBE"}),
      nothing(gl::VertexArray::Make()),
      noise(MakeNoise()),
      reflection(gl::TextureName::Make()),
      buffer(gl::FrameBuffer::Make())
{
    for (const gl::Program* program : {&back, &cube})
    {
        FrameData::Connect(*program);
        program->SetUnits({{"noise", 0}});
    }
    glBindTexture(GL_TEXTURE_CUBE_MAP, reflection);
    for (int side = 0; side < 6; ++side)
        glTexImage2D(GL_TEXTURE_CUBE_MAP_POSITIVE_X + side, 0, GL_RGBA16F, ReflectionSize, ReflectionSize, 0, GL_RGBA,
                     GL_FLOAT, nullptr);
    // This filter needs the smaller levels too, which exist only after UpdateReflection has
    // generated them.
    glTexParameteri(GL_TEXTURE_CUBE_MAP, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    glEnable(GL_TEXTURE_CUBE_MAP_SEAMLESS);
}

void SkyPass::BindNoise(int unit) const
{
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(GL_TEXTURE_2D, noise);
}

void SkyPass::PrepareToFill() const
{
    BindNoise(0);
    // Core OpenGL draws nothing without a vertex array, even if the shader needs no attributes.
    glBindVertexArray(nothing);
    glDisable(GL_CULL_FACE);
}

void SkyPass::Draw() const
{
    back.Use();
    PrepareToFill();
    // Every pixel gets depth 0 whatever the shader computes. The range must be put back, or later
    // things would be flattened too.
    glDepthRange(0, 0); // the far end
    glDrawArrays(GL_TRIANGLES, 0, 3);
    glDepthRange(0, 1);
}

void SkyPass::UpdateReflection(const FrameData::Air& air)
{
    // Compares byte by byte, so the smallest difference draws all six sides anew. The values
    // themselves aren't handed to the program here.
    if (std::memcmp(&air, &reflected, sizeof air) == 0) return;
    reflected = air;
    cube.Use();
    PrepareToFill();
    glDisable(GL_DEPTH_TEST);
    glBindFramebuffer(GL_FRAMEBUFFER, buffer);
    glViewport(0, 0, ReflectionSize, ReflectionSize);
    for (int side = 0; side < 6; ++side)
    {
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_CUBE_MAP_POSITIVE_X + side, reflection,
                               0);
        cube.Set("side", gl::CubeSides[side]);
        glDrawArrays(GL_TRIANGLES, 0, 3);
    }
    // After the last side, since the smaller levels are computed from the finished ones.
    glBindTexture(GL_TEXTURE_CUBE_MAP, reflection);
    glGenerateMipmap(GL_TEXTURE_CUBE_MAP);
}

void SkyPass::BindReflection(int unit) const
{
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(GL_TEXTURE_CUBE_MAP, reflection);
}

}
