#include "engine/physics/world.h"

#include "engine/core/object.h"
#include "engine/core/time.h"
#include "engine/physics/fast_bodies.h"
#include "engine/physics/pairs.h"
#include "engine/physics/tree_sorter.h"

namespace engine::physics
{

ENGINE_SYSTEM(World, 0)

namespace
{
constexpr float RestSpeed = 0.06f; // metres and radians per second: slower bodies fall asleep after a while
}

Body* BodyOf(const btCollisionObject& object)
{
    void* pointer = object.getUserPointer();
    return IsBody(object) ? static_cast<Body*>(pointer) : static_cast<Part*>(pointer)->form.body;
}

btTransform Part::WorldPlace() const
{
    return IsSolidOfBody() ? form.body->ObjectPlace() * place : object->getWorldTransform();
}

int Part::Layer() const { return collider.Owner().layer; }

Body::Body(RigidBody& component) : component(component), rigid(0, nullptr, &shape)
{
    rigid.setUserPointer(this);
    rigid.setSleepingThresholds(RestSpeed, RestSpeed);
    rigid.setCollisionFlags(rigid.getCollisionFlags() | btCollisionObject::CF_CUSTOM_MATERIAL_CALLBACK);
}

btTransform Body::ObjectPlace() const
{
    return rigid.getWorldTransform() * btTransform(btQuaternion::getIdentity(), -center);
}

World::World()
{
    SetPairRules(dispatcher, broadphase);
    world.setGravity({0, 0, 0}); // ours is applied with the other forces
    world.setForceUpdateAllAabbs(false);
    broadphase.setVelocityPrediction(1); // what moves is given room ahead, and searches for its neighbours less often
}

World::~World() = default;

btDiscreteDynamicsWorld& World::Now()
{
    SyncToBullet();
    return world;
}

// ---- colliders and bodies come and go

std::shared_ptr<Part> World::Add(Collider& collider)
{
    auto part = std::make_shared<Part>(collider, KindOf(collider), ++lastId);
    if (part->kind == ShapeKind::Mesh) meshes.push_back(part.get());
    collider.Owner().ListMoves(Mirror::Physics);
    MarkDirty(part);
    return part;
}

void World::Remove(std::shared_ptr<Part> part)
{
    contacts.Forget(*part);
    if (part->kind == ShapeKind::Mesh) std::erase(meshes, part.get());
    if (part->form.body)
        Unshape(*part);
    else if (part->object)
        gone.push_back(std::move(part)); // a city has thousands of them, and its last frame enough to do
}

void World::TakeOutGone()
{
    for (const auto& part : std::exchange(gone, {})) Unshape(*part);
}

Body* World::Add(RigidBody& component)
{
    Body* body = bodies.emplace_back(std::make_unique<Body>(component)).get();
    bodyOf[&component.Owner()] = body;
    component.Owner().ListMoves(Mirror::Physics);
    for (Collider* collider : component.Owner().GetAllInChildren<Collider>(true))
        if (collider->part) collider->part->stale = true, MarkDirty(collider->part);
    MarkDirty(*body);
    return body;
}

void World::Remove(Body& body)
{
    interpolation.End(body);
    bodyOf.erase(&body.component.Owner());
    for (Part* part : std::vector<Part*>(body.parts))
    {
        Unshape(*part);
        part->form.body = nullptr;
        part->stale = true;
        MarkDirty(part->collider.part);
    }
    TakeOut(body);
    std::erase(dirtyBodies, &body);
    std::erase_if(bodies, [&](auto& b) { return b.get() == &body; });
}

Body* World::FindBody(const Object& object) const
{
    for (const Object* at = &object; at; at = at->Parent())
        if (auto found = bodyOf.find(at); found != bodyOf.end()) return found->second;
    return nullptr;
}

// ---- the step

void World::OnPhysics(float step)
{
    TakeOutGone();
    for (auto& body : bodies)
    {
        const btTransform last = body->ObjectPlace();
        if (body->component.TakeNextPlace()) SyncToBullet(*body);
        body->last = last;
    }
    for (Part* mesh : meshes) SyncToBullet(*mesh);
    SyncToBullet(); // what the game has put elsewhere is there at once
    for (auto& body : bodies) SyncToBullet(*body);
    for (auto& body : bodies) ApplyForces(*body, step);
    wheels.Step(*this, step);
    world.stepSimulation(step, 0);
    for (auto& body : bodies)
        TakeBackToObstacle(world, *body, body->last * btTransform(btQuaternion::getIdentity(), body->center), step);
    ++steps;
    for (auto& body : bodies) SyncFromBullet(*body);
    SortResting();
    FindOverlaps(broadphase, contacts);
    FindTouches(dispatcher, contacts);
    contacts.Raise();
}

// A tree that has grown leaf by leaf is lopsided, and rays take long ways through it. While a city and its lesson come
// steps are long enough without that.
void World::SortResting()
{
    constexpr int Wait = 20; // steps
    btDbvt& resting = broadphase.m_sets[1];
    sorted = std::min(sorted, resting.m_leaves);
    lopsided = resting.m_leaves > sorted * 3 / 2 + 100 ? lopsided + 1 : 0;
    if (lopsided == Wait) Sort(resting), sorted = resting.m_leaves;
}

void World::ApplyForces(Body& body, float step)
{
    btRigidBody& rigid = body.rigid;
    const RigidBody& component = body.component;
    if (!body.form.isKinematic && rigid.isActive())
    {
        const float slower = component.freezePosition ? 0 : Clamp01(1 - component.drag * step);
        const float slowerTurn = component.freezeRotation ? 0 : Clamp01(1 - component.angularDrag * step);
        rigid.setLinearVelocity(rigid.getLinearVelocity() * slower);
        rigid.setAngularVelocity(rigid.getAngularVelocity() * slowerTurn);
        if (component.useGravity) rigid.applyCentralForce(ToBullet(gravity) * rigid.getMass());
    }
    if (body.frameTime > 0)
    {
        // Bullet takes the speed from a way. Steps come less evenly than frames, so it is given that of the last frame.
        const btTransform& now = rigid.getWorldTransform();
        const btScalar share = step / body.frameTime;
        const btVector3 way = body.frameEnd.getOrigin() - body.frameBefore.getOrigin();
        const btQuaternion turn = body.frameEnd.getRotation().slerp(body.frameBefore.getRotation(), share);
        rigid.setInterpolationWorldTransform(btTransform(turn, now.getOrigin() - way * share));
    }
    body.velocity = rigid.getLinearVelocity();
}

void World::SyncFromBullet(Body& body)
{
    if (std::exchange(body.lastStep, steps) == steps) return;
    Object& object = body.component.Owner();
    // A body above this one moves its object too, and has to come first.
    if (object.Parent())
        if (Body* above = FindBody(*object.Parent())) SyncFromBullet(*above);
    if (!body.form.isKinematic && (body.rigid.isActive() || body.moves != object.Moves()))
    {
        const btTransform place = body.ObjectPlace();
        object.SetPlace(FromBullet(place.getOrigin()), FromBullet(place.getRotation()));
        object.WorldMatrix();
        body.moves = object.Moves();
        world.updateSingleAabb(&body.rigid);
    }
    for (Part* part : body.parts)
        if (part->form.isTrigger) SyncToBullet(*part);
}

void World::OnFrameHooks()
{
    for (auto& body : bodies) interpolation.Begin(*body, time::SinceStep());
}

void World::OnFrameDone()
{
    for (auto& body : bodies)
    {
        if (!body->rigid.isInWorld()) continue; // new, and without a place so far
        const Object& object = body->component.Owner();
        const bool isMoved = body->form.isKinematic && body->moves != object.Moves();
        body->frameBefore = body->frameEnd;
        body->frameEnd = isMoved ? ToBullet(object.Position(), object.Rotation()) : body->ObjectPlace();
        const btScalar way = body->frameEnd.getOrigin().distance(body->frameBefore.getOrigin());
        body->frameTime = isMoved && way < LongestMove ? time::Delta() : 0;
    }
}

void World::OnDrawn()
{
    interpolation.End();
    if (time::Delta() == 0) SyncToBullet(); // else the next step does
}

}
