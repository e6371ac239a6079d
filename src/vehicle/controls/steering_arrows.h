// Two arrows on the screen that steer. A tap turns the wheels a little, holding on turns them as far as is comfortable at
// the car's speed: pressing an arrow a moment too long still keeps to the lane. Both together go straight ahead, and
// the one that is held longer steers again. Beside a kerb they turn less, so that corners are not cut.
#pragma once

#include "engine/core/component.h"
#include "engine/core/event.h"
#include "engine/core/ref.h"

namespace engine
{
class Control;
}

class VehicleControl;

class SteeringArrows : public Component
{
    COMPONENT(SteeringArrows)

public:
    Ref<Control> left, right;
    Event<float> steered; // -1 left .. 1 right

    static float MostSteer(const VehicleControl& car); // 0..1: as far as is comfortable at its speed

private:
    void OnFrame() override;

    float amount = 0; // as told last
};
