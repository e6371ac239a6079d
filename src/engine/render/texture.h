// A picture for models and the interface. Pixels stay on this side; the renderer sends them to the GPU when it first draws
// with them, and again after Changed.
#pragma once

#include "engine/core/assets.h"

#include <cstdint>
#include <memory>
#include <vector>

namespace engine
{

struct GpuTexture;

class Texture : public Asset
{
    SCENE_CLASS(Texture)

public:
    int width = 0, height = 0;
    std::vector<uint8_t> pixels; // red, green, blue, opacity; rows from the top
    bool smooth = true;          // blended between pixels
    bool repeat = true;
    bool mipmaps = true;

    void Changed() { ++version; }
    unsigned Version() const { return version; }

    static constexpr std::string_view Endings[] = {".png", ".jpg"};
    static std::unique_ptr<Texture> Read(const std::filesystem::path& file);
    // From a PNG or JPEG file in memory, such as one that was downloaded. Throws when it is none, and before it takes
    // memory out of all proportion to the file.
    static std::unique_ptr<Texture> Decode(const void* data, size_t size);
    static void CheckPixels(size_t pixels, size_t fileSize); // throws
    // Pink and black squares: a missing picture can't be overlooked.
    static Texture* Placeholder();

    // The renderer's copy on the GPU.
    mutable std::shared_ptr<GpuTexture> onGpu;

private:
    unsigned version = 1;
};

// A picture that a camera draws into. It has no pixels on this side.
class RenderTexture final : public Texture
{
    SCENE_CLASS(RenderTexture)

public:
    explicit RenderTexture(int size = 512) : RenderTexture(size, size) {}
    RenderTexture(int width, int height)
    {
        this->width = width;
        this->height = height;
        repeat = mipmaps = false;
    }
};

}
