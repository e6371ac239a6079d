/*
 * Turns a finger's place on the track into a value within a range and shows it through the anchors
 * of a fill and a handle. Presses and drags both go through Follow to SetValue.
 */
#include "engine/ui/slider.h"

namespace engine
{

SCENE_FIELDS(Slider, value, min, max, wholeNumbers, way, fill, handle, changed)
SCENE_OPERATIONS(Slider, SetValue, SetSilently)

void Slider::SetValue(float to)
{
    const float before = value;
    SetSilently(to);
    if (value != before) changed(value);
}

void Slider::SetSilently(float to)
{
    // Rounds first and clamps last, so that rounding can't lead out of the range.
    value = Clamp(wholeNumbers ? std::round(to) : to, min, max);
    Show();
}

void Slider::SetRange(float from, float to)
{
    min = from;
    max = to;
    // Brings the old value into the new range and reports it if that changed it.
    SetValue(value);
}

void Slider::OnPointerDown(const Pointer& pointer)
{
    Control::OnPointerDown(pointer);
    // A press alone already moves the value to the finger.
    Follow(pointer);
}

void Slider::Follow(const Pointer& pointer)
{
    if (!IsInteractable()) return;
    // The handle moves within its parent, which may be narrower than the whole slider.
    const Object* track = handle ? handle->Owner().Parent() : fill ? fill->Owner().Parent() : nullptr;
    const Box* box = track ? track->Get<Box>() : Get<Box>();
    if (!box) return;
    const Vector2 at = box->ShareAt(pointer.position);
    const float share = way == Way::LeftToRight || way == Way::RightToLeft ? at.x : at.y;
    SetValue(Lerp(min, max, way == Way::RightToLeft || way == Way::TopToBottom ? 1 - share : share));
}

void Slider::Show()
{
    const int axis = way == Way::LeftToRight || way == Way::RightToLeft ? 0 : 1;
    const bool backwards = way == Way::RightToLeft || way == Way::TopToBottom;
    const float share = backwards ? 1 - Share() : Share();
    if (fill)
    {
        // From right to left, a value of 0.3 in 0..1 gives a share of 0.7, and the fill covers 0.7
        // to 1.
        fill->anchors.min[axis] = backwards ? share : 0;
        fill->anchors.max[axis] = backwards ? 1 : share;
    }
    if (!handle) return;
    handle->pivot = handle->Pivot(); // its middle stands at the value, not its end
    // Equal anchors don't stretch the handle along this axis.
    handle->anchors.min[axis] = handle->anchors.max[axis] = share;
}

}
