#include "engine/physics/wheels.h"

#include "engine/core/object.h"
#include "engine/physics/wheel_ground.h"
#include "engine/physics/world.h"

namespace engine::physics
{

namespace
{
constexpr int Rounds = 8;       // over the wheels of a body, until their pushes agree
constexpr float GripSpeed = 2;  // metres per second: a slower tyre holds by its rubber before it has to slide
constexpr float PushOut = 0.2f; // part of the depth by which a spring that is more than fully in comes out

enum Axis { Up, Ahead, Aside };

// The impulse with which a tyre answers when it would slide at `slide` without it. The contact gives way by
// `give` metres per second for each newton second. `hold` is 0 for a wheel at rest, which does not creep, and 1
// in motion.
float Grip(const FrictionCurve& curve, float slide, float give, float load, float hold)
{
    if (load <= 0 || slide == 0) return 0;
    const float speed = std::abs(slide);
    const float rise = curve.Peak() / std::max(curve.extremumSlip, 0.001f) * load;
    float push = speed * rise / (hold + rise * give);
    if (push > curve.Peak() * load)
    {
        const float rest = (speed - curve.Peak() * load * give) / std::max(hold, 0.001f);
        push = std::min(curve.At(std::max(rest, curve.extremumSlip)) * load, speed / give);
    }
    return std::copysign(push, slide);
}
}

// How a body will move at the end of the step, as far as the forces are known.
struct Wheels::Motion
{
    const btScalar inverseMass;
    const btMatrix3x3 inverseInertia;
    btVector3 velocity, turn;

    Motion(const btRigidBody& rigid, float step)
        : inverseMass(rigid.getInvMass()),
          inverseInertia(rigid.getInvInertiaTensorWorld()),
          velocity(rigid.getLinearVelocity() + rigid.getTotalForce() * (inverseMass * step)),
          turn(rigid.getAngularVelocity() + inverseInertia * rigid.getTotalTorque() * step)
    {
    }
    btScalar Speed(const btVector3& direction, const btVector3& arm) const
    {
        return direction.dot(velocity + turn.cross(arm));
    }
    // Metres per second for a push of one newton second.
    btScalar Give(const btVector3& direction, const btVector3& arm) const
    {
        const btVector3 lever = arm.cross(direction);
        return inverseMass + lever.dot(inverseInertia * lever);
    }
    void Push(const btVector3& impulse, const btVector3& arm)
    {
        velocity += impulse * inverseMass;
        turn += inverseInertia * arm.cross(impulse);
    }
};

// The tyre's tread, turning with the wheel: as if the wheel were a weight that slides along the ground.
struct Wheels::Rim
{
    float speed; // after this step, if nothing brakes it
    float give;  // metres per second for a push of one newton second
    float brake; // the push that the brake can take up in this step

    Rim(const WheelCollider& wheel, float step)
        : speed(wheel.rimSpeed), give(2 / std::max(wheel.mass, 0.1f)), brake(wheel.brakeTorque / wheel.radius * step)
    {
        speed += wheel.motorTorque / wheel.radius * step * give;
    }
    float BrakedSpeed() const { return MoveToward(speed, 0, brake * give); }
};

// A wheel on the ground, and what it does to its body.
struct Wheels::Contact
{
    WheelCollider& wheel;
    Rim rim;
    btVector3 axes[3];       // of the ground
    btVector3 arm;           // from the middle of the body
    btScalar ground[3] = {}; // the speed of what lies below
    btScalar give[3] = {};
    float tooDeep = 0; // metres that the spring is more than fully in
    float hold = 0;    // see Grip

