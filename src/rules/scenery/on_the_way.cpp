#include "rules/scenery/on_the_way.h"

#include "engine/core/field_types.h"
#include "rules/player_car.h"

SCENE_FIELDS(ShownNear, objects, distance)
SCENE_NEEDS(ShownNear, objects)
SCENE_FIELDS(OwnSign, sign, asks)

void ShownNear::OnFrame()
{
    const Object* car = PlayerCar();
    const bool isNear = car && glm::distance(car->Position(), Owner().Position()) < distance;
    for (const auto& object : objects)
        if (object && object->IsSwitchedOn() != isNear) object->SetActive(isNear);
}
