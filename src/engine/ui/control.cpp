/*
 * Pointer hooks count the fingers over and on the control, and Animate turns these counts into a
 * look, with disabled before pressed before over. Colour and paleness blend towards their goal
 * while the size swings on a spring. Whether it reacts is passed in by the caller of Animate.
 */
#include "engine/ui/control.h"

#include "engine/ui/group.h"
#include "engine/ui/interface.h"

namespace engine
{

SCENE_FIELDS(ControlLook, over, pressed, disabled, paleness, pressedScale, overScale, duration)
SCENE_FIELDS(Control, interactable, look)
SCENE_OPERATIONS(Control, SetInteractable)

bool Control::IsInteractable() const
{
    if (!interactable) return false;
    // The nearest group speaks first, the one on this object included; a group that ignores its
    // parents ends the walk, but only after its own interactable was asked.
    for (const Object* object = &Owner(); object; object = object->Parent())
        if (const Group* group = object->Get<Group>(); group && group->IsRunning())
        {
            if (!group->interactable) return false;
            if (group->ignoresParents) return true;
        }
    return true;
}

bool Control::IsSelected() const { return ui::Selected() == &Owner(); }

void Control::OnDisable()
{
    // Forgets fingers still on it; an exit or release that comes later is held at 0 by the hooks
    // below.
    over = down = 0;
    shown = hovered = false;
}

void Control::OnPointerEnter(const Pointer&) { ++over; }
void Control::OnPointerExit(const Pointer&) { over = std::max(0, over - 1); }
void Control::OnPointerDown(const Pointer&) { ++down; }
void Control::OnPointerUp(const Pointer&) { down = std::max(0, down - 1); }

void Control::Animate(float delta, bool reacts)
{
    const bool isDown = reacts && down > 0, isOver = reacts && IsPointerOver();
    const Color color = !reacts ? look.disabled : isDown ? look.pressed : isOver ? look.over : Color();
    const float paleness = reacts ? 0 : look.paleness;
    const float scale = isDown ? look.pressedScale : isOver ? look.overScale : 1;
    // The first step after enabling jumps to the look instead of animating from an old one.
    if (!std::exchange(shown, true))
    {
        shownColor = color;
        shownScale = scale;
        shownPaleness = paleness;
        scaleSpeed = 0;
        return;
    }
    const float way = look.duration > 0 ? Clamp01(delta / look.duration) : 1;
    shownColor = Lerp(shownColor, color, way);
    shownPaleness = Lerp(shownPaleness, paleness, way);
    // A spring that swings a little past its end: that makes a button feel like one.
    constexpr float Stiffness = 900, Friction = 34, LongestStep = 0.008f;
    // Short steps keep the spring stable in slow frames. Pressed from 1 to 0.94, the first full
    // step gives a speed of -0.432 and a scale of about 0.9965.
    for (float left = std::min(delta, 0.1f); left > 0; left -= LongestStep)
    {
        const float step = std::min(left, LongestStep);
        scaleSpeed += ((scale - shownScale) * Stiffness - scaleSpeed * Friction) * step;
        shownScale += scaleSpeed * step;
    }
    if (std::abs(scale - shownScale) < 0.0005f && std::abs(scaleSpeed) < 0.01f)
    {
        shownScale = scale;
        scaleSpeed = 0;
    }
}

}
