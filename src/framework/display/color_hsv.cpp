#include "framework/display/color_hsv.h"

#include "engine/core/log.h"

#include <charconv>

namespace framework
{

ColorHSV::ColorHSV(Color rgb) : v(std::max({rgb.r, rgb.g, rgb.b})), a(rgb.a)
{
    const float range = v - std::min({rgb.r, rgb.g, rgb.b});
    if (range <= 0) return;
    s = range / v;
    h = v == rgb.r ? (rgb.g - rgb.b) / range : v == rgb.g ? 2 + (rgb.b - rgb.r) / range : 4 + (rgb.r - rgb.g) / range;
    h = Repeat(h / 6, 1);
}

Color ColorHSV::ToRGB() const
{
    auto channel = [&](float hue) { return ((Clamp01(hue) - 1) * s + 1) * v; };
    return {channel(std::abs(6 * h - 3) - 1), channel(2 - std::abs(6 * h - 2)), channel(2 - std::abs(6 * h - 4)), a};
}

std::string ColorHSV::Text() const { return fmt::format("HSVA: ({:.3f}, {:.3f}, {:.3f}, {:.3f})", h, s, v, a); }

bool ColorHSV::operator==(const ColorHSV& other) const
{
    if (a != other.a) return false;
    if (v == 0 && other.v == 0) return true;
    return v == other.v && s == other.s && (s == 0 || h == other.h);
}

Color ColorHelper::LerpHSV(const ColorHSV& a, const ColorHSV& b, float t)
{
    float way = b.h - a.h;
    if (std::abs(way) > 0.5f) way -= way > 0 ? 1 : -1;
    return ColorHSV(Repeat(a.h + way * t, 1), a.s + (b.s - a.s) * t, a.v + (b.v - a.v) * t, a.a + (b.a - a.a) * t);
}

Color ColorHelper::ParseColorString(std::string_view text)
{
    if (text.empty()) return {0, 0, 0, 1};
    const std::string_view digits = text.substr(text.size() % 2);
    std::array<float, 4> channels{0, 0, 0, 1};
    for (size_t i = 0; i < (digits.size() == 8 ? 4 : 3); ++i)
    {
        const std::string_view pair = digits.substr(std::min(2 * i, digits.size()), 2);
        unsigned value = 0;
        if (pair.empty() || std::from_chars(pair.begin(), pair.end(), value, 16).ptr != pair.end())
        {
            log::Error("Unable to convert {} to Color. It has no such number: \"{}\"", text, pair);
            return {0, 0, 0, 0};
        }
        channels[i] = static_cast<float>(value) / 255;
    }
    return {channels[0], channels[1], channels[2], channels[3]};
}

std::string ColorHelper::HexString(Color color, bool includeAlpha)
{
    auto byte = [](float channel) { return std::lround(Clamp01(channel) * 255); };
    std::string text = fmt::format("#{:02X}{:02X}{:02X}", byte(color.r), byte(color.g), byte(color.b));
    return includeAlpha ? text + fmt::format("{:02X}", byte(color.a)) : text;
}

}
