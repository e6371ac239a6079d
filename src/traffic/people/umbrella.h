// Held over its parent, a person whose right arm bends to carry it.
#pragma once

#include "engine/core/component.h"
#include "engine/render/mesh_renderer.h"

class Umbrella : public Component
{
    COMPONENT(Umbrella)

public:
    std::vector<Color> colors; // one of them ...
    int color = 0;             // ... by its number
    bool onlyInRain = false;   // else at home

    void Choose(int which);

private:
    void OnCreate() override;
    void OnStart() override;
    void OnLateFrame() override; // after the steps have moved the arm

    Ref<Object> arm, forearm;
};
