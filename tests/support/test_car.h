// A car made by code, on four wheels that the test drives itself.
#pragma once

#include "engine/physics/rigid_body.h"
#include "engine/physics/wheel_collider.h"
#include "support/engine_test.h"

#include <array>

// Stands with its origin on the ground, its nose along z.
struct TestCar
{
    static constexpr float Radius = 0.335f, Travel = 0.2f;

    engine::Object& object;
    engine::RigidBody& body;
    std::array<engine::WheelCollider*, 4> wheels; // front right, front left, back right, back left

    explicit TestCar(engine::Vector3 position, float mass = 1300)
        : object(engine::CreateObject("Car")), body(object.Add<engine::RigidBody>())
    {
        object.SetPosition(position);
        body.mass = mass;
        body.SetCenterOfMass({0, 0.35f, 0});
        auto& box = object.Add<engine::BoxCollider>();
        box.center = {0, 0.85f, 0};
        box.size = {1.7f, 1.2f, 3.9f};
        for (int i = 0; i < 4; ++i)
        {
            engine::Object& wheel = engine::CreateObject("Wheel", &object);
            wheel.SetLocalPosition({i % 2 ? -0.77f : 0.77f, Radius + Travel / 2, i < 2 ? 1.29f : -1.29f});
            wheels[i] = &wheel.Add<engine::WheelCollider>();
            wheels[i]->radius = Radius;
            wheels[i]->suspensionDistance = Travel;
            wheels[i]->spring = 25000;
            wheels[i]->damper = 3000;
        }
    }

    void Drive(float torque)
    {
        for (auto* wheel : wheels) wheel->motorTorque = torque;
    }
    void Brake(float torque)
    {
        for (auto* wheel : wheels) wheel->brakeTorque = torque;
    }
    void Steer(float degrees) { wheels[0]->steerAngle = wheels[1]->steerAngle = degrees; }
    float Speed() const { return glm::length(body.Velocity()); }
    bool StandsOnItsWheels() const
    {
        return object.Up().y > 0.8f && std::ranges::all_of(wheels, [](auto* wheel) { return wheel->IsGrounded(); });
    }
};
