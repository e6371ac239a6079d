#include "engine/ui/layout.h"

#include "engine/ui/fit_content.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout_element.h"

namespace engine
{

SCENE_FIELDS(HorizontalLayout)
SCENE_FIELDS(VerticalLayout)
SCENE_FIELDS(Layout, padding, align)
SCENE_FIELDS(LineLayout, spacing, reversed, setsWidth, setsHeight, fillsWidth, fillsHeight)
SCENE_FIELDS(GridLayout, cellSize, spacing, columns, byColumns)
SCENE_FIELDS(LayoutElement, ignoresLayout, minWidth, minHeight, width, height, flexibleWidth, flexibleHeight)
SCENE_FIELDS(FitContent, width, height)

namespace
{
// What the content of an element wants; below 0 where it has no opinion.
float WantedByContent(const Object& object, int axis)
{
    float wanted = -1;
    for (Graphic* graphic : object.GetAll<Graphic>())
        wanted =
            std::max(wanted, axis ? graphic->PreferredHeight(object.Get<Box>()->Size().x) : graphic->PreferredWidth());
    if (Layout* layout = object.Get<Layout>(); layout && layout->IsRunning())
        wanted = std::max(wanted, layout->Needed(axis));
    return wanted;
}
}

float Layout::Wanted(const Box& element, int axis)
{
    const auto* says = element.Get<LayoutElement>();
    float wanted = says ? (axis ? says->height : says->width) : -1;
    if (wanted < 0) wanted = WantedByContent(element.Owner(), axis);
    if (wanted < 0) wanted = element.size[axis];
    return says ? std::max(wanted, axis ? says->minHeight : says->minWidth) : wanted;
}

std::vector<Box*> Layout::Children() const
{
    std::vector<Box*> boxes;
    for (Object* child : Owner().Children())
    {
        if (!child->IsSwitchedOn()) continue;
        const auto* element = child->Get<LayoutElement>();
        if (Box* box = child->Get<Box>(); box && !(element && element->ignoresLayout)) boxes.push_back(box);
    }
    return boxes;
}

float Layout::StartOf(int axis, float length) const
{
    const float room = Get<Box>()->Size()[axis] - PaddingOf(axis);
    const int place = axis ? static_cast<int>(align) / 3 : static_cast<int>(align) % 3; // 0, 1 or 2
    return (axis ? padding.w : padding.x) + (room - length) * static_cast<float>(place) / 2;
}

void Layout::Put(Box& child, int axis, float start, float length)
{
    const Vector2 pivot = child.Pivot();
    child.pivot = pivot; // it no longer follows the anchors, which change here
    child.anchors.min[axis] = child.anchors.max[axis] = static_cast<float>(axis);
    child.size[axis] = length;
    child.position[axis] = axis ? -start - (1 - pivot.y) * length : start + pivot.x * length;
}

float LineLayout::LengthOf(const Box& child, int axis) const
{
    const auto* fit = child.Get<FitContent>();
    return Sets(axis) || (fit && (axis ? fit->height : fit->width)) ? Wanted(child, axis) : child.size[axis];
}

float LineLayout::Needed(int axis)
{
    float needed = 0;
    const std::vector<Box*> children = Children();
    for (Box* child : children)
        needed = axis == along ? needed + LengthOf(*child, axis) : std::max(needed, LengthOf(*child, axis));
    if (axis == along && !children.empty()) needed += spacing * static_cast<float>(children.size() - 1);
    return needed + PaddingOf(axis);
}

void LineLayout::Arrange(int axis)
{
    std::vector<Box*> children = Children();
    const float room = Get<Box>()->Size()[axis] - PaddingOf(axis);
    if (axis != along)
    {
        for (Box* child : children)
        {
            const float length = Fills(axis) ? room : LengthOf(*child, axis);
            Put(*child, axis, StartOf(axis, length), length);
        }
        return;
    }
    if (reversed) std::ranges::reverse(children);
    float left = room - (Needed(axis) - PaddingOf(axis));
    auto partOf = [&](const Box& child) {
        const auto* element = child.Get<LayoutElement>();
        const float asked = element ? (axis ? element->flexibleHeight : element->flexibleWidth) : -1;
        return asked >= 0 ? asked : Fills(axis) ? 1.0f : 0.0f;
    };
    auto spareOf = [&](const Box& child) {
        const auto* element = child.Get<LayoutElement>();
        const float least = element ? (axis ? element->minHeight : element->minWidth) : -1;
        return least >= 0 ? std::max(0.0f, LengthOf(child, axis) - least) : 0.0f;
    };
    float parts = 0, spare = 0;
    for (Box* child : children)
    {
        parts += partOf(*child);
        spare += spareOf(*child);
    }
    const float shrink = left < 0 && spare > 0 ? std::min(1.0f, -left / spare) : 0;
    left += shrink * spare;
    // Where no part grows, what is left over stays beside them all.
    float at = StartOf(axis, parts > 0 && left > 0 ? room : room - left);
    for (Box* child : children)
    {
        float length = LengthOf(*child, axis) - shrink * spareOf(*child);
        if (parts > 0 && (left > 0 || Fills(axis))) length = std::max(0.0f, length + left * partOf(*child) / parts);
        Put(*child, axis, at, length);
        at += length + spacing;
    }
}

// Elements that lie side by side, before the next ones follow.
int GridLayout::Across() const
{
    if (columns > 0) return columns;
    const int axis = byColumns ? 1 : 0;
    const float room = Get<Box>()->Size()[axis] - PaddingOf(axis);
    return std::max(1, static_cast<int>((room + spacing[axis] + 0.01f) / (cellSize[axis] + spacing[axis])));
}

float GridLayout::Needed(int axis)
{
    const int count = static_cast<int>(Children().size()), across = Across();
    const int cells = IsAlong(axis) ? (count + across - 1) / across : std::min(count, across);
    return static_cast<float>(cells) * (cellSize[axis] + spacing[axis]) - (cells ? spacing[axis] : 0) + PaddingOf(axis);
}

void GridLayout::Arrange(int axis)
{
    const std::vector<Box*> children = Children();
    const float start = StartOf(axis, Needed(axis) - PaddingOf(axis));
    for (int i = 0; i < static_cast<int>(children.size()); ++i)
    {
        const int cell = IsAlong(axis) ? i / Across() : i % Across();
        Put(*children[i], axis, start + static_cast<float>(cell) * (cellSize[axis] + spacing[axis]), cellSize[axis]);
    }
}

void FitContent::Apply(int axis)
{
    Box* box = Get<Box>();
    if (!box || !(axis ? height : width)) return;
    Vector2 size = box->Size();
    size[axis] = Layout::Wanted(*box, axis);
    box->Resize(size);
}

}
