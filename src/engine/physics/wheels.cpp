#include "engine/physics/wheels.h"

#include "engine/core/layers.h"
#include "engine/core/object.h"
#include "engine/physics/world.h"

namespace engine::physics
{

namespace
{
constexpr int Rounds = 8;              // over the wheels of a body, until their pushes agree
constexpr float GripSpeed = 2;         // metres per second: a slower tyre holds by its rubber before it has to slide
constexpr float LightPart = 0.1f;      // of the car's mass: what is lighter gives way to a wheel
constexpr float PushOut = 0.2f;        // part of the depth by which a spring that is more than fully in comes out
constexpr float SteepestGround = 0.3f; // cosine; a steeper face carries like level ground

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

// The nearest thing below a wheel that can carry it.
struct Ground : btBroadphaseRayCallback
{
    const Body& car;
    const int layer;
    const btVector3 from, to;
    RayHit hit;
    Part* part = nullptr;

    Ground(const Body& car, int layer, const btVector3& from, const btVector3& to)
        : car(car), layer(layer), from(from), to(to)
    {
        Aim(*this, from, to);
    }
    bool process(const btBroadphaseProxy* proxy) override
    {
        const auto& object = *static_cast<btCollisionObject*>(proxy->m_clientObject);
        if (!object.hasContactResponse() || &object == &car.rigid) return true;
        if (IsBody(object) && !object.isStaticOrKinematicObject() &&
            BodyOf(object)->form.mass < car.form.mass * LightPart)
            return true;
        ForEachPart(object, [&](Part& candidate) {
            if (layers::Collide(layer, candidate.form.layer) &&
                RayMeets(*candidate.shape, candidate.WorldPlace(), from, to, hit))
                part = &candidate;
        });
        return true;
    }
};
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

    std::vector<Contact> contacts;
    for (WheelCollider* wheel : body.wheels)
    {
        auto contact = FindGround(world, body, *wheel, step);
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

std::optional<Wheels::Contact> Wheels::FindGround(World& world, const Body& body, WheelCollider& wheel, float step)
{
    const Object& object = wheel.Owner();
    const btVector3 top = ToBullet(object.Position()), up = ToBullet(object.Up());
    const float radius = wheel.radius, longest = radius + wheel.suspensionDistance;
    Ground ground(body, object.layer, top + up * radius, top - up * longest);
    world.Broadphase().rayTest(ground.from, ground.to, ground);
    if (!ground.part)
    {
        wheel.travel = wheel.suspensionDistance;
        return {};
    }
    const float height = ground.hit.fraction * (radius + longest) - 2 * radius; // of the wheel's middle below the top
    wheel.travel = std::max(height, 0.0f);

    const btVector3 normal = ground.hit.normal.dot(up) > SteepestGround ? ground.hit.normal : up;
    const Quaternion steer = object.Rotation() * AngleAxis(wheel.steerAngle, engine::Up);
    const btVector3 aside = normal.cross(ToBullet(steer * Forward)).normalized();
    const btVector3 point = ground.from.lerp(ground.to, ground.hit.fraction);
    Contact contact{
        wheel, Rim(wheel, step), {normal, aside.cross(normal), aside}, point - body.rigid.getCenterOfMassPosition()};
    contact.tooDeep = std::max(-height, 0.0f);
    btVector3 speed = body.rigid.getVelocityInLocalPoint(contact.arm);
    if (Body* below = ground.part->form.body)
    {
        const btVector3 moved = below->rigid.getVelocityInLocalPoint(point - below->rigid.getCenterOfMassPosition());
        for (Axis axis : {Up, Ahead, Aside}) contact.ground[axis] = moved.dot(contact.axes[axis]);
        speed -= moved;
    }
    contact.hold = Clamp01(std::max(float(speed.length()), std::abs(wheel.rimSpeed)) / GripSpeed);
    wheel.groundMoves = ground.part->collider.Owner().Moves();
    wheel.hit = {.point = FromBullet(point),
                 .normal = FromBullet(normal),
                 .forwardDirection = FromBullet(contact.axes[Ahead]),
                 .sidewaysDirection = FromBullet(aside),
                 .collider = ground.part->collider};
    return contact;
}

}
