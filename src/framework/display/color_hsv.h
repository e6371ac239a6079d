// Colours by hue, saturation and value: the way to blend them without passing through grey.
#pragma once

#include "engine/core/math.h"

#include <string>
#include <string_view>

namespace framework
{

struct ColorHSV
{
    float h = 0; // around the colour circle, 0..1
    float s = 0, v = 0, a = 1;

    ColorHSV() = default;
    ColorHSV(float h, float s, float v, float a) : h(h), s(s), v(v), a(a) {}
    ColorHSV(Color rgb);
    Color ToRGB() const;
    operator Color() const { return ToRGB(); }
    std::string Text() const; // "HSVA: (0.500, 1.000, 1.000, 1.000)"

    // All blacks are equal, and greys whatever their hue.
    bool operator==(const ColorHSV& other) const;
};

namespace ColorHelper
{

// Takes the shorter way round the colour circle.
Color LerpHSV(const ColorHSV& a, const ColorHSV& b, float t);

// "#ff8800", "ff880080". Opaque black for no text; a broken one is logged and gives transparent black.
Color ParseColorString(std::string_view text);
// "#FF8800"
std::string HexString(Color color, bool includeAlpha);

}

}
