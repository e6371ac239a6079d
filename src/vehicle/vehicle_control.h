// Drives a car: turns pedals, steering and handbrake into the torques and angles of its four wheels.
//
// Stands on the car's object beside its RigidBody. The wheel models of the template get their WheelColliders
// when the car is made.
#pragma once

#include "engine/physics/rigid_body.h"
#include "engine/physics/wheel_collider.h"
#include "vehicle/car_settings.h"

#include <array>

class VehicleControl : public Component
{
    COMPONENT(VehicleControl)

public:
    CarWheels carWheels;
    CarSetting carSetting;

    // The pedals and the steering; held until they are told otherwise.
    void CarAccelForward(float amount);                   // 0..1
    void CarAccelBack(float amount);                      // 0 released, -1 pressed; reverses once the car stands
    void CarSteer(float amount) { steerAmount = amount; } // -1 left .. 1 right
    void CarHandBrake(bool on) { brake = on; }

    void StopVehicle(); // at once, and holds it
    void StartVehicle();
    void ShiftUp();
    void ShiftDown();

    bool activeControl = false; // else all controls are let go
    float speed = 0;            // as the speedometer shows it, see speed.h
    float steer = 0;            // as the wheels have it
    float accel = 0;            // below 0: braking, or asking for reverse
    bool brake = false;         // the handbrake
    float steerAmount = 0, accelFwd = 0, accelBack = 0;
    bool accelerationPressed = false;
    int currentGear = 0; // of CarSetting::gears
    float motorRPM = 0, wantedRPM = 0;
    float slip = 0.01f; // of the tyres; divides their grip, and is never 0
    Ref<RigidBody> myRigidbody;

    struct WheelComponent
    {
        Ref<Object> wheel;
        Ref<WheelCollider> collider;
        Vector3 startPos;                  // of the collider
        float rotation = 0, rotation2 = 0; // of the model: spin and steering, degrees
        float maxSteer = 0;                // degrees
        bool drive = false;
    };
    std::array<WheelComponent, 4> wheels; // front right, front left, back right, back left

private:
    void OnCreate() override;
    void OnStart() override;
    void OnFixedStep() override;

    void ReadControls();
    void ChangeGears();
    void Brake(WheelComponent& wheel, bool isRear);
    void ShowWheel(WheelComponent& wheel);
    void Drive(WheelComponent& wheel, float efficiency);

    float shiftDelay = 0;  // seconds since the scene was loaded, before which no gear changes
    bool Backward = false; // rolling in reverse gear
    float w_rotate = 0;
    Vector3 steerCurAngle;
};
