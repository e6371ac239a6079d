// Small components that place or move their object.
#pragma once

#include "engine/core/component.h"
#include "engine/core/math.h"
#include "engine/core/object.h"

namespace framework
{

// Puts the object at an edge of what the main camera sees, once.
class AlignScreenBounds : public Component
{
    COMPONENT(AlignScreenBounds)

public:
    enum class BorderType { Top, Bottom, Left, Right };
    BorderType Border = BorderType::Top;
    float Offset = 0; // to the right or upwards, metres

private:
    void OnStart() override;
};

// Keeps the object before the main camera, and at its own depth.
class CenterInCamera : public Component
{
    COMPONENT(CenterInCamera)

public:
    Vector3 Offset{0}; // from the camera; in depth from where the object stands at the start

private:
    void OnStart() override;
    void OnFrame() override;
};

class FixedMovement : public Component
{
    COMPONENT(FixedMovement)

public:
    Vector3 Speed{0, 0, 1}; // metres per second along the object's own axes
    bool OnlyWhenLevelRunning = true;

private:
    void OnFrame() override;
};

class FixedRotation : public Component
{
    COMPONENT(FixedRotation)

public:
    enum class SpaceType { World, Self };
    SpaceType Space = SpaceType::World;       // whose axes
    float XAngle = 0, YAngle = 0, ZAngle = 0; // degrees per second
    bool OnlyWhenLevelRunning = false;

private:
    void OnFrame() override;
};

class LookAtTransform : public Component
{
    COMPONENT(LookAtTransform)

public:
    Ref<Object> LookAtTansform; // spelt as scenes spell it

private:
    void OnLateFrame() override;
};

// Follows another object at the distance that it has at the start.
class MoveWithTransform : public Component
{
    COMPONENT(MoveWithTransform)

public:
    Ref<Object> Target;
    float Smoothing = 5; // the share of the way that it makes up in a second, from 1 / second on at once
    bool FreezeX = false, FreezeY = false, FreezeZ = false;

private:
    void OnStart() override;
    void OnFixedStep() override;

    Vector3 offset{0};
};

// Destroys what touches the object.
class ObjectDestroyer : public Component
{
    COMPONENT(ObjectDestroyer)

public:
    enum class DestroyModeType { DestroyCollidingGameObject, DestroyCollidingParentGameObject };
    DestroyModeType DestroyMode = DestroyModeType::DestroyCollidingGameObject;
    std::string DestroyTag = "Obstacle"; // only what has this tag; empty: everything

private:
    void OnTriggerEnter(Collider& other) override;
    void OnCollisionEnter(const Collision& collision) override;
    void Touch(Object& other);
};

}
