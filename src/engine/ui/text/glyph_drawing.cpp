/*
 * Turns a finished text layout into textured quads for a painter. DrawGlyphs builds a list of
 * layers from the bottom to the top, shadow, outline and letters, and GlyphPainter draws every
 * glyph once for each, asking the font face for a bitmap of fitting growth and blur. Sprites among
 * the letters come last. Positions are in units with y upwards, bitmaps in pixels, and the
 * painter's sharp scale leads from one to the other.
 */
#include "engine/ui/text/glyph_drawing.h"

#include "engine/ui/text/font_face.h"

namespace engine
{

namespace
{

constexpr float Slant = 0.2f;      // of italic letters
constexpr float CapHeight = 0.72f; // ems, roughly, in every font

struct Layer
{
    Vector2 offset{0};
    float growth = 0, blur = 0; // units
    std::optional<Color> color; // none: the text's own
};

// The same letter is drawn once and shown many times, so what differs little is made equal.
float Rounded(float pixels, float step) { return std::round(pixels / step) * step; }

// Draws single glyphs for one painter and one look. It holds references to both, so it must not
// outlive them.
class GlyphPainter
{
public:
    GlyphPainter(Painter& painter, const GlyphLook& look)
        : painter(painter),
          look(look),
          scale(painter.SharpScale()),
          isSharp(painter.IsUpright() && std::abs(painter.PixelSize() * scale - 1) < 0.001f)
    {
    }

    void Draw(const TextLayout::Glyph& glyph, Vector2 upperLeft, const Layer& layer)
    {
        Vector2 origin = upperLeft + glyph.position + layer.offset;
        // Size, growth and blur are rounded before the lookup, so nearly equal glyphs share one
        // bitmap: sizes go in steps of 1/16 pixel, growth in quarters, blur in whole pixels.
        FontFace::Look wanted{Rounded(glyph.size * scale, 1 / 16.0f)};
        wanted.growth = Rounded((layer.growth + glyph.heavier / 2) * scale, 0.25f);
        wanted.blur = Rounded(layer.blur * scale, 1);
        if (isSharp)
        {
            // Letters stand on whole pixels upright, and on quarters sideways: the eye sees uneven gaps.
            const Vector2 pixel = painter.SnapToPixel(origin);
            const float beside = (origin.x - pixel.x) * scale;
            wanted.shift = Rounded(beside, 0.25f);
            origin = pixel;
            // Look wants a shift from 0 to 1. A glyph 0.25 pixels left of its whole pixel
            // therefore starts one pixel further left and is shifted by 0.75, which is the same
            // place.
            if (wanted.shift < 0)
            {
                wanted.shift += 1;
                origin.x -= 1 / scale;
            }
        }
        const FontFace::Glyph& picture = glyph.face->Rasterize(glyph.glyph, wanted, painter.atlas);
        if (!picture.region.page) return;

        const Vector2 low = origin + Vector2(picture.area.x, picture.area.y) / scale;
        const Vector2 high = low + picture.area.Size() / scale;
        const Color upper = layer.color ? *layer.color : glyph.look->color.value_or(look.color);
        // The flow is for the letters themselves. Shadow and outline have their layer's colour,
        // and a colour from a tag stays even.
        const bool flows = !layer.color && look.lowerColor && !glyph.look->color;
        auto point = [&](float x, float y, float u, float v) {
            const Vector2 uv(picture.region.uv.x + u * picture.region.uv.width,
                             picture.region.uv.y + v * picture.region.uv.height);
            // Height above the baseline steers both colour and slant. At size 50 the upper colour
            // is reached 0.72 * 50 = 36 units up, and an italic point 10 units up moves 2 to the
            // right, while the baseline stays where it is.
            const float above = y - origin.y;
            const Color color = flows ? Lerp(*look.lowerColor, upper, above / (CapHeight * glyph.size)) : upper;
            return DrawPoint{{x + (look.italic || glyph.look->italic ? above * Slant : 0), y}, color, uv};
        };
        const DrawPoint corners[] = {point(low.x, low.y, 0, 1), point(high.x, low.y, 1, 1), point(high.x, high.y, 1, 0),
                                     point(low.x, high.y, 0, 0)};
        constexpr uint32_t Order[] = {0, 1, 2, 0, 2, 3};
        painter.Add(corners, Order, picture.region.page);
    }

private:
    Painter& painter;
    const GlyphLook& look;
    const float scale;
    const bool isSharp; // one pixel of a letter is one of the screen
};

}

void DrawGlyphs(Painter& painter, const TextLayout& layout, Vector2 upperLeft, const GlyphLook& look)
{
    std::vector<Layer> layers;
    // Shadow and outline fade with the text: alpha 0.5 on a text of alpha 0.5 gives 0.25.
    auto faded = [&](Color color) { return color.WithAlpha(color.a * look.color.a); };
    if (look.shadow.color.a > 0)
        layers.push_back(
            {look.shadow.offset, look.outlineWidth + look.shadow.spread, look.shadow.blur, faded(look.shadow.color)});
    if (look.outlineWidth > 0) layers.push_back({{0, 0}, look.outlineWidth, 0, faded(look.outlineColor)});
    layers.push_back({});

    GlyphPainter glyphs(painter, look);
    // A layer is finished for all glyphs before the next begins; otherwise the outline of one
    // letter would cover its neighbour.
    for (const Layer& layer : layers)
        for (const TextLayout::Glyph& glyph : layout.Glyphs()) glyphs.Draw(glyph, upperLeft, layer);
    for (const TextLayout::Picture& picture : layout.Pictures())
    {
        const Rect area{upperLeft.x + picture.area.x, upperLeft.y + picture.area.y, picture.area.width,
                        picture.area.height};
        const TextureAtlas::Region place =
            picture.sprite->At(area.height / picture.sprite->Size().y * painter.SharpScale(), painter.atlas);
        // White leaves the sprite its own colours; just the text's alpha is passed on.
        const Color white{1, 1, 1, look.color.a};
        painter.AddPicture(area, place.page, place.uv, white, white);
    }
}

}
