// What others see and hear of a car in the traffic: its lamps show what the driver does. Close by its wheels turn, and one hears
// the engine.
#pragma once

#include "engine/audio/audio.h"
#include "engine/render/mesh_renderer.h"
#include "traffic/driving/drivers.h"

class CarLook : public engine::Component
{
    COMPONENT(CarLook)

public:
    engine::Ref<engine::Object> headLamps, tailLamps, brakeLamps, leftBlinkers,
        rightBlinkers; // lit while they are active
    engine::Ref<engine::Object> blueLight;
    engine::Ref<engine::Object> wheels; // the front ones first, and the engine's sound; active close by

    engine::Ref<engine::AudioSource> horn;

    // `body` shows the parts of Models/Traffic. `beat`: seconds by which its blinkers are ahead of others.
    void Show(const traffic::Driver& driver, float steer, bool isDim, float beat);
    void ComeClose(engine::MeshRenderer* body, bool on);
    void Honk();

private:
    float turned = 0; // degrees
};
