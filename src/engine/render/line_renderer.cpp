#include "engine/render/line_renderer.h"

#include "engine/core/time.h"
#include "engine/render/billboards.h"
#include "engine/render/visibility.h"

namespace engine
{

SCENE_FIELDS(LineRenderer, points, local, width, widths, colors, flat, pictureLength, pictureStart, speed)

std::optional<Bounds> LineRenderer::Extent() const
{
    if (points.size() < 2) return std::nullopt;
    Vector3 low(std::numeric_limits<float>::max()), high(-low);
    for (Vector3 point : points)
    {
        if (local) point = Owner().ToWorld(point);
        low = glm::min(low, point - width);
        high = glm::max(high, point + width);
    }
    return Bounds{(low + high) / 2.0f, (high - low) / 2.0f};
}

void LineRenderer::Draw(Billboards& billboards, const CameraView& view) const
{
    std::vector<float> lengths{0}; // up to each point
    for (size_t i = 1; i < points.size(); ++i)
        lengths.push_back(lengths.back() + glm::distance(points[i - 1], points[i]));
    const float whole = std::max(lengths.back(), 0.001f), picture = pictureLength > 0 ? pictureLength : whole;
    const float moved = static_cast<float>(std::fmod((time::Now() * speed - pictureStart) / picture, 1.0));

    std::vector<RibbonPoint> ribbon;
    for (size_t i = 0; i < points.size(); ++i)
    {
        const float share = lengths[i] / whole;
        ribbon.push_back({local ? Owner().ToWorld(points[i]) : points[i], flat ? Up : Vector3(0),
                          width * Along(widths, share, 1.0f), lengths[i] / picture - moved,
                          color * Along(colors, share, Color())});
    }
    DrawRibbon(billboards, view.position, ribbon);
}

}
