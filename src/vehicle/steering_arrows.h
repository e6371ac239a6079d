// Two arrows on the screen that steer. Both together go straight ahead, and whoever lets go of one steers by the other.
#pragma once

#include "engine/core/component.h"
#include "engine/core/event.h"
#include "engine/core/ref.h"

namespace engine
{
class Control;
}

class SteeringArrows : public Component
{
    COMPONENT(SteeringArrows)

public:
    Ref<Control> left, right;
    Event<float> steered; // -1 left, 0, 1 right

private:
    void OnFrame() override;

    int direction = 0;
};
