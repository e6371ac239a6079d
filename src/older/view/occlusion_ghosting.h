// Lets the player see where marked things are that the camera doesn't draw at the moment, as those that are too far away for their
// layer: they turn see-through.
#pragma once

#include "vehicle/cameras/auto_transparent.h"

// The mark; stands on the object of a renderer.
class GhostEffect : public Component
{
    COMPONENT(GhostEffect)

public:
    bool isVisible = true;       // to any camera
    std::optional<int> ownLayer; // while it is drawn on another one

private:
    void OnVisible() override { isVisible = true; }
    void OnInvisible() override { isVisible = false; }
};

class OcclusionGhosting : public CoreMonoBeh
{
    COMPONENT(OcclusionGhosting)

public:
    FadeSettings settings;

private:
    void CoreInitSetup() override;
    void CoreAwake() override;
    void CoreUpdate() override;
    static bool IsLeftOut(GhostEffect& ghost, const MeshRenderer& renderer);

    std::vector<Ref<GhostEffect>> GhostingObjects; // that the scene began with
};
