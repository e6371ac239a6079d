// A picture for models and the interface. Pixels stay on this side; the renderer sends them to the graphics card when it
// first draws with them, and again after Changed.
#pragma once

#include "engine/core/assets.h"

#include <cstdint>
#include <vector>

namespace engine
{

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
    // From a picture file in memory, such as one that was downloaded. Throws when it is none.
    static std::unique_ptr<Texture> Decode(const void* data, size_t size);

private:
    unsigned version = 1;
};

// A picture that a camera draws into.
class RenderTexture final : public Texture
{
    SCENE_CLASS(RenderTexture)
};

}
