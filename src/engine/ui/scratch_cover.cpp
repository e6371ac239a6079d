/*
 * Keeps a grid of opacities over its box and lowers them where fingers pass. OnFrame turns each
 * touch into a stroke from its last place to its present one, Rub sets dabs of the brush along
 * that stroke, and Draw lays the sprite over the grid with the opacities as vertex alpha. Progress
 * is counted from the same grid. The grid is empty until Restore builds it, which Rub and Draw do
 * on demand, and whatever writes to it must also raise the change counter.
 */
#include "engine/ui/scratch_cover.h"

#include "engine/input/input.h"
#include "engine/ui/box.h"
#include "engine/ui/interface.h"
#include "engine/ui/painter.h"

namespace engine
{

SCENE_FIELDS(ScratchCover, sprite, brushSize, brush, progressed)
SCENE_OPERATIONS(ScratchCover, Restore)

namespace
{
constexpr float CellSize = 8; // units
}

void ScratchCover::Restore()
{
    const Vector2 size = Owner().GetInParents<Box>()->Size();
    // A box 80 by 40 units gets 10 by 5 cells and thus 11 by 6 corners. At least one cell each way
    // keeps later divisions by columns and rows away from zero.
    columns = std::max(1, static_cast<int>(size.x / CellSize));
    rows = std::max(1, static_cast<int>(size.y / CellSize));
    left.assign(static_cast<size_t>(columns + 1) * (rows + 1), 1);
    // A finger that is still down begins a new stroke, with no line from where it was before.
    fingers.clear();
    ++changes;
}

float ScratchCover::Progress() const { return ProgressOf({0, 0}, {1, 1}); }

float ScratchCover::ProgressAbove(const Box& element) const
{
    const Box& box = *Owner().GetInParents<Box>();
    const Rect all = box.Area(), covered = element.Area();
    const Vector2 corner(covered.x, covered.y);
    // Goes by way of the screen, since the element may have another parent and scale than the
    // cover.
    const auto share = [&](Vector2 point) {
        return (box.FromScreen(element.ToScreen(point)) - Vector2(all.x, all.y)) / all.Size();
    };
    return ProgressOf(share(corner), share(corner + covered.Size()));
}

float ScratchCover::ProgressOf(Vector2 low, Vector2 high) const
{
    int gone = 0, all = 0;
    for (size_t i = 0; i < left.size(); ++i)
    {
        const auto column = static_cast<float>(i % static_cast<size_t>(columns + 1));
        const auto row = static_cast<float>(i / static_cast<size_t>(columns + 1));
        const Vector2 share = Vector2(column, row) / Vector2(columns, rows);
        // Corners right on the border of the part count as well.
        if (glm::any(glm::lessThan(share, low)) || glm::any(glm::greaterThan(share, high))) continue;
        ++all;
        // A corner counts as rubbed off once less than half of its opacity is left.
        gone += left[i] < 0.5f;
    }
    // No corner is found before the first Restore, or where the part lies between the grid's
    // corners.
    return all == 0 ? 0 : static_cast<float>(gone) / static_cast<float>(all);
}

float ScratchCover::BrushAt(Vector2 share) const
{
    // A share of exactly 1 is outside, so that x below stays less than the width.
    if (glm::any(glm::lessThan(share, Vector2(0))) || glm::any(glm::greaterThanEqual(share, Vector2(1)))) return 0;
    if (brush && !brush->pixels.empty())
    {
        const auto x = static_cast<size_t>(share.x * static_cast<float>(brush->width));
        // Image rows run downwards, shares upwards. With height - 1, a share of 0 gives the last
        // row, not one beyond it.
        const auto y = static_cast<size_t>((1 - share.y) * static_cast<float>(brush->height - 1));
        return brush->pixels[(y * brush->width + x) * 4 + 3] / 255.0f;
    }
    // Full up to three quarters of the radius, then fading: a distance of 0.375 gives 1, 0.4375
    // gives 0.5 and 0.5 gives 0.
    return Clamp01((1 - glm::distance(share, Vector2(0.5f)) * 2) * 4);
}

void ScratchCover::RubAt(Vector2 point, const Rect& area)
{
    const Vector2 cell = area.Size() / Vector2(columns, rows), low = point - Vector2(brushSize / 2);
    for (int row = 0; row <= rows; ++row)
        for (int column = 0; column <= columns; ++column)
        {
            const Vector2 corner = Vector2(area.x, area.y) + cell * Vector2(column, row);
            float& opacity = left[static_cast<size_t>(row) * (columns + 1) + column];
            // Takes the minimum and doesn't subtract: the dabs of a stroke overlap, and
            // subtracting would wear its soft edge away.
            opacity = std::min(opacity, 1 - BrushAt((corner - low) / brushSize));
        }
}

void ScratchCover::Rub(Vector2 from, Vector2 to)
{
    if (left.empty()) Restore();
    const float before = Progress();
    const Rect area = Owner().GetInParents<Box>()->Area();
    // Dabs are at most a quarter of the brush apart: with a brush of 90, a way of 100 makes 5
    // steps of 20. A tap has no length but still one step, so the division below holds.
    const int steps = 1 + static_cast<int>(glm::distance(from, to) / (brushSize / 4));
    for (int i = 0; i <= steps; ++i) RubAt(Lerp(from, to, static_cast<float>(i) / static_cast<float>(steps)), area);
    ++changes;
    if (const float now = Progress(); now != before) progressed(now);
}

// Nothing else than its own neighbourhood lies under the finger.
bool ScratchCover::IsFree(Vector2 pixel) const
{
    const std::vector<Object*> at = ui::ObjectsAt(pixel);
    const Object* around = Owner().Parent();
    // The first object hit must lie below the cover's parent or be above that parent in the tree.
    // One from another branch blocks the finger.
    return at.empty() || !around || at.front()->IsChildOf(*around) || around->IsChildOf(*at.front());
}

void ScratchCover::OnFrame()
{
    const Box* box = Owner().GetInParents<Box>();
    std::map<int, Vector2> now;
    // Works on a copy, as Rub calls the listeners of progressed in the middle of the loop.
    for (const input::Touch& touch : std::vector(input::Touches()))
    {
        const Vector2 point = box->FromScreen(touch.position);
        const auto before = fingers.find(touch.finger);
        if (before == fingers.end() && touch.phase == input::Phase::Ended) continue; // pressed what was there before
        // Copied out before Rub, which may call Restore and so empty the map that the iterator
        // points into.
        const Vector2 from = before == fingers.end() ? point : before->second;
        if ((box->Area().Contains(point) || box->Area().Contains(from)) && IsFree(touch.position)) Rub(from, point);
        if (touch.phase != input::Phase::Ended) now[touch.finger] = point;
    }
    // Fingers that ended or vanished drop out here, so their number starts afresh when it is
    // pressed again.
    fingers = std::move(now);
}

bool ScratchCover::Describe(Fingerprint& print) const
{
    // The counter stands for the whole grid, which isn't added itself.
    print.Add(color, sprite.Get(), changes);
    return true;
}

void ScratchCover::Draw(Painter& painter, const Rect& area)
{
    if (left.empty()) Restore();
    const float scale = sprite ? std::max(area.width / sprite->Size().x, area.height / sprite->Size().y) : 1;
    const TextureAtlas::Region place =
        sprite ? sprite->At(scale * painter.SharpScale(), painter.atlas) : painter.atlas.White(nullptr);
    std::vector<DrawPoint> points;
    std::vector<uint32_t> indices;
    for (int row = 0; row <= rows; ++row)
        for (int column = 0; column <= columns; ++column)
        {
            const Vector2 share(static_cast<float>(column) / columns, static_cast<float>(row) / rows);
            // Points are added in the order of the grid, so this index also finds the corner's
            // opacity.
            const auto index = static_cast<uint32_t>(points.size());
            points.push_back({Vector2(area.x, area.y) + area.Size() * share,
                              color.WithAlpha(color.a * left[index]),
                              {place.uv.x + place.uv.width * share.x, place.uv.y + place.uv.height * (1 - share.y)}});
            if (column == columns || row == rows) continue;
            const uint32_t above = index + columns + 1;
            // Cells whose four corners are all clear get no triangles. Their points stay, or the
            // indices would shift.
            if (left[index] + left[index + 1] + left[above] + left[above + 1] > 0)
                indices.insert(indices.end(), {index, index + 1, above + 1, index, above + 1, above});
        }
    painter.Add(points, indices, place.page);
}

Event<std::string>& ScratchMessage(const std::string& name)
{
    // References into a std::map stay valid as it grows, so sender and listener may ask for a name
    // in either order.
    static std::map<std::string, Event<std::string>> messages;
    return messages[name];
}

}
