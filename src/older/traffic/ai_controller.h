// Steers the wheels of a car on a fixed path, and brakes it in bends: the time of its PathMover grows there.
#pragma once

#include "engine/animation/animator.h"
#include "older/traffic/path_mover.h"

class AIController : public engine::Component
{
    COMPONENT(AIController)

public:
    float initialAccelerationMultiplier = 1;         // at the start
    float acceleration = 0.4f, brakePower = 0.4f;    // seconds of the path's time, in each tick
    float differenceFactor = 3;                      // its slowest time in a drive, as a multiple of `time`
    float time = 10;                                 // its fastest
    float timesPerSecond = 30;                       // ticks
    std::vector<engine::Ref<engine::Object>> wheels; // the two that steer come first

    void AIControl(); // one tick

private:
    void OnStart() override;
    engine::Routine SpeedUp();
    void Steer();
    void TurnWheels();
    void SetTime(float seconds);

    engine::Ref<PathMover> carPath;
    std::vector<engine::Ref<engine::Animator>> wheelAnims;
    float highTime = 0; // the slowest time now
    float correctionFactor = 1, correctedBearing = 1.5f;
    float lastHeading = 0, headingDif = 0;
    float wheelDir = 0, setWheelDir = 0, lastWheelDir = 0; // degrees: wanted, shown, shown before
    engine::Vector3 lastPosition{0};
};