    // What pushed in the last step will push about as much in this one.
    void Begin(Motion& motion)
    {
        for (Axis axis : {Up, Ahead, Aside})
        {
            give[axis] = motion.Give(axes[axis], arm);
            motion.Push(axes[axis] * wheel.pushes[axis], arm);
        }
    }
    float Speed(const Motion& motion, Axis axis) const { return motion.Speed(axes[axis], arm) - ground[axis]; }
    // How fast the body would move here without this wheel's own push.
    float FreeSpeed(const Motion& motion, Axis axis) const
    {
        return Speed(motion, axis) - wheel.pushes[axis] * give[axis];
    }
    void Push(Motion& motion, Axis axis, float push)
    {
        motion.Push(axes[axis] * (push - wheel.pushes[axis]), arm);
        wheel.pushes[axis] = push;
    }

    // The spring and its damper, reckoned with the speed at the end of the step: no setting makes them swing up.
    void Carry(Motion& motion, float weight, float step)
    {
        const float pressed = wheel.suspensionDistance * (1 - wheel.targetPosition) - wheel.travel;
        const float closing = -FreeSpeed(motion, Up);
        const float stiff = wheel.damper + wheel.spring * step;
        float push = (weight + wheel.spring * pressed + stiff * closing) * step / (1 + stiff * step * give[Up]);
        if (tooDeep > 0) push = std::max(push, (closing + tooDeep * PushOut / step) / give[Up]);
        Push(motion, Up, std::max(push, 0.0f));
    }

    void Roll(Motion& motion)
    {
        const float load = wheel.pushes[Up], speed = FreeSpeed(motion, Ahead);
        // Either the brake holds the wheel still, or it turns on.
        float push = Grip(wheel.forwardFriction, -speed, give[Ahead], load, hold);
        const float needed = rim.speed / rim.give - push;
        wheel.rimSpeed = 0;
        if (std::abs(needed) > rim.brake)
        {
            const float turning = rim.speed - std::copysign(rim.brake, needed) * rim.give;
            push = Grip(wheel.forwardFriction, turning - speed, give[Ahead] + rim.give, load, hold);
            wheel.rimSpeed = turning - push * rim.give;
        }
        Push(motion, Ahead, push);
    }

    void HoldSideways(Motion& motion)
    {
        const float speed = FreeSpeed(motion, Aside);
        Push(motion, Aside, Grip(wheel.sidewaysFriction, -speed, give[Aside], wheel.pushes[Up], hold));
    }

