// Rigid body dynamics: a body that physics moves, or a kinematic one that moves others while the game moves it.
#pragma once

#include "engine/core/component.h"
#include "engine/core/field_types.h"

#include <optional>

class btRigidBody;

namespace engine
{

namespace physics
{
class World;
struct Body;
}

enum class ForceMode { Force, Impulse };

class RigidBody : public Component
{
    COMPONENT(RigidBody)

public:
    float mass = 1; // kilograms
    float drag = 0;
    float angularDrag = 0.05f;
    bool useGravity = true;
    bool isKinematic = false; // moved by the game only; reports the speed of that motion
    bool freezePosition = false, freezeRotation = false;
    Vector3 centerOfMass{0};      // in the object's space
    bool ownCenterOfMass = false; // else the middle of the colliders

    Vector3 Velocity() const; // metres per second
    void SetVelocity(Vector3 velocity);
    Vector3 AngularVelocity() const; // radians per second
    void SetAngularVelocity(Vector3 velocity);
    Vector3 VelocityAt(Vector3 worldPoint) const;

    void AddForce(Vector3 force, ForceMode mode = ForceMode::Force);
    void AddForceAt(Vector3 force, Vector3 worldPoint, ForceMode mode = ForceMode::Force);
    // Moves a kinematic body in the next step, pushing what stands in its way.
    void MovePosition(Vector3 position);
    void MoveRotation(Quaternion rotation);
    void MoveRotation(Vector3 degrees) { MoveRotation(FromEuler(degrees)); }

    void SetMass(float kilograms) { mass = kilograms; }
    void SetKinematic(bool kinematic) { isKinematic = kinematic; }
    void SetCenterOfMass(Vector3 local) { centerOfMass = local, ownCenterOfMass = true; }
    void Sleep();
    void WakeUp();
    bool IsSleeping() const;

private:
    friend class physics::World;
    void OnEnable() override;
    void OnDisable() override;
    btRigidBody* Wake();
    bool TakeNextPlace(); // false where it has none

    physics::Body* body = nullptr; // while it runs
    std::optional<Vector3> nextPosition;
    std::optional<Quaternion> nextRotation;
};

}
