#include "ui/garage/mouse_orbit_improved.h"

#include "engine/app/screen.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/ui/interface.h"

SCENE_FIELDS(MouseOrbitImproved, garageBaseObject, degreesAcross, keySpeed, ownSpeed, patience)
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
    speed = isTouched ? wanted : Lerp(speed, own, 1 - std::exp(-4 * delta));
    dragged = 0;
    garageBaseObject->SetRotation(AngleAxis(speed * delta, Up) * garageBaseObject->Rotation());
}
