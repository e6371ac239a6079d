/*
 * Keeps each enabled effect in the running list, and offers two tools to draw with: a soft round
 * texture, and ribbons. DrawRibbon turns each point into two corners, one on each side, and joins
 * them to the pair before with two triangles.
 */
#include "engine/render/effect.h"

#include "engine/render/billboards.h"
#include "engine/render/running.h"

namespace engine
{

SCENE_FIELDS(Effect, texture, color, brightness, additive, lit, lift, order)

void Effect::OnEnable() { Running<Effect>::Add(*this); }
void Effect::OnDisable() { Running<Effect>::Remove(*this); }

Texture& SoftDot()
{
    // Made on the first call and kept, so the reference stays valid until the program ends.
    static const auto dot = [] {
        constexpr int Size = 64;
        auto texture = std::make_unique<Texture>();
        texture->width = texture->height = Size;
        texture->repeat = false;
        for (int i = 0; i < Size * Size; ++i)
        {
            const Vector2 at = (Vector2(i % Size, i / Size) + 0.5f) / (Size / 2.0f) - 1.0f;
            // 1 in the middle, 0 from the edge outwards. Squared below: half way out, 0.75 * 0.75
            // gives an opacity of 0.56.
            const float near = std::max(1 - glm::dot(at, at), 0.0f);
            texture->pixels.insert(texture->pixels.end(), {255, 255, 255, static_cast<uint8_t>(near * near * 255)});
        }
        return texture;
    }();
    return *dot;
}

void DrawRibbon(Billboards& billboards, Vector3 eye, std::span<const RibbonPoint> points)
{
    if (points.size() < 2) return;
    std::vector<BillboardVertex> corners;
    std::vector<uint32_t> indices;
    for (size_t i = 0; i < points.size(); ++i)
    {
        const RibbonPoint& point = points[i];
        Vector3 before = i > 0 ? Normalized(point.position - points[i - 1].position) : Vector3(0);
        Vector3 after = i + 1 < points.size() ? Normalized(points[i + 1].position - point.position) : Vector3(0);
        // An end has one neighbour, so it takes that one's direction for both.
        if (before == Vector3(0)) before = after;
        if (after == Vector3(0)) after = before;
        const Vector3 facing = point.facing == Vector3(0) ? eye - point.position : point.facing;
        // Wider in a bend, so that the sides keep their distance; within reason where it turns back.
        const float bend = std::sqrt(std::max((1 + glm::dot(before, after)) / 2, 0.25f));
        // In a right angle, bend is 0.71 and the half width grows 1.41 times; the limit above lets
        // it double at most.
        const Vector3 across = Normalized(glm::cross(facing, before + after)) * (point.width / 2 / bend);
        const uint32_t color = PackColor(point.color);
        corners.push_back({point.position - across, {0, -point.along}, color});
        corners.push_back({point.position + across, {1, -point.along}, color});
        if (i == 0) continue;
        // At the second point last is 3, which makes the triangles 0, 1, 3 and 0, 3, 2.
        const auto last = static_cast<uint32_t>(corners.size() - 1);
        indices.insert(indices.end(), {last - 3, last - 2, last, last - 3, last, last - 1});
    }
    billboards.AddTriangles(corners, indices);
}

}
