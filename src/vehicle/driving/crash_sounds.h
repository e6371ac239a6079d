// What is heard when the car hits something.
#pragma once

#include "engine/audio/audio.h"
#include "engine/core/component.h"

class CrashSounds : public Component
{
    COMPONENT(CrashSounds)

public:
    Ref<Sound> soft, hard, metal, glass;  // metal: hard, into another car; glass: breaks in the hardest crashes
    float hardSpeed = 6, glassSpeed = 12; // metres per second into the obstacle

private:
    void OnCollisionEnter(const Collision& collision) override;

    double lastTime = -1; // game time
};
