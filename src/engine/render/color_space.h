// Between sRGB, colours as a screen shows them (Color, pictures) and linear amounts of light, in which the renderer
// reckons. Both go on above 1.
#pragma once

#include "engine/core/math.h"

namespace engine
{

inline float ToLight(float shown)
{
    return shown <= 0.04045f ? shown / 12.92f : std::pow((shown + 0.055f) / 1.055f, 2.4f);
}
inline float ToScreen(float light)
{
    return light <= 0.0031308f ? light * 12.92f : 1.055f * std::pow(light, 1 / 2.4f) - 0.055f;
}

inline Vector4 ToLight(Color color) { return {ToLight(color.r), ToLight(color.g), ToLight(color.b), color.a}; }
inline Color ToScreen(Vector4 light) { return {ToScreen(light.r), ToScreen(light.g), ToScreen(light.b), light.a}; }

}
