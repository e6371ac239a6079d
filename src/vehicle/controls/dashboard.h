// The instruments of a car on the screen: its speed, its beam, and the lever of a manual gearbox.
#pragma once

#include "engine/core/component.h"
#include "engine/core/math.h"
#include "engine/core/ref.h"

namespace engine
{
class Image;
class Text;
}
class MyCarControl;

class Dashboard : public Component
{
    COMPONENT(Dashboard)

public:
    Ref<MyCarControl> car;            // none: the one of the running drive
    Ref<Text> speedText, gearText;    // the gear: R, N or D
    Ref<Image> speedRing;             // three quarters of it at the car's top speed
    Ref<Image> beam;                  // white while the headlights are off
    Color lowBeam, highBeam;          // of its icon
    Ref<Object> gears;                // shown with a manual gearbox
    Ref<Object> forwardOn, reverseOn; // its marks
    Ref<Object> pedalReverses;        // the mark on the brake pedal of all others

    void SwitchGear();

private:
    void OnLateFrame() override;
};
