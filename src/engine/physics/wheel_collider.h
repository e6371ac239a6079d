// A raycast wheel on a suspension: a ray finds the ground, a spring and a damper carry the body, a slip curve grips.
//
// It stands on a child of an object with a RigidBody; that object's up axis is the direction of the
// suspension, its place the middle of the wheel when the spring is fully in. Each wheel carries its share of
// the body's weight, so that the car stands at the same height whatever it weighs. All numbers may change in
// any step. Wheels roll over whatever is no lighter than a tenth of their own car; the rest gives way.
#pragma once

#include "engine/core/component.h"
#include "engine/physics/collider.h"

namespace engine
{

namespace physics
{
class Wheels;
}

// Grip by slip, the speed in metres per second at which the tyre slides over the ground. It rises to the
// extremum, then falls to the asymptote; a tyre never grips better than at its extremum. Values are parts of
// the load on the wheel, all times the stiffness.
struct FrictionCurve
{
    float extremumSlip = 0.4f;
    float extremumValue = 1;
    float asymptoteSlip = 0.8f;
    float asymptoteValue = 0.5f;
    float stiffness = 1;

    float Peak() const { return extremumValue * stiffness; }
    float At(float slip) const;
};

struct WheelHit
{
    Vector3 point;
    Vector3 normal;
    Vector3 forwardDirection, sidewaysDirection; // along the ground; sideways is to the right
    float force = 0;                             // newtons on the suspension
    float forwardSlip = 0, sidewaysSlip = 0;     // metres per second; forward is positive where the wheel spins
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
    float damper = 4500;             // newtons per metre and second
    float targetPosition = 0.5f;     // of the wheel of a standing car: 0 is fully out, 1 fully in
    FrictionCurve forwardFriction, sidewaysFriction;

    float motorTorque = 0; // newton metres; positive drives forward
    float brakeTorque = 0;
    float steerAngle = 0; // degrees to the right

    float Rpm() const;
    bool IsGrounded() const { return isGrounded; }
    bool GetGroundHit(WheelHit& hit) const;
    // Where the wheel model belongs.
    void GetWorldPose(Vector3& position, Quaternion& rotation) const;

private:
    friend class physics::Wheels;
    void OnEnable() override;
    void OnDisable() override;

    bool isGrounded = false;
    WheelHit hit;
    float travel = 0;     // metres from the object down to the middle of the wheel
    float rimSpeed = 0;   // metres per second
    float turned = 0;     // degrees, 0..360
    float pushes[3] = {}; // upwards, forwards and sideways in the last step, newton seconds
    // A sleeping car wakes when one of these changes.
    float lastBrake = 0;
    unsigned groundMoves = 0;
};

}
