// What an element asks of the layout that it stands in. Below 0: what its graphics want.
#pragma once

#include "engine/core/component.h"

namespace engine
{

class LayoutElement : public Component
{
    COMPONENT(LayoutElement)

public:
    bool ignoresLayout = false;          // it stands where its box says
    float minWidth = -1, minHeight = -1; // in a line that is too short, it gives way down to this
    float width = -1, height = -1;
    float flexibleWidth = -1, flexibleHeight = -1; // its part of what is left over
};

}
