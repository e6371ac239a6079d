#include "older/vehicle/driving_buttons.h"

#include "engine/animation/animator.h"
#include "engine/core/field_types.h"
#include "engine/storage/stored.h"
#include "engine/ui/image.h"

SCENE_FIELDS(DrivingButtons, isAcce, isBrake)
SCENE_OPERATIONS(DrivingButtons, isDown, isUp)

namespace
{
Stored<int> FirstTime{"First Time", 0}; // 1 once a level has been driven
}

void DrivingButtons::OnStart()
{
    if (FirstTime == 1)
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
