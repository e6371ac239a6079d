// Shows how fast a car drives.
#pragma once

#include "engine/core/component.h"
#include "engine/core/ref.h"

namespace engine
{
class Image;
class Text;
}
class VehicleControl;

class Speedometer : public Component
{
    COMPONENT(Speedometer)

public:
    Ref<VehicleControl> car;
    Ref<Text> speedText;
    Ref<Image> ring; // three quarters of it at the car's top speed

private:
    void OnLateFrame() override;
};
