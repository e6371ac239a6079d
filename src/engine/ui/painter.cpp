#include "engine/ui/painter.h"

namespace engine
{

namespace
{
Color Paled(Color color, float paleness)
{
    if (paleness <= 0) return color;
    constexpr float Light = 0.82f, Contrast = 0.6f;
    const float grey = Lerp(Light, 0.3f * color.r + 0.59f * color.g + 0.11f * color.b, Contrast);
    return Lerp(color, Color{grey, grey, grey, color.a}, paleness);
}
}

float Painter::PixelSize() const
{
    const float scale = glm::length(Vector2(branch.place[1])) * pixels;
    return scale > 0 ? 1 / scale : 1;
}

float Painter::SharpScale() const
{
    const float relative = 1 / (PixelSize() * letterScale);
    return letterScale * std::exp2(std::round(std::log2(relative) * 2) / 2);
}

bool Painter::IsUpright() const { return branch.place[0][1] == 0 && branch.place[1][0] == 0 && branch.place[0][0] > 0; }

Vector2 Painter::SnapToPixel(Vector2 point) const
{
    if (!IsUpright()) return point;
    const Vector2 scale = Vector2(branch.place[0][0], branch.place[1][1]) * pixels;
    const Vector2 offset = Vector2(branch.place[3]) * pixels;
    return (glm::round(point * scale + offset) - offset) / scale;
}

void Painter::Add(std::span<const DrawPoint> added, std::span<const uint32_t> order, Texture* texture)
{
    // Plain shapes take part in the draw call around them by showing a white spot of its texture.
    const Texture* around = parts.empty() ? nullptr : parts.back().texture;
    Vector2 white{0};
    if (!texture)
    {
        TextureAtlas::Region place = atlas.White(around);
        texture = place.page;
        white = place.uv.Center();
    }
    if (texture != around || parts.empty()) parts.push_back({texture, indices.size()});
    const auto first = static_cast<uint32_t>(points.size());
    points.insert(points.end(), added.begin(), added.end());
    if (white != Vector2(0))
        for (size_t i = first; i < points.size(); ++i) points[i].uv = white;
    for (uint32_t index : order) indices.push_back(first + index);
}

void Painter::AddPicture(const Rect& area, Texture* texture, const Rect& uv, Color upper, Color lower)
{
    const Vector2 low(area.x, area.y), high = low + area.Size(), left(uv.x, uv.y), right = left + uv.Size();
    const DrawPoint corners[] = {{low, lower, {left.x, right.y}},
                                 {{high.x, low.y}, lower, right},
                                 {high, upper, {right.x, left.y}},
                                 {{low.x, high.y}, upper, left}};
    constexpr uint32_t Order[] = {0, 1, 2, 0, 2, 3};
    Add(corners, Order, texture);
}

void Painter::AddEdge(Vector2 point, Vector2 inward, float softness)
{
    // The edge's direction is moved like a line, not like a point, so that it stays right when the element is
    // stretched.
    const Vector2 along = Vector2(branch.place * Vector4(-inward.y, inward.x, 0, 0));
    const float length = glm::length(along);
    if (length == 0) return;
    Vector2 normal = Vector2(along.y, -along.x) / length;
    const Vector2 at = Vector2(branch.place * Vector4(point, 0, 1));
    const float deep = glm::dot(normal, Vector2(branch.place * Vector4(inward, 0, 0)));
    if (deep < 0) normal = -normal;
    const float pixel = 1 / pixels, fade = std::max(softness * std::abs(deep), pixel);
    // A hard edge is soft by the pixel around it, a soft one fades inwards.
    const float start = softness > 0 ? 0 : -pixel / 2;
    branch.edges.push_back({normal, glm::dot(normal, at) + start, fade});
}

void Painter::CutOff(const Rect& area, Vector2 softness)
{
    const Vector2 low(area.x, area.y), high = low + area.Size();
    AddEdge(low, {1, 0}, softness.x);
    AddEdge(high, {-1, 0}, softness.x);
    AddEdge(low, {0, 1}, softness.y);
    AddEdge(high, {0, -1}, softness.y);
}

void Painter::UseTexture(Texture* texture)
{
    if (!list.commands.empty() && list.commands.back().texture.Get() == texture) return;
    list.commands.push_back({texture, {0, 0, -1, -1}, static_cast<uint32_t>(list.indices.size()), 0});
}

void Painter::Emit(std::span<const Placed> corners)
{
    const auto first = static_cast<uint32_t>(list.vertices.size());
    for (const Placed& corner : corners) list.vertices.push_back({corner.position, corner.uv, PackColor(corner.color)});
    for (uint32_t i = 2; i < corners.size(); ++i)
        for (uint32_t index : {0u, i - 1, i}) list.indices.push_back(first + index);
}

// Splits a convex shape at one edge after the other: nothing is left outside, and what lies in the soft strip
// fades.
void Painter::AddCut(std::span<const Placed> corners, size_t index)
{
    if (corners.size() < 3) return;
    if (index == branch.edges.size()) return Emit(corners);
    const Edge& edge = branch.edges[index];
    auto depth = [&](const Placed& p) { return (glm::dot(edge.inward, p.position) - edge.offset) / edge.softness; };

    // The part whose depth is above (or below) a level.
    auto split = [&](std::span<const Placed> shape, float level, bool above) {
        std::vector<Placed> kept;
        for (size_t i = 0; i < shape.size(); ++i)
        {
            const Placed &a = shape[i], &b = shape[(i + 1) % shape.size()];
            const float from = depth(a) - level, to = depth(b) - level;
            if (above ? from >= 0 : from <= 0) kept.push_back(a);
            if (from * to < 0)
            {
                const float t = from / (from - to);
                kept.push_back({Lerp(a.position, b.position, t), Lerp(a.uv, b.uv, t), Lerp(a.color, b.color, t)});
            }
        }
        return kept;
    };
    const auto [least, most] = std::ranges::minmax(corners, {}, depth);
    if (depth(most) <= 0) return;
    if (depth(least) >= 1) return AddCut(corners, index + 1);
    std::vector<Placed> strip = split(corners, 0, true);
    AddCut(split(strip, 1, true), index + 1);
    strip = split(strip, 1, false);
    for (Placed& corner : strip) corner.color.a *= Clamp01(depth(corner));
    AddCut(strip, index + 1);
}

void Painter::Flush(std::span<DrawEffect* const> effects)
{
    for (DrawEffect* effect : effects) effect->Change(points);
    placed.clear();
    bool whole = true; // inside every edge
    for (const DrawPoint& point : points)
    {
        const Vector2 position(branch.place * Vector4(point.position, 0, 1));
        placed.push_back({position, point.uv, Paled(point.color * branch.tint, branch.paleness)});
        for (const Edge& edge : branch.edges)
            whole = whole && glm::dot(edge.inward, position) - edge.offset >= edge.softness;
    }
    const auto first = static_cast<uint32_t>(list.vertices.size());
    if (whole)
        for (const Placed& point : placed) list.vertices.push_back({point.position, point.uv, PackColor(point.color)});
    for (size_t i = 0; i < parts.size(); ++i)
    {
        UseTexture(parts[i].texture);
        const size_t end = i + 1 < parts.size() ? parts[i + 1].firstIndex : indices.size();
        for (size_t at = parts[i].firstIndex; at < end; at += 3)
            if (whole)
                for (size_t k = at; k < at + 3; ++k) list.indices.push_back(first + indices[k]);
            else
                AddCut(std::array{placed[indices[at]], placed[indices[at + 1]], placed[indices[at + 2]]}, 0);
        DrawCommand& command = list.commands.back();
        command.indexCount = static_cast<uint32_t>(list.indices.size()) - command.firstIndex;
    }
    points.clear();
    indices.clear();
    parts.clear();
}

}
