#include "traffic/driving/closed_road.h"

#include "engine/core/field_types.h"
#include "engine/core/object.h"

SCENE_FIELDS(ClosedRoad, length, width, onFoot)

traffic::Guest ClosedRoad::Place() const
{
    traffic::Guest place;
    place.position = Owner().Position();
    place.way = Owner().Forward();
    place.form.length = length;
    place.form.width = width * Owner().Scale().x;
    return place;
}

bool ClosedRoad::IsClosedOnFoot(engine::Vector3 place)
{
    return std::ranges::any_of(all, [&](const auto& one) {
        if (!one || one->onFoot <= 0) return false;
        const engine::Vector3 inside = one->Owner().ToLocal(place);
        return std::abs(inside.z) < one->length / 2 && std::abs(inside.x) < one->onFoot / 2;
    });
}
