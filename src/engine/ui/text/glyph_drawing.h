// Draws the glyphs of a text layout: drop shadow, outline, then the glyphs themselves.
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/painter.h"
#include "engine/ui/text/text_layout.h"

#include <optional>

namespace engine
{

struct GlyphLook
{
    Color color;
    std::optional<Color> lowerColor;
    bool italic = false;
    float outlineWidth = 0;
    Color outlineColor;
    Shadow shadow;
};

void DrawGlyphs(Painter& painter, const TextLayout& layout, Vector2 upperLeft, const GlyphLook& look);

}
