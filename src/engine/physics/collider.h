// Shapes that bodies collide with, and volumes that notice what enters them.
//
// A collider belongs to the nearest RigidBody on its object or above; without one it stands still. A trigger
// lets everything through and raises OnTriggerEnter, OnTriggerStay in every physics step and OnTriggerExit on
// the components of its own object and its body's, and on those of what it meets: once for each collider.
#pragma once

#include "engine/core/component.h"
#include "engine/core/field_types.h"

#include <vector>

namespace engine
{

class Model;
class RigidBody;
namespace physics
{
class World;
struct Part;
}

class Collider : public Component
{
    COMPONENT(Collider)

public:
    bool isTrigger = false;
    float friction = 0.6f;
    float bounciness = 0;

    RigidBody* Body() const; // none for one that stands still
    Bounds WorldBounds() const;
    Vector3 ClosestPoint(Vector3 point) const;

private:
    friend class physics::World;
    void OnEnable() override;
    void OnDisable() override;

    physics::Part* part = nullptr; // while it runs
};

class BoxCollider : public Collider
{
    COMPONENT(BoxCollider)
public:
    Vector3 center;
    Vector3 size{1};
};

class SphereCollider : public Collider
{
    COMPONENT(SphereCollider)
public:
    Vector3 center;
    float radius = 0.5f;
};

class CapsuleCollider : public Collider
{
    COMPONENT(CapsuleCollider)
public:
    Vector3 center;
    float radius = 0.5f;
    float height = 2; // with both caps; upright
};

// The triangles of a model, or the hull around them. Below a RigidBody it is always the hull.
class MeshCollider : public Collider
{
    COMPONENT(MeshCollider)
public:
    Ref<Model> model; // none: that of the object's renderer
    bool convex = false;
};

struct ContactPoint
{
    Vector3 point;
    Vector3 normal; // away from the other body
};

// What a body's collision hooks are told.
struct Collision
{
    Ref<Collider> other;
    Ref<RigidBody> body; // the other's; none for one that stands still
    Vector3 relativeVelocity;
    float impulse = 0;
    std::vector<ContactPoint> points;

    Object& OtherObject() const; // the other's whole body, whichever part of it has touched
};

}
