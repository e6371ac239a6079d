#include "older/view/occlusion_ghosting.h"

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
        if (auto* renderer = ghost && !ghost->isVisible ? ghost->Get<MeshRenderer>() : nullptr)
            requestFade(*renderer, settings);
}
