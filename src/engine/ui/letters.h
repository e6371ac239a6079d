// Draws the letters of a layout: shadow, outline, then the letters themselves.
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/painter.h"
#include "engine/ui/text_layout.h"

#include <optional>

namespace engine
{

struct LetterLook
{
    Color color;
    std::optional<Color> lowerColor;
    bool italic = false;
    float outlineWidth = 0;
    Color outlineColor;
    Shadow shadow;
};

void DrawLetters(Painter& painter, const TextLayout& layout, Vector2 upperLeft, const LetterLook& look);

}
