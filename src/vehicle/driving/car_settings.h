// What a template says about its car. Speeds are as the speedometer shows them, see speed.h.
#pragma once

#include "engine/audio/audio.h"
#include "engine/core/object.h"
#include "engine/render/light.h"
#include "engine/render/particle_emitter.h"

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

// A kind of ground, known by the tag of its collider: how tyres sound and what they whirl up there.
struct HitGround
{
    std::string tag = "street";
    bool grounded = false; // loose: raises dust all the time
    Ref<Sound> brakeSound, groundSound;
    Color brakeColor{0, 0, 0, 0}; // of the dust
};

// What lights up the road behind the car: red while it brakes, white while it goes backwards.
struct CarLights
{
    std::vector<Ref<Light>> brakeLights, reverseLights;
};

struct CarSetting
{
    Ref<Object> carSteer; // the steering wheel
    std::vector<HitGround> hitGround;
    float springs = 25000; // newtons per metre
    float dampers = 1500;
    float carPower = 120, shiftPower = 150; // torque factors; the second one is that of a power shift, for a car of 120
    float brakePower = 8000;                // newton metres at each wheel
    float rollingBrake = 1000; // the same while no pedal is pressed: 1000 stops at once, 120 lets the car roll out
    float corneringDrag = 5;   // most that the brake assistant slows in a fast bend: parts of the speed in a second
    float reverseDelay = 0;    // seconds that the brake of a standing car has to be pressed until it reverses
    Vector3 shiftCentre{0, -0.8f, 0}; // the centre of mass
    float maxSteerAngle = 25;
    float shiftDownRPM = 1500, shiftUpRPM = 2500, idleRPM = 500;
    float stiffness = 2;                                // of the tyres' grip
    bool automaticGear = true;                          // else there is a neutral gear between the first and reverse
    std::vector<float> gears{-10, 9, 6, 4.5f, 3, 2.5f}; // the first is reverse
    float LimitBackwardSpeed = 60, LimitForwardSpeed = 220;
};

// Loops, but for the last two. All may be none.
struct CarSounds
{
    Ref<AudioSource> IdleEngine, LowEngine, HighEngine; // standing, without and with gas
    Ref<AudioSource> switchGear, CrashSound;
};

struct CarParticles
{
    Ref<Object> brakeParticlePerfab;                     // a template: the dust of a wheel
    Ref<ParticleEmitter> shiftParticle1, shiftParticle2; // flames of a power shift
};
