#include "older/view/sight_helpers.h"

#include "engine/core/field_types.h"
#include "engine/render/mesh_renderer.h"

SCENE_FIELDS(CullingOffTrigger)
SCENE_FIELDS(ObstacleHider)
SCENE_FIELDS(ShadowIgnoreLayers)

void CullingOffTrigger::SeeAll(bool on)
{
    Camera* camera = Camera::Main();
    if (camera && std::exchange(seesAll, on) != on) std::swap(camera->layerDistances, limits);
}

void CullingOffTrigger::OnTriggerEnter(Collider& other)
{
    if (other.Owner().HasTag("Car")) SeeAll(true);
}

void CullingOffTrigger::OnTriggerExit(Collider& other)
{
    if (other.Owner().HasTag("Car")) SeeAll(false);
}

void ObstacleHider::Show(bool on) const
{
    for (auto* part : Owner().GetAllInChildren<MeshRenderer>(true)) part->SetEnabled(on);
}

void ObstacleHider::OnTriggerEnter(Collider& other)
{
    if (other.Owner().HasTag("Car")) Show(false);
}

void ObstacleHider::OnTriggerExit(Collider& other)
{
    if (other.Owner().HasTag("Car")) Show(true);
}

void ShadowIgnoreLayers::OnCreate()
{
    for (auto* part : Owner().GetAllInChildren<MeshRenderer>(true)) part->castsShadow = false;
}
