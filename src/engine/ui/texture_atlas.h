// Texture atlas: small pictures that the interface makes while it runs, glyphs above all, side by side in few large
// textures, so that a screen takes few draw calls.
#pragma once

#include "engine/core/math.h"
#include "engine/render/texture.h"

#include <cstdint>
#include <memory>
#include <vector>

namespace engine
{

// Red, green, blue and opacity; rows from the top.
struct Bitmap
{
    int width = 0, height = 0;
    std::vector<uint8_t> pixels;
};

class TextureAtlas
{
public:
    struct Region
    {
        Texture* page = nullptr;
        Rect uv; // y grows downwards, as in all textures
    };

    static TextureAtlas& OfScreen();
    static TextureAtlas& OfWorld(); // seen from afar, it needs smaller copies

    Region Add(const Bitmap& picture);
    // A white spot on a page, or on the first one: plain shapes join the draw call of the letters around
    // them.
    Region White(const Texture* page);

    // Once a frame: empties it when it holds far more than a frame needs. Generation then grows: every Region that
    // was handed out is stale.
    void Tidy();
    unsigned Generation() const { return generation; }

private:
    static constexpr size_t FewPages = 12;

    struct Page
    {
        std::unique_ptr<Texture> texture;
        bool shared;                      // false: one large picture fills it
        int shelf = 0, height = 0, x = 0; // the row that is being filled: its top, its height, its end
    };
    explicit TextureAtlas(bool mipmaps) : mipmaps(mipmaps) {}
    Page& AddPage(int width, int height, bool shared);

    const bool mipmaps;
    std::vector<Page> pages;
    size_t mostPages = FewPages;
    bool wasEmptied = false; // before this frame
    unsigned generation = 0;
};

}
