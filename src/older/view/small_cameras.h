// Cameras for trying things out, and the marks that scenes put on theirs.
#pragma once

#include "engine/core/component.h"
#include "engine/core/math.h"
#include "engine/core/ref.h"

// Goes around the player's car while the mouse is held. The middle button sits the camera down in front of it, and
// lets it stand up again.
class Orbit : public Component
{
    COMPONENT(Orbit)

public:
    Ref<Object> player; // none: the object tagged "Car"
    float distance = 5; // metres
    float xSpeed = 120, ySpeed = 120;

private:
    void OnStart() override;
    void OnLateFrame() override;

    float x = 0, y = 0; // degrees around and above the car
    bool click = false; // it sits
    float curDist = 0;  // before it did
};

// A turntable.
class CameraClass : public Component
{
    COMPONENT(CameraClass)

public:
    float speedMod = 10; // degrees per second

private:
    void OnFrame() override;
};

class CarCameras : public Component // the camera that shows the player's car
{
    COMPONENT(CarCameras)
};

class CamAutoStop : public Component
{
    COMPONENT(CamAutoStop)
};

class CamEffect : public Component
{
    COMPONENT(CamEffect)
};
