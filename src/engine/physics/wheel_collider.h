// A wheel on a suspension: a ray finds the ground, springs carry the body, a slip curve grips.
//
// It stands on a child of an object with a RigidBody; its object's up axis is the direction of the
// suspension. All numbers may change in any step.
#pragma once

#include "engine/core/component.h"
#include "engine/core/field_types.h"
#include "engine/physics/collider.h"

namespace engine
{

// Grip by slip: rises to the extremum, then falls to the asymptote, all times the stiffness.
struct FrictionCurve
{
    float extremumSlip = 0.4f;
    float extremumValue = 1;
    float asymptoteSlip = 0.8f;
    float asymptoteValue = 0.5f;
    float stiffness = 1;
};

struct WheelHit
{
    Vector3 point;
    Vector3 normal;
    Vector3 forwardDirection, sidewaysDirection;
    float force = 0; // newtons on the suspension
    float forwardSlip = 0, sidewaysSlip = 0;
    Ref<Collider> collider;
};

class WheelCollider : public Component
{
    COMPONENT(WheelCollider)

public:
    float radius = 0.5f;
    float mass = 20;
    float suspensionDistance = 0.3f; // travel below the object, metres
    float spring = 35000;            // newtons per metre
    float damper = 4500;
    float targetPosition = 0.5f; // where the spring rests: 0 is fully out, 1 fully in
    FrictionCurve forwardFriction, sidewaysFriction;

    float motorTorque = 0; // newton metres
    float brakeTorque = 0;
    float steerAngle = 0; // degrees

    float Rpm() const;
    bool IsGrounded() const;
    bool GetGroundHit(WheelHit& hit) const;
    // Where the wheel model belongs.
    void GetWorldPose(Vector3& position, Quaternion& rotation) const;
};

}
