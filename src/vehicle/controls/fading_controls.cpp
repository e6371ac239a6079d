#include "vehicle/controls/fading_controls.h"

#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/ui/interface.h"
#include "engine/ui/toggle.h"
#include "vehicle/cameras/my_car_camera.h"

SCENE_FIELDS(FadingControls, controls, instead, keys, wheel, faded)

void FadingControls::OnFrame()
{
    constexpr float Duration = 0.4f; // seconds
    constexpr float Faint = 0.5f;    // opacity
    if (IsPointed())
        usesKeys = false;
    else if (input::Axis("Horizontal") != 0 || input::Axis("Vertical") != 0)
        usesKeys = true;
    share = MoveToward(share, usesKeys, time::RealDelta() / Duration);
    // The engine's button stays as long as it has to be pressed.
    const auto isAwaited = [](const Object& control) {
        const auto* toggle = control.Get<engine::Toggle>();
        return toggle && toggle->IsInteractable();
    };
    for (const Ref<engine::Group>& control : controls)
        if (control) control->opacity = isAwaited(control->Owner()) ? 1 : Lerp(1, faded, share);
    for (const Ref<engine::Group>& other : instead)
        if (other) other->opacity = share;
    const auto views = MyCarCamera::Instance();
    if (wheel) wheel->opacity = views && views->CurrentCarView() == CarViews::INTERIOR ? Faint : 1;
    // They stay while their control dims, and go with the whole display alone.
    const auto* display = Owner().GetInParents<engine::Group>();
    const float shown = display ? display->opacity : 1;
    for (const Ref<engine::Group>& key : keys)
        if (key) key->opacity = shown;
}

// By a finger, or by a mouse that moves.
bool FadingControls::IsPointed()
{
    const std::optional<Vector2> last = std::exchange(mouse, input::MousePosition());
    const bool hasFinger =
        std::ranges::any_of(input::Touches(), [](const input::Touch& touch) { return !ui::IsKey(touch.finger); });
    return hasFinger || (last && mouse && *last != *mouse);
}
