// Rain as one hears it in the street, or on the roof of the car that one sits in. Stands on the rain.
#pragma once

#include "engine/audio/audio.h"
#include "engine/core/component.h"

class RainSounds : public Component
{
    COMPONENT(RainSounds)

public:
    Ref<AudioSource> outside, onRoof; // loops

    static bool IsRaining() { return count > 0; }

private:
    void OnEnable() override { ++count; }
    void OnDisable() override { --count; }
    void OnFrame() override;
    bool IsCovered();

    float covered = 0; // seconds below a roof

    static inline int count = 0;
};
