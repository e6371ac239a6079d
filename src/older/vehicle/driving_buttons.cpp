/*
 * Ends the blinking at the start for a player who has driven before, and otherwise hides the
 * brake. A press ends it too. The animator is switched off before the colour is reset, so that it
 * can't write over it.
 */
#include "older/vehicle/driving_buttons.h"

#include "core/state/progress.h"
#include "engine/animation/animator.h"
#include "engine/core/field_types.h"
#include "engine/ui/image.h"

SCENE_FIELDS(DrivingButtons, isAcce, isBrake)
SCENE_OPERATIONS(DrivingButtons, isDown, isUp)

void DrivingButtons::OnStart()
{
    if (KRVGameConstants::HasDriven == 1)
        EndBlinking();
    else if (isBrake)
        Owner().SetActive(false);
}

void DrivingButtons::isDown()
{
    isPressed = blinked = true;
    EndBlinking();
}

void DrivingButtons::EndBlinking()
{
    if (auto* animator = Get<Animator>()) animator->SetEnabled(false);
    if (auto* image = Get<Image>()) image->color = {};
}
