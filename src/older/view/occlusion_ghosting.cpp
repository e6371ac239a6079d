#include "older/view/occlusion_ghosting.h"

#include "engine/render/visibility.h"

SCENE_FIELDS(GhostEffect)
SCENE_FIELDS(OcclusionGhosting, settings)

// Before the fades, so that they hear of it in the same frame.
void OcclusionGhosting::CoreInitSetup() { UM_SETTINGS_UPDATE = {150, true, true}; }

void OcclusionGhosting::CoreAwake()
{
    for (GhostEffect* ghost : FindComponents<GhostEffect>()) GhostingObjects.push_back(ghost);
}

void OcclusionGhosting::CoreUpdate()
{
    for (const Ref<GhostEffect>& ghost : GhostingObjects)
        if (auto* renderer = ghost ? ghost->Get<MeshRenderer>() : nullptr)
            if (IsLeftOut(*ghost, *renderer) || !ghost->isVisible) requestFade(*renderer, settings);
}

// What its own layer would hide is drawn on one that has no limits.
bool OcclusionGhosting::IsLeftOut(GhostEffect& ghost, const MeshRenderer& renderer)
{
    Object& object = ghost.Owner();
    const Camera* camera = Camera::Main();
    const int layer = ghost.ownLayer.value_or(object.layer);
    const bool isLeftOut = camera && !CameraView(*camera).ShowsLayerAt(layer, renderer.WorldBounds());
    if (isLeftOut == ghost.ownLayer.has_value()) return isLeftOut;
    object.layer = isLeftOut ? 0 : layer;
    ghost.ownLayer = isLeftOut ? std::optional(layer) : std::nullopt;
    return isLeftOut;
}
