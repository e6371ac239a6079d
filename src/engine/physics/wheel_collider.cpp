/*
 * Works out tyre grip from slip and answers queries from the state the last physics step left in
 * the wheel; enabling enters the wheel in the world's list, disabling takes it out.
 */
#include "engine/physics/wheel_collider.h"

#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/physics/world.h"

namespace engine
{

SCENE_FIELDS(FrictionCurve, extremumSlip, extremumValue, asymptoteSlip, asymptoteValue, stiffness)
SCENE_FIELDS(WheelCollider, radius, mass, suspensionDistance, spring, damper, targetPosition, forwardFriction,
             sidewaysFriction, motorTorque, brakeTorque, steerAngle)

float FrictionCurve::At(float slip) const
{
    if (slip < extremumSlip) return Peak() * slip / extremumSlip;
    // Capped by the extremum, so grip never rises past the peak. By default a slip of 0.6, halfway
    // from 0.4 to 0.8, gives 0.75.
    const float lowest = std::min(asymptoteValue, extremumValue) * stiffness;
    return Lerp(Peak(), lowest, InverseLerp(extremumSlip, std::max(asymptoteSlip, extremumSlip), slip));
}

float WheelCollider::Rpm() const { return rimSpeed / radius * 30 / glm::pi<float>(); }

bool WheelCollider::GetGroundHit(WheelHit& result) const
{
    // In the air the caller's result stays untouched.
    if (isGrounded) result = hit;
    return isGrounded;
}

void WheelCollider::GetWorldPose(Vector3& position, Quaternion& rotation) const
{
    const Object& object = Owner();
    position = object.Position() - object.Up() * travel;
    rotation = object.Rotation() * FromEuler({turned, steerAngle, 0});
}

void WheelCollider::OnEnable()
{
    if (!Owner().GetInParents<RigidBody>())
        log::Warning("{}: a WheelCollider carries nothing without a RigidBody above it", Owner().Path());
    // Hangs fully out until a step finds ground.
    travel = suspensionDistance;
    physics::World::Get().wheels.Add(*this);
}

void WheelCollider::OnDisable()
{
    // The list holds plain pointers, so none may outlive its wheel.
    physics::World::Get().wheels.Remove(*this);
    isGrounded = false;
    rimSpeed = 0;
}

}
