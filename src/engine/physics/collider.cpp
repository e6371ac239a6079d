/*
 * Ties colliders to their parts in the physics world and answers questions about their shape. A
 * part is held from OnEnable to OnDisable; without one, or without a shape, WorldBounds gives an
 * empty box at the owner's position and ClosestPoint gives back the point it was asked about.
 */
#include "engine/physics/collider.h"

#include "engine/core/object.h"
#include "engine/physics/world.h"
#include "engine/render/model.h"

namespace engine
{

SCENE_FIELDS(Collider, isTrigger, friction, bounciness)
SCENE_FIELDS(BoxCollider, center, size)
SCENE_FIELDS(SphereCollider, center, radius)
SCENE_FIELDS(CapsuleCollider, center, radius, height)
SCENE_FIELDS(MeshCollider, model, convex)

Object& Collision::OtherObject() const { return body ? body->Owner() : other->Owner(); }

void Collider::OnEnable() { part = physics::World::Get().Add(*this); }

void Collider::OnDisable() { physics::World::Get().Remove(std::exchange(part, {})); }

void Collider::TellChange()
{
    if (part) physics::World::Get().MarkDirty(part);
}

RigidBody* Collider::Body() const
{
    physics::Body* body = physics::World::Get().FindBody(Owner());
    return body ? &body->component : nullptr;
}

Bounds Collider::WorldBounds() const
{
    if (part) physics::World::Get().Now();
    if (!part || !part->shape) return {Owner().Position(), Vector3(0)};
    btVector3 low, high;
    part->shape->getAabb(part->WorldPlace(), low, high);
    // As centre and half the size: from 2 to 6 along an axis gives 4 and 2.
    return {physics::FromBullet((low + high) / 2), physics::FromBullet((high - low) / 2)};
}

Vector3 Collider::ClosestPoint(Vector3 point) const
{
    if (part) physics::World::Get().Now();
    if (!part || !part->shape) return point;
    // A sphere of radius 0 stands for the point. A distance of 0 or less means that it touches the
    // shape or lies inside, and is itself the answer.
    btSphereShape sphere(0);
    const btTransform place(btQuaternion::getIdentity(), physics::ToBullet(point));
    const physics::Nearest nearest =
        physics::FindNearest(sphere, place, *part->shape, part->WorldPlace(), BT_LARGE_FLOAT);
    return nearest.distance <= 0 ? point : physics::FromBullet(nearest.point);
}

}
