#include "vehicle/controls/fading_controls.h"

#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/ui/interface.h"
#include "vehicle/cameras/my_car_camera.h"

SCENE_FIELDS(FadingControls, controls, keys, driveKeys, wheel, known, faded)

void FadingControls::OnFrame()
{
    constexpr float Duration = 0.4f; // seconds
    constexpr float Faint = 0.5f;    // opacity
    if (IsPointed())
        usesKeys = false;
    else if (input::Axis("Horizontal") != 0 || input::Axis("Vertical") != 0)
        usesKeys = true;
    driven = usesKeys ? driven + time::RealDelta() : 0;
    share = MoveToward(share, usesKeys, time::RealDelta() / Duration);
    for (const Ref<engine::Group>& control : controls)
        if (control) control->opacity = Lerp(1, faded, share);
    const auto views = MyCarCamera::Instance();
    if (wheel) wheel->opacity = views && views->CurrentCarView() == CarViews::INTERIOR ? Faint : 1;
    // They stay while the control around them fades, and go with the whole display alone.
    const auto* display = Owner().GetInParents<engine::Group>();
    const float shown = display ? display->opacity : 1;
    for (const Ref<engine::Group>& key : keys)
        if (key) key->opacity = shown;
    for (const Ref<engine::Group>& key : driveKeys)
        if (key) key->opacity = shown * Clamp01((known - driven) / Duration);
}

// By a finger, or by a mouse that moves.
bool FadingControls::IsPointed()
{
    const std::optional<Vector2> last = std::exchange(mouse, input::MousePosition());
    const bool hasFinger =
        std::ranges::any_of(input::Touches(), [](const input::Touch& touch) { return !ui::IsOwnFinger(touch.finger); });
    return hasFinger || (last && mouse && *last != *mouse);
}
