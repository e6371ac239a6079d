// A sign above a place, for who is far away: it turns to the camera, and gets out of the way as the camera comes near. Stands on
// a Canvas with a Group, whose parent lies on the ground.
#pragma once

#include "engine/core/component.h"
#include "engine/core/math.h"

class SignFromAfar : public Component
{
    COMPONENT(SignFromAfar)

public:
    // Metres to the camera: from here on it sinks and shrinks, so that it grows no larger in the picture; it fades; it is gone.
    float full = 45, fades = 24, gone = 12;

private:
    void OnStart() override;
    void OnLateFrame() override;

    Vector3 place{0}, size{1}; // as authored
};
