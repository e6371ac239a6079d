#include "traffic/driving/closed_road.h"

#include "engine/core/field_types.h"
#include "engine/core/object.h"

SCENE_FIELDS(ClosedRoad, length, width)

traffic::Guest ClosedRoad::Place() const
{
    traffic::Guest place;
    place.position = Owner().Position();
    place.way = Owner().Forward();
    place.form.length = length;
    place.form.width = width * Owner().Scale().x;
    return place;
}
