// What one hears all the time on the way: tyres and wind, the louder the faster one drives, and what lives around: birds in
// gardens and fields, crickets at night, the other streets of the town. Stands on the camera of a level.
#pragma once

#include "engine/audio/audio.h"
#include "engine/core/component.h"

class SurroundingSounds : public Component
{
    COMPONENT(SurroundingSounds)

public:
    Ref<AudioSource> road, wind, birds, crickets, town; // loops

private:
    void OnFrame() override;

    float green = -1; // 0: between houses, 1: where things grow; none before the first frame
};
