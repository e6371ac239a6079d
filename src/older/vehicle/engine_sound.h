// An engine whose sound needs no driving model, and what feeds it from one. Both stand on an object below the car, beside an
// AudioSource.
#pragma once

#include "vehicle/driving/vehicle_control.h"

class EngineSound : public Component
{
    COMPONENT(EngineSound)

public:
    // How the car drives. Others tell it, each frame.
    float engineCurrentRPM = 0, maxRPMLimit = 7000;
    float carCurrentSpeed = 0, carMaxSpeed = 250;
    bool isShifting = false, isReversing = false, gasPedalPressing = false;

    bool enableReverseGear = true;        // it whines in reverse
    float idlePitch = 0.5f, topPitch = 2; // of the clip

private:
    void OnFrame() override;

    float volume = 0;
};

class Mobile_RPMFromRCK : public Component
{
    COMPONENT(Mobile_RPMFromRCK)

public:
    Ref<VehicleControl> mycar;
    Ref<Object> car; // above it
    float MaxRPMLimit = 7000, rpmMultiplyFactor = 1;

private:
    void OnStart() override;
    void OnFrame() override;
};
