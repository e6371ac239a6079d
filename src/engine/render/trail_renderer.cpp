/*
 * Keeps a queue of places, the oldest in front, and draws them as ribbons whose width and colour
 * follow the age of each place. The late frame drops faded places and adds or moves the newest;
 * Draw then cuts the queue into pieces after each place marked isLast.
 */
#include "engine/render/trail_renderer.h"

#include "engine/core/time.h"
#include "engine/render/billboards.h"
#include "engine/render/visibility.h"

namespace engine
{

SCENE_FIELDS(TrailRenderer, emits, life, width, widths, colors, step, flat, pictureLength)
SCENE_OPERATIONS(TrailRenderer, SetEmits, Clear)

void TrailRenderer::OnDisable()
{
    Effect::OnDisable();
    Clear();
}

// The newest place moves with the object until it is a step away from the one before.
void TrailRenderer::OnLateFrame()
{
    const double now = time::Now();
    while (!places.empty() && now - places.front().born > life) places.pop_front();
    const bool isOpen = !places.empty() && !places.back().isLast;
    if (!emits)
    {
        // Closes the piece, so that the next place begins a new one at length 0 instead of
        // bridging the gap.
        if (isOpen) places.back().isLast = true;
        return;
    }
    Place here{Owner().Position(), Owner().Up(), color, now, 0, false};
    if (!isOpen) return places.push_back(here);
    const Place* before = places.size() > 1 ? &places[places.size() - 2] : nullptr;
    // With a step of 0.25, places at 0 and 0.1 become 0 and 0.2, then 0 and 0.3; only then does
    // the newest stay and another follow it. The first place of a piece is kept even when it lies
    // close to the end of the piece before.
    if (before && !before->isLast && glm::distance(before->position, places.back().position) < step) places.pop_back();
    here.along = places.back().along + glm::distance(places.back().position, here.position);
    places.push_back(here);
}

std::optional<Bounds> TrailRenderer::Extent() const
{
    if (places.size() < 2) return std::nullopt;
    Vector3 low = places[0].position, high = low;
    for (const Place& place : places)
    {
        low = glm::min(low, place.position);
        high = glm::max(high, place.position);
    }
    return Bounds{(low + high) / 2.0f, (high - low) / 2.0f + width};
}

void TrailRenderer::Draw(Billboards& billboards, const CameraView& view) const
{
    std::vector<RibbonPoint> piece;
    for (const Place& place : places)
    {
        const float age = Clamp01(static_cast<float>(time::Now() - place.born) / std::max(life, 0.001f));
        piece.push_back({place.position, flat ? place.up : Vector3(0), width * Along(widths, age, 1.0f),
                         place.along / std::max(pictureLength, 0.001f),
                         place.color * Along(colors, age, Color{1, 1, 1, 1 - age})});
        if (!place.isLast) continue;
        DrawRibbon(billboards, view.position, piece);
        piece.clear();
    }
    // The piece still open has no last place to end it in the loop.
    DrawRibbon(billboards, view.position, piece);
}

}
