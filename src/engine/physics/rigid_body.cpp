/*
 * Carries what the game asks of a rigid body over to Bullet, and Bullet's speeds back to the game.
 * Speed setters and forces pass through Wake(), which first brings the Bullet body up to date with
 * the component's fields. While there is no body, before OnEnable() or after OnDisable(), speeds
 * read as zero and forces are dropped. MovePosition() and MoveRotation() only store a place, which
 * TakeNextPlace() later hands to the owner.
 */
#include "engine/physics/rigid_body.h"

#include "engine/core/object.h"
#include "engine/physics/world.h"

namespace engine
{

SCENE_FIELDS(RigidBody, mass, drag, angularDrag, useGravity, isKinematic, freezePosition, freezeRotation, centerOfMass,
             ownCenterOfMass)
SCENE_OPERATIONS(RigidBody, SetMass, SetKinematic, Sleep, WakeUp)

using physics::FromBullet;
using physics::ToBullet;

void RigidBody::OnEnable() { body = physics::World::Get().Add(*this); }

void RigidBody::OnDisable()
{
    physics::World::Get().Remove(*body);
    body = nullptr;
}

Vector3 RigidBody::Velocity() const { return body ? FromBullet(body->rigid.getLinearVelocity()) : Vector3(0); }

Vector3 RigidBody::AngularVelocity() const { return body ? FromBullet(body->rigid.getAngularVelocity()) : Vector3(0); }

Vector3 RigidBody::VelocityAt(Vector3 worldPoint) const
{
    if (!body) return Vector3(0);
    const btVector3 arm = ToBullet(worldPoint) - body->rigid.getCenterOfMassPosition();
    return FromBullet(body->rigid.getVelocityInLocalPoint(arm));
}

// The body as its fields have it now, and awake.
btRigidBody* RigidBody::Wake()
{
    if (!body) return nullptr;
    physics::World::Get().SyncToBullet(*body);
    // A kinematic body gets its speed from its own motion, so callers receive null and leave it
    // alone; its fields are synced all the same.
    if (isKinematic) return nullptr;
    body->rigid.activate();
    return &body->rigid;
}

void RigidBody::SetVelocity(Vector3 velocity)
{
    // An unchanged speed doesn't wake the body: setting 0 on one that sleeps leaves it asleep.
    if (velocity == Velocity()) return;
    if (btRigidBody* rigid = Wake()) rigid->setLinearVelocity(ToBullet(velocity));
}

void RigidBody::SetAngularVelocity(Vector3 velocity)
{
    if (velocity == AngularVelocity()) return;
    if (btRigidBody* rigid = Wake()) rigid->setAngularVelocity(ToBullet(velocity));
}

void RigidBody::AddForce(Vector3 force, ForceMode mode)
{
    if (force == Vector3(0)) return;
    btRigidBody* rigid = Wake();
    if (!rigid) return;
    mode == ForceMode::Force ? rigid->applyCentralForce(ToBullet(force)) : rigid->applyCentralImpulse(ToBullet(force));
}

void RigidBody::AddForceAt(Vector3 force, Vector3 worldPoint, ForceMode mode)
{
    AddForce(force, mode);
    if (!body || isKinematic) return;
    btRigidBody& rigid = body->rigid;
    // For a force other than zero, AddForce() has already synced the body, so the center of mass
    // is current here. A force (0, 10, 0) that acts 2 along x from it gives the torque (0, 0, 20).
    const btVector3 torque = (ToBullet(worldPoint) - rigid.getCenterOfMassPosition()).cross(ToBullet(force));
    mode == ForceMode::Force ? rigid.applyTorque(torque) : rigid.applyTorqueImpulse(torque);
}

void RigidBody::MovePosition(Vector3 position) { nextPosition = position; }
void RigidBody::MoveRotation(Quaternion rotation) { nextRotation = rotation; }

bool RigidBody::TakeNextPlace()
{
    if (freezePosition) nextPosition.reset();
    if (freezeRotation) nextRotation.reset();
    const bool moves = nextPosition || nextRotation;
    if (nextPosition) Owner().SetPosition(*std::exchange(nextPosition, {}));
    if (nextRotation) Owner().SetRotation(*std::exchange(nextRotation, {}));
    return moves;
}

void RigidBody::Sleep()
{
    if (!Wake()) return;
    SetVelocity(Vector3(0));
    SetAngularVelocity(Vector3(0));
    // This comes last, since both setters wake the body when they change a speed.
    body->rigid.forceActivationState(ISLAND_SLEEPING);
}

void RigidBody::WakeUp() { Wake(); }
bool RigidBody::IsSleeping() const { return body && !body->rigid.isActive(); }

}
