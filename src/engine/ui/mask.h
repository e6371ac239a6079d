// A clipping mask: cuts off what stands below it in the tree at the edges of its box, for fingers too.
#pragma once

#include "engine/core/component.h"
#include "engine/core/math.h"

namespace engine
{

class Mask : public Component
{
    COMPONENT(Mask)

public:
    Vector2 softness{0}; // units over which the content fades out at the sides, and at the top and bottom
};

}
