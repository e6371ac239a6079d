// Sizes its box to its content: a text, an image or a layout.
#pragma once

#include "engine/core/component.h"

namespace engine
{

class FitContent : public Component
{
    COMPONENT(FitContent)

public:
    bool width = false, height = false;

    void Apply(int axis); // 0 is the width, 1 the height
};

}
