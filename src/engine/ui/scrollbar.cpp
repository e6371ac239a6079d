/*
 * Places a handle by its anchors from a value and a visible share, and turns drags of the handle
 * back into values.
 */
#include "engine/ui/scrollbar.h"

namespace engine
{

SCENE_FIELDS(Scrollbar, upright, handle, value, share, changed)
SCENE_OPERATIONS(Scrollbar, SetValue)

void Scrollbar::SetValue(float to)
{
    const float before = value;
    SetSilently(to, share);
    // Compared after clamping, so dragging on beyond an end raises nothing.
    if (value != before) changed(value);
}

void Scrollbar::SetSilently(float to, float visibleShare)
{
    value = Clamp01(to);
    share = Clamp(visibleShare, 0.05f, 1.0f);
    Show();
}

void Scrollbar::Show()
{
    if (!handle) return;
    // A value of 0.5 with a share of 0.4 puts the handle at 0.3 to 0.7.
    const float begin = value * (1 - share);
    handle->anchors.min[upright] = begin;
    handle->anchors.max[upright] = begin + share;
}

// Where the finger is on the track, 0..1.
float Scrollbar::At(Vector2 pixel) const
{
    return handle->Owner().Parent()->GetInParents<Box>()->ShareAt(pixel)[upright];
}

void Scrollbar::OnDragBegin(const Pointer& pointer)
{
    if (handle) grip = At(pointer.position - pointer.delta) - value * (1 - share);
}

void Scrollbar::OnDrag(const Pointer& pointer)
{
    // With a share of 1 there is no way to go, and the division would be by zero.
    if (handle && share < 1 && IsInteractable()) SetValue((At(pointer.position) - grip) / (1 - share));
}

}
