// What a template says about its car. Speeds are as the speedometer shows them, see speed.h.
#pragma once

#include "engine/core/object.h"

#include <vector>

struct ConnectWheel
{
    bool frontWheelDrive = true;
    Ref<Object> frontRight, frontLeft; // the models
    bool backWheelDrive = true;
    Ref<Object> backRight, backLeft;
};

struct WheelSetting
{
    float Radius = 0.4f;
    float Weight = 1000;   // kilograms
    float Distance = 0.2f; // metres of travel; a standing car takes half of it
};

struct CarWheels
{
    ConnectWheel wheels;
    WheelSetting setting;
};

struct CarSetting
{
    Ref<Object> carSteer;  // the steering wheel
    float springs = 25000; // newtons per metre
    float dampers = 1500;
    float carPower = 120;      // torque factor
    float brakePower = 8000;   // newton metres at each wheel
    float rollingBrake = 1000; // the same while no pedal is pressed: 1000 stops at once, 60 lets the car roll out
    Vector3 shiftCentre{0, -0.8f, 0}; // the centre of mass
    float maxSteerAngle = 25;
    float shiftDownRPM = 1500, shiftUpRPM = 2500, idleRPM = 500;
    float stiffness = 2; // of the tyres' grip
    bool automaticGear = true;
    std::vector<float> gears{-10, 9, 6, 4.5f, 3, 2.5f}; // the first is reverse
    float LimitBackwardSpeed = 60, LimitForwardSpeed = 220;
};
