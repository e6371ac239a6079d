#include "ui/garage/mouse_orbit_improved.h"

#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "ui/garage/base_garage.h"

SCENE_FIELDS(MouseOrbitImproved, garageBaseObject, view, panels, ownSpeed, patience, looksRound, restsAgain)
SCENE_NEEDS(MouseOrbitImproved, garageBaseObject, view, panels)

void MouseOrbitImproved::OnFrame()
{
    constexpr float Linger = 0.7f, Gone = 0.01f; // seconds; what has no opacity at all can't be touched
    const float delta = time::Delta();
    rested = view->IsTurned() ? 0 : rested + delta;
    const bool wasLookedAt = std::exchange(isLookedAt, view->IsTurned() || (isLookedAt && rested < Linger));
    if (isLookedAt != wasLookedAt) isLookedAt ? looksRound() : restsAgain();
    panels->opacity = Lerp(panels->opacity, isLookedAt ? Gone : 1.0f, 1 - std::exp(-8 * delta));
    float& speed = garageBaseObject->YAngle;
    speed = Lerp(speed, rested > patience ? ownSpeed : 0, 1 - std::exp(-4 * delta));
}

// Each car comes in from its best side.
void MouseOrbitImproved::OnLateFrame()
{
    const auto garage = BaseGarage::Instance();
    Object* car = garage ? garage->CurrentVisibleCar() : nullptr;
    if (car == shown.Get()) return;
    shown = car;
    garageBaseObject->YAngle = rested = 0;
    garageBaseObject->ResetRoration();
    view->LookFromFront();
}
