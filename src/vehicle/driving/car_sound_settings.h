// The engine of a car as it is heard and as it shifts: hands its sources, its gears and their limits to the VehicleControl
// above it. Stands on a child of the car, over the objects of the sources. On show a car is silent.
#pragma once

#include "engine/audio/audio.h"
#include "framework/game/newest.h"
#include "vehicle/driving/vehicle_control.h"

class CarSoundSettings : public Newest<CarSoundSettings>
{
    COMPONENT(CarSoundSettings)

public:
    Ref<VehicleControl> myCarControl;
    Ref<AudioSource> Idle, Low, High; // loops: standing, without and with gas
    Ref<AudioSource> Gear, Crash;

    float shiftDownRPM = 1500, shiftUpRPM = 2500, idleRPM = 500;
    std::vector<float> Gears{-10, 9, 6, 4.5f, 3, 2.5f}; // ratios; the first is reverse
    float initialPitch = 1.2f;                          // what the loops rise by, up to the speed at which it shifts
    float ShiftTimeValue = 2;                           // tenths of the steps in which a change of gear is heard

    void SetUpAudioSources();
    void SetupParameters();

private:
    void OnCreate() override;
    void OnStart() override;
};
