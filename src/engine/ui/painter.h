// Tessellates what graphics show into triangles of a DrawList: transformed, tinted, and clipped at the masks around
// them. Edges are anti-aliased, one pixel soft at every scale.
#pragma once

#include "engine/core/math.h"
#include "engine/render/draw_list.h"
#include "engine/ui/graphic.h"
#include "engine/ui/texture_atlas.h"

#include <span>
#include <vector>

namespace engine
{

class Painter
{
public:
    // Keeps what lies on its inner side, and fades out over a few pixels.
    struct Edge
    {
        Vector2 inward;
        float offset, softness;
    };

    // What holds for a branch of the tree.
    struct Branch
    {
        Matrix4 place{1}; // into the space of the list
        Color tint;
        float paleness = 0; // how much of the colours gives way to a light grey
        std::vector<Edge> edges;
    };

    // pixels: of the screen, for one unit of the list. letterScale: pixels for one unit of the canvas.
    Painter(DrawList& list, TextureAtlas& atlas, float pixels, float letterScale)
        : atlas(atlas), list(list), pixels(pixels), letterScale(letterScale)
    {
    }

    Branch branch;
    TextureAtlas& atlas;

    // The width of a pixel in the element's own space.
    float PixelSize() const;
    // At how many pixels for a unit letters and drawings are made. It ignores small changes of scale, so that
    // a button that pulses is not drawn anew in every frame.
    float SharpScale() const;
    // Whether a pixel grid can be kept: nothing is turned.
    bool IsUpright() const;
    // The nearest point whose pixel is whole.
    Vector2 SnapToPixel(Vector2 point) const;

    // Triangles; indices count from the first of these points. Without a texture they are plain.
    void Add(std::span<const DrawPoint> points, std::span<const uint32_t> indices, Texture* texture = nullptr);
    // A rectangle with a part of a texture.
    void AddPicture(const Rect& area, Texture* texture, const Rect& uv, Color upper, Color lower);

    // Adds the edges of a mask.
    void CutOff(const Rect& area, Vector2 softness);
    void AddEdge(Vector2 localPoint, Vector2 localInward, float softness = 0);

    // Hands over what a graphic has added.
    void Flush(std::span<DrawEffect* const> effects = {});

private:
    struct Part
    {
        Texture* texture;
        size_t firstIndex;
    };
    struct Placed
    {
        Vector2 position, uv;
        Color color;
    };
    void Emit(std::span<const Placed> corners);
    void AddCut(std::span<const Placed> corners, size_t edge);
    void UseTexture(Texture* texture);

    DrawList& list;
    const float pixels, letterScale;
    std::vector<DrawPoint> points;
    std::vector<uint32_t> indices;
    std::vector<Part> parts;
    std::vector<Placed> placed;
};

}
