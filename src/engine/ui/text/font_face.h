// Font face: one font file of the system, its glyphs rasterised at the size that the screen shows.
#pragma once

#include "engine/core/math.h"
#include "engine/ui/texture_atlas.h"

#include <map>
#include <string>
#include <string_view>

struct FT_FaceRec_;
struct hb_font_t;

namespace engine
{

class FontFace
{
public:
    // By its file name without the ending, "NotoSans-Bold"; none where it is not installed.
    static FontFace* Find(std::string_view name);

    explicit FontFace(const std::string& file);
    ~FontFace();
    FontFace(const FontFace&) = delete;
    FontFace& operator=(const FontFace&) = delete;

    bool Has(char32_t letter) const;
    hb_font_t* Shaper() const { return shaper; } // works in font units
    float UnitsPerEm() const;
    float Ascent() const;  // ems above the baseline
    float Descent() const; // ems below it
    bool IsBold() const;

    // How a glyph is rasterised. All in pixels.
    struct Look
    {
        float size;
        float growth = 0; // all around: for heavier strokes and for outlines
        float blur = 0;
        float shift = 0; // 0..1, the part of a pixel that it stands to the right

        auto operator<=>(const Look&) const = default;
    };
    struct Glyph
    {
        TextureAtlas::Region region; // no page: there is nothing to see, as with a space
        Rect area;                   // in pixels, from the glyph's origin on the baseline
    };
    const Glyph& Rasterize(uint32_t glyph, const Look& look, TextureAtlas& atlas);

private:
    struct Key
    {
        const TextureAtlas* atlas;
        uint32_t glyph;
        Look look;
        auto operator<=>(const Key&) const = default;
    };
    Bitmap Draw(uint32_t glyph, const Look& look, Vector2& lowerLeft) const;

    FT_FaceRec_* face = nullptr;
    hb_font_t* shaper = nullptr;
    std::map<Key, Glyph> glyphs;
    std::map<const TextureAtlas*, unsigned> generations; // of the atlases that the glyphs are in
};

}
