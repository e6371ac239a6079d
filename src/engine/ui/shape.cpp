/*
 * Draws rounded rectangles as rings of points around one outline, each ring with its own offset
 * and opacity. Fill, Stroke and SoftShadow differ only in the rings they choose; AddRings joins
 * neighbouring rings with triangles, and the blending between their opacities gives smooth edges.
 * Rings must be listed from the inside outwards.
 */
#include "engine/ui/shape.h"

namespace engine::shape
{

namespace
{
// The shape's outline moved outwards, with an opacity of its own. A shape is drawn as strips between such
// rings.
struct Ring
{
    float offset, opacity;
};

struct Outline
{
    Outline(const Rect& area, float asked, float pixel) : area(area)
    {
        radius = Clamp(asked, 0.0f, std::min(area.width, area.height) / 2);
        const float pixels = radius / pixel;
        // Finer with the radius in pixels: 16 pixels give 7 steps and so 32 points around. Below
        // half a pixel each corner is a single point.
        steps = pixels < 0.5f ? 0 : Clamp(static_cast<int>(std::sqrt(pixels) * 1.8f), 2, 24);
    }
    uint32_t Count() const { return static_cast<uint32_t>(steps + 1) * 4; }

    // Counter-clockwise from the right end of the lower right corner.
    Vector2 Point(uint32_t index, float offset) const
    {
        // Each corner owns steps + 1 points in a row. Corner 0 lies at the greater x and y.
        const int corner = static_cast<int>(index) / (steps + 1), step = static_cast<int>(index) % (steps + 1);
        const Vector2 side(corner == 1 || corner == 2 ? -1 : 1, corner == 2 || corner == 3 ? -1 : 1);
        const Vector2 half = area.Size() / 2.0f;
        const Vector2 center = area.Center() + side * (half - radius);
        // An inward offset ends at the middle of the shorter side, or the ring would turn inside
        // out.
        offset = std::max(offset, -std::min(half.x, half.y));
        // Further in than the radius, the arc shrinks to a sharp corner. Its points fall together
        // but keep their number, so that rings still match point by point.
        if (steps == 0 || radius + offset < 0) return center + side * (radius + offset);
        const float angle = glm::half_pi<float>() * (corner + static_cast<float>(step) / steps);
        return center + Vector2(std::cos(angle), std::sin(angle)) * (radius + offset);
    }

    Rect area;
    float radius;
    int steps;
};

void AddRings(Painter& painter, const Outline& outline, std::span<const Ring> rings, bool filled, const Paint& paint)
{
    // Kept between calls to reuse their memory, so two calls must not overlap.
    static std::vector<DrawPoint> points;
    static std::vector<uint32_t> indices;
    points.clear();
    indices.clear();
    const uint32_t count = outline.Count();
    for (const Ring& ring : rings)
        for (uint32_t i = 0; i < count; ++i)
        {
            const Vector2 position = outline.Point(i, ring.offset);
            const Vector2 share = (position - Vector2(outline.area.x, outline.area.y)) / outline.area.Size();
            Color color = Lerp(paint.lower, paint.upper, share.y);
            color.a *= ring.opacity;
            points.push_back({position,
                              color,
                              {paint.uv.x + paint.uv.width * share.x, paint.uv.y + paint.uv.height * (1 - share.y)}});
        }
    // A fan from the first point of the innermost ring, which works because the outline is convex.
    if (filled)
        for (uint32_t i = 2; i < count; ++i) indices.insert(indices.end(), {0, i - 1, i});
    for (uint32_t ring = 1; ring < rings.size(); ++ring)
        for (uint32_t i = 0; i < count; ++i)
        {
            // Points with the same index on both rings face each other; the modulo closes the
            // strip at the end.
            const uint32_t inner = (ring - 1) * count, outer = ring * count, next = (i + 1) % count;
            indices.insert(indices.end(), {inner + i, outer + i, outer + next, inner + i, outer + next, inner + next});
        }
    painter.Add(points, indices, paint.texture);
}
}

void Fill(Painter& painter, const Rect& area, float radius, const Paint& paint)
{
    if (area.width <= 0 || area.height <= 0) return;
    const float half = painter.PixelSize() / 2;
    // The edge fades over one pixel, half of it on each side of the true border.
    AddRings(painter, Outline(area, radius, half * 2), std::array<Ring, 2>{{{-half, 1}, {half, 0}}}, true, paint);
}

void Stroke(Painter& painter, const Rect& area, float radius, float width, Color color)
{
    if (area.width <= 0 || area.height <= 0) return;
    const float half = painter.PixelSize() / 2;
    // The line lies inside the area: a width of 2 with pixels of 1 gives rings at -2.5, -1.5, -0.5
    // and 0.5, full between the middle two.
    const std::array<Ring, 4> rings{{{-width - half, 0}, {-width + half, 1}, {-half, 1}, {half, 0}}};
    AddRings(painter, Outline(area, radius, half * 2), rings, false, {color, color});
}

void SoftShadow(Painter& painter, const Rect& area, float radius, float blur, Color color)
{
    if (area.width <= 0 || area.height <= 0) return;
    // Corners are never sharper than the shadow is soft.
    const float reach = std::min(blur, std::min(area.width, area.height) / 2);
    const Outline outline(area, std::max(radius, reach), painter.PixelSize());
    constexpr int Steps = 8;
    std::array<Ring, Steps + 1> rings;
    for (int i = 0; i <= Steps; ++i)
    {
        const float way = static_cast<float>(i) / Steps, left = 1 - way;
        // The opacity follows a smooth curve from 1 inside to 0 outside, with 0.84 at a quarter of
        // the way and 0.5 at half.
        rings[i] = {Lerp(-reach, blur, way), left * left * (3 - 2 * left)};
    }
    AddRings(painter, outline, rings, true, {color, color});
}

}
