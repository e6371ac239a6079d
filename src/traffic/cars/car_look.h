// What others see of a car in the traffic: its lamps show what the driver does, and close by its wheels turn.
#pragma once

#include "engine/render/mesh_renderer.h"
#include "traffic/driving/drivers.h"

class CarLook : public engine::Component
{
    COMPONENT(CarLook)

public:
    engine::Ref<engine::Object> headLamps, tailLamps, brakeLamps, leftBlinkers,
        rightBlinkers;                  // lit while they are active
    engine::Ref<engine::Object> wheels; // the front ones first; shown while they turn, in place of those of the body

    // `body` shows the parts of Models/Traffic. `beat`: seconds by which its blinkers are ahead of others.
    void Show(const traffic::Driver& driver, float steer, bool isNight, float beat);
    void ShowWheels(engine::MeshRenderer* body, bool on);

private:
    float turned = 0; // degrees
};