    void Report(const Motion& motion, float step)
    {
        wheel.hit.force = wheel.pushes[Up] / step;
        wheel.hit.forwardSlip = wheel.rimSpeed - Speed(motion, Ahead);
        wheel.hit.sidewaysSlip = Speed(motion, Aside);
    }
};

void Wheels::Step(World& world, float step)
{
    std::vector<Body*> bodies;
    for (WheelCollider* wheel : wheels)
    {
        Body* body = world.FindBody(wheel->Owner());
        if (!body) continue;
        if (body->wheels.empty()) bodies.push_back(body);
        body->wheels.push_back(wheel);
    }
    for (Body* body : bodies)
    {
        Step(world, *body, step);
        body->wheels.clear();
    }
}

// Whether a sleeping car has to wake.
bool Wheels::HasNews(const WheelCollider& wheel)
{
    const Collider* ground = wheel.hit.collider.Get();
    return wheel.motorTorque != 0 || wheel.brakeTorque < wheel.lastBrake ||
           (wheel.isGrounded && (!ground || !ground->IsRunning() || ground->Owner().Moves() != wheel.groundMoves));
}

void Wheels::Step(World& world, Body& body, float step)
{
    btRigidBody& rigid = body.rigid;
    if (!rigid.isActive())
    {
        if (std::ranges::any_of(body.wheels, [](auto* wheel) { return HasNews(*wheel); })) rigid.activate();
        return;
    }

    btVector3 low(BT_LARGE_FLOAT, BT_LARGE_FLOAT, BT_LARGE_FLOAT), high = -low;
    for (const WheelCollider* wheel : body.wheels)
    {
        const btVector3 middle = ToBullet(wheel->Owner().Position());
        const btScalar reach = 2 * wheel->radius + wheel->suspensionDistance;
        low.setMin(middle - btVector3(reach, reach, reach));
        high.setMax(middle + btVector3(reach, reach, reach));
    }
    const WheelGround ground(world, body, body.wheels.front()->Owner().layer, low, high);

    std::vector<Contact> contacts;
    for (WheelCollider* wheel : body.wheels)
    {
        auto contact = Touch(ground, body, *wheel, step);
        wheel->isGrounded = contact.has_value();
        wheel->lastBrake = wheel->brakeTorque;
        if (contact)
            contacts.push_back(*contact);
        else
            std::ranges::fill(wheel->pushes, 0.0f);
    }

    Motion motion(rigid, step);
    if (body.form.isKinematic)
        for (Contact& contact : contacts) contact.wheel.rimSpeed = contact.Speed(motion, Ahead);
    else
        Push(rigid, motion, contacts, body.form.mass * glm::length(world.gravity) / body.wheels.size(), step);
    for (Contact& contact : contacts) contact.Report(motion, step);
    for (WheelCollider* wheel : body.wheels)
    {
        if (!wheel->isGrounded) wheel->rimSpeed = Rim(*wheel, step).BrakedSpeed();
        wheel->turned = Repeat(wheel->turned + glm::degrees(wheel->rimSpeed / wheel->radius) * step, 360);
    }
}

void Wheels::Push(btRigidBody& rigid, Motion& motion, std::vector<Contact>& contacts, float weight, float step)
{
    const btVector3 velocity = motion.velocity, turn = motion.turn;
    for (Contact& contact : contacts) contact.Begin(motion);
    for (int round = 0; round < Rounds; ++round)
        for (Contact& contact : contacts)
        {
            contact.Carry(motion, weight, step);
            contact.Roll(motion);
            contact.HoldSideways(motion);
        }
    rigid.setLinearVelocity(rigid.getLinearVelocity() + motion.velocity - velocity);
    rigid.setAngularVelocity(rigid.getAngularVelocity() + motion.turn - turn);
}

std::optional<Wheels::Contact> Wheels::Touch(const WheelGround& ground, const Body& body, WheelCollider& wheel,
                                             float step)
{
    const Object& object = wheel.Owner();
    const Quaternion steer = object.Rotation() * AngleAxis(wheel.steerAngle, engine::Up);
    const btVector3 ahead = ToBullet(steer * Forward);
    const auto found = ground.Lower({.top = ToBullet(object.Position()),
                                     .up = ToBullet(object.Up()),
                                     .ahead = ahead,
                                     .radius = wheel.radius,
                                     .length = wheel.suspensionDistance});
    wheel.travel = found ? std::max(found->travel, 0.0f) : wheel.suspensionDistance;
    if (!found) return {};

    const btVector3 aside = found->normal.cross(ahead).normalized();
    Contact contact{wheel,
                    Rim(wheel, step),
                    {found->normal, aside.cross(found->normal), aside},
                    found->point - body.rigid.getCenterOfMassPosition()};
    contact.tooDeep = std::max(-found->travel, 0.0f);
    btVector3 speed = body.rigid.getVelocityInLocalPoint(contact.arm);
    if (Body* below = found->part->form.body)
    {
        const btRigidBody& rigid = below->rigid;
        const btVector3 moved = rigid.getVelocityInLocalPoint(found->point - rigid.getCenterOfMassPosition());
        for (Axis axis : {Up, Ahead, Aside}) contact.ground[axis] = moved.dot(contact.axes[axis]);
        speed -= moved;
    }
    contact.hold = Clamp01(std::max(float(speed.length()), std::abs(wheel.rimSpeed)) / GripSpeed);
    wheel.groundMoves = found->part->collider.Owner().Moves();
    wheel.hit = {.point = FromBullet(found->point),
                 .normal = FromBullet(found->normal),
                 .forwardDirection = FromBullet(contact.axes[Ahead]),
                 .sidewaysDirection = FromBullet(aside),
                 .collider = found->part->collider};
    return contact;
}

}
