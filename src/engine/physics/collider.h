// Colliders: shapes that rigid bodies collide with, and triggers, volumes that notice what enters them.
//
// A collider belongs to the nearest RigidBody on its object or above; without one it stands still. A trigger
// lets everything through and raises OnTriggerEnter, OnTriggerStay in every physics step and OnTriggerExit on
// the components of its own object and its body's, and on those of what it meets: once for each collider.
#pragma once

#include "engine/core/component.h"
#include "engine/core/field_types.h"
#include "engine/core/told_field.h"

#include <memory>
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
    template <class T>
    using Field = ToldField<T, Collider>; // physics hears of a change at once

    Field<bool> isTrigger{*this, false};
    float friction = 0.6f;
    float bounciness = 0;

    RigidBody* Body() const; // none for one that stands still
    Bounds WorldBounds() const;
    Vector3 ClosestPoint(Vector3 point) const;

    void TellChange();

private:
    friend class physics::World;
    void OnEnable() override;
    void OnDisable() override;

    std::shared_ptr<physics::Part> part; // while it runs
};

class BoxCollider : public Collider
{
    COMPONENT(BoxCollider)
public:
    Field<Vector3> center{*this, {}};
    Field<Vector3> size{*this, Vector3(1)};
};

class SphereCollider : public Collider
{
    COMPONENT(SphereCollider)
public:
    Field<Vector3> center{*this, {}};
    Field<float> radius{*this, 0.5f};
};

class CapsuleCollider : public Collider
{
    COMPONENT(CapsuleCollider)
public:
    Field<Vector3> center{*this, {}};
    Field<float> radius{*this, 0.5f};
    Field<float> height{*this, 2}; // with both caps; upright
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
