// Lets the sound source beside it sound like the engine of the car: a loop that was recorded at one speed of the engine.
#pragma once

#include "engine/audio/audio.h"
#include "engine/core/component.h"

class EngineHum : public Component
{
    COMPONENT(EngineHum)

public:
    float recordedRPM = 1300;
    float volume = 0.5f; // 0..1, with gas, and at the player's full volume of effects

private:
    void OnFrame() override;

    float gas = 0; // 0..1, follows the pedal
};
