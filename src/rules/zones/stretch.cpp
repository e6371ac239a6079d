#include "rules/zones/stretch.h"

#include "engine/core/field_types.h"

SCENE_FIELDS(Stretch, length, zones)
SCENE_NEEDS(Stretch, zones)

void Stretch::OnCreate()
{
    for (const auto& zone : zones)
    {
        const Vector3 along = glm::abs(glm::inverse(zone->LocalRotation()) * engine::Forward);
        zone->SetLocalScale(Vector3(1) + along * (length - 1));
    }
}
