// Moves the picture on a surface: water, a conveyor belt.
#pragma once

#include "engine/core/component.h"
#include "engine/core/math.h"

#include <string>

namespace framework
{

class ScrollMaterialComponent : public Component
{
    COMPONENT(ScrollMaterialComponent)

public:
    int MaterialIndex = 0;                // among those of the object's renderer
    Vector2 AnimationRate{1, 0};          // pictures per second
    std::string TextureName = "_MainTex"; // the only one that a material has; others don't move

private:
    void OnLateFrame() override;

    Vector2 offset{0};
};

}
