// Two arrows on the screen that steer. Both together go straight ahead, and whoever lets go of one steers by the other.
#pragma once

#include "engine/core/component.h"
#include "engine/core/event.h"
#include "engine/core/ref.h"

namespace engine
{
class Control;
}

class SteeringArrows : public engine::Component
{
    COMPONENT(SteeringArrows)

public:
    engine::Ref<engine::Control> left, right;
    engine::Event<float> steered; // -1 left, 0, 1 right

private:
    void OnFrame() override;

    int direction = 0;
};
