// Makes its box as large as what it holds: a text, an image or a layout.
#pragma once

#include "engine/core/component.h"

namespace engine
{

class FitContent : public Component
{
    COMPONENT(FitContent)

public:
    bool width = false, height = false;
};

}
