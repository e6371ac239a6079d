#include "guidance/way_around.h"

#include "engine/core/field_types.h"
#include "engine/core/object.h"

SCENE_FIELDS(WayAround, aside, length)

void WayAround::Bend(Vector3& point) const
{
    constexpr float Beside = 3, Height = 3; // metres: other streets stay as they are
    const Vector3 place = Owner().ToLocal(point);
    if (std::abs(place.x) > Beside || std::abs(place.y) > Height) return;
    const float near = Clamp01(2 - 2 * std::abs(place.z) / length); // 1 on the middle half
    point += Owner().Right() * aside * near * near * (3 - 2 * near);
}
