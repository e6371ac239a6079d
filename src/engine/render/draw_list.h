// Flat triangles with textures: how the interface reaches the screen. Holds no graphics calls, so it works headless.
#pragma once

#include "engine/core/math.h"
#include "engine/core/ref.h"
#include "engine/render/texture.h"

#include <cstdint>
#include <vector>

namespace engine
{

struct DrawVertex
{
    Vector2 position; // pixels from the lower left corner of the screen; metres on a list that stands in the world
    Vector2 uv;       // 0, 0 is the texture's upper left corner
    uint32_t color;   // as PackColor makes it
};

// Red in the lowest byte, then green, blue and opacity.
uint32_t PackColor(Color color);

struct DrawCommand
{
    Ref<Texture> texture; // none: plain colour
    Rect clip;            // pixels; a width below 0 clips nothing
    uint32_t firstIndex = 0, indexCount = 0;
};

struct DrawList
{
    std::vector<DrawVertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<DrawCommand> commands;

    void Clear();
};

}
