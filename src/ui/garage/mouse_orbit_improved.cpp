#include "ui/garage/mouse_orbit_improved.h"

#include "engine/app/screen.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/ui/interface.h"
#include "ui/garage/base_garage.h"

SCENE_FIELDS(MouseOrbitImproved, garageBaseObject, panels, degreesAcross, keySpeed, ownSpeed, patience)
SCENE_NEEDS(MouseOrbitImproved, garageBaseObject)

void MouseOrbitImproved::OnDrag(const Pointer& pointer)
{
    dragged -= pointer.delta.x / static_cast<float>(screen::Width()) * degreesAcross;
}

void MouseOrbitImproved::OnFrame()
{
    const float delta = time::Delta();
    if (delta <= 0) return;
    const int key = ui::FreePointOf(Owner()) ? input::IsKeyDown("A") - input::IsKeyDown("D") : 0;
    const float wanted = key ? static_cast<float>(key) * keySpeed : dragged / delta;
    const bool isTouched = key || isHeld;
    rested = isTouched ? 0 : rested + delta;
    const float own = rested > patience ? ownSpeed : 0;
    constexpr float Linger = 0.7f, Gone = 0.01f; // seconds; what has no opacity at all can't be touched
    isLookedAt = key || dragged != 0 || (isLookedAt && rested < Linger);
    if (panels) panels->opacity = Lerp(panels->opacity, isLookedAt ? Gone : 1.0f, 1 - std::exp(-8 * delta));
    float& speed = garageBaseObject->YAngle; // what a finger leaves behind dies away
    speed = isTouched ? wanted : Lerp(speed, own, 1 - std::exp(-4 * delta));
    dragged = 0;
}

void MouseOrbitImproved::OnLateFrame()
{
    const auto garage = BaseGarage::Instance();
    Object* car = garage ? garage->CurrentVisibleCar() : nullptr;
    if (car == shown.Get()) return;
    shown = car;
    garageBaseObject->YAngle = rested = 0;
    garageBaseObject->ResetRoration(); // its best side
}
