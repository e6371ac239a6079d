// People and things that simply walk: straight on, or after numbered signs.
#pragma once

#include "engine/physics/rigid_body.h"
#include "engine/render/mesh_renderer.h"

// Straight on, while it is in view. Beside a SmartPedestrian it only says how fast that one is.
class MoveForward : public Component
{
    COMPONENT(MoveForward)

public:
    float speed = 1.3f; // metres per second

private:
    void OnStart() override;
    void OnFrame() override;
    Ref<MeshRenderer> mesh;
};
