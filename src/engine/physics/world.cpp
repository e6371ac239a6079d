#include "engine/physics/world.h"

#include "engine/core/layers.h"
#include "engine/core/object.h"
#include "engine/core/time.h"

#include <BulletCollision/CollisionDispatch/btCompoundCollisionAlgorithm.h>
#include <BulletCollision/CollisionDispatch/btCompoundCompoundCollisionAlgorithm.h>

namespace engine::physics
{

ENGINE_SYSTEM(World, 0)

namespace
{
constexpr float RestSpeed = 0.06f; // metres and radians per second: slower bodies fall asleep after a while
constexpr float LongestMove = 5;   // metres in a step: a kinematic body that gets further was put there, not moved
constexpr float LeastMass = 0.001f;
constexpr float TouchGap = 0.005f; // metres: Bullet keeps points that are about to touch

// Solid things meet where one of them moves by physics; triggers notice all that has a body.
struct PairFilter : btOverlapFilterCallback
{
    bool needBroadphaseCollision(btBroadphaseProxy* first, btBroadphaseProxy* second) const override
    {
        auto& a = *static_cast<btCollisionObject*>(first->m_clientObject);
        auto& b = *static_cast<btCollisionObject*>(second->m_clientObject);
        if (a.hasContactResponse() && b.hasContactResponse())
            return !a.isStaticOrKinematicObject() || !b.isStaticOrKinematicObject();
        return BodyOf(a) != BodyOf(b);
    }
} pairFilter;

bool LayersCollide(const btCollisionShape* a, const btCollisionShape* b)
{
    return layers::Collide(PartOf(*a).form.layer, PartOf(*b).form.layer);
}

void LeaveOutTriggers(btBroadphasePair& pair, btCollisionDispatcher& dispatcher, const btDispatcherInfo& info)
{
    auto isSolid = [](const btBroadphaseProxy* proxy) {
        return static_cast<btCollisionObject*>(proxy->m_clientObject)->hasContactResponse();
    };
    if (isSolid(pair.m_pProxy0) && isSolid(pair.m_pProxy1)) dispatcher.defaultNearCallback(pair, dispatcher, info);
}

// Gives a new contact the surfaces of the very colliders that touch, and remembers which those are.
bool ReadSurfaces(btManifoldPoint& point, const btCollisionObjectWrapper* a, int, int,
                  const btCollisionObjectWrapper* b, int, int)
{
    auto find = [](const btCollisionObjectWrapper* at) -> Part& {
        while (!at->getCollisionShape()->getUserPointer()) at = at->m_parent; // up from a mesh's triangle
        return PartOf(*at->getCollisionShape());
    };
    Part &first = find(a), &second = find(b);
    point.m_index0 = first.child;
    point.m_index1 = second.child;
    point.m_combinedFriction = (first.collider.friction + second.collider.friction) / 2;
    point.m_combinedRestitution = (first.collider.bounciness + second.collider.bounciness) / 2;
    return true;
}

// The place of the point `center` of an object in the space of another one above it, or in the world.
btTransform PlaceIn(const Object* top, const Object& object, Vector3 center)
{
    Quaternion rotation(1, 0, 0, 0);
    for (const Object* at = &object; at != top; at = at->Parent())
    {
        center = at->LocalPosition() + at->LocalRotation() * (at->LocalScale() * center);
        rotation = at->LocalRotation() * rotation;
    }
    if (top) center *= top->Scale();
    return ToBullet(center, rotation);
}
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
    gContactAddedCallback = ReadSurfaces;
    gCompoundChildShapePairCallback = LayersCollide;
    gCompoundCompoundChildShapePairCallback = LayersCollide;
    dispatcher.setNearCallback(LeaveOutTriggers);
    broadphase.getOverlappingPairCache()->setOverlapFilterCallback(&pairFilter);
    world.setGravity({0, 0, 0}); // ours is applied with the other forces
    world.setForceUpdateAllAabbs(false);
}

World::~World() = default;

btDiscreteDynamicsWorld& World::Now()
{
    if (changed || seenMoves != Object::AllMoves()) TakeChanges();
    return world;
}

// ---- colliders and bodies come and go

Part* World::Add(Collider& collider)
{
    changed = true;
    return parts.emplace_back(std::make_unique<Part>(collider, KindOf(collider), ++lastId)).get();
}

void World::Remove(Part& part)
{
    contacts.Forget(part);
    Unshape(part);
    changed = true;
    std::erase_if(parts, [&](auto& p) { return p.get() == &part; });
}

Body* World::Add(RigidBody& component)
{
    Body* body = bodies.emplace_back(std::make_unique<Body>(component)).get();
    bodyOf[&component.Owner()] = body;
    for (Collider* collider : component.Owner().GetAllInChildren<Collider>(true))
        if (collider->part) collider->part->stale = true;
    changed = true;
    return body;
}

void World::Remove(Body& body)
{
    for (const OnTheWay& way : onTheWay)
        if (way.body == &body) PutBack(way);
    std::erase_if(onTheWay, [&](const OnTheWay& way) { return way.body == &body; });
    bodyOf.erase(&body.component.Owner());
    for (Part* part : std::vector(body.parts))
    {
        Unshape(*part);
        part->form.body = nullptr;
        part->stale = true;
    }
    TakeOut(body);
    std::erase_if(bodies, [&](auto& b) { return b.get() == &body; });
    changed = true;
}

Body* World::FindBody(const Object& object) const
{
    for (const Object* at = &object; at; at = at->Parent())
        if (auto found = bodyOf.find(at); found != bodyOf.end()) return found->second;
    return nullptr;
}

// ---- what the game has changed

void World::TakeChanges()
{
    for (auto& part : parts) TakeChanges(*part);
    for (auto& body : bodies) TakeChanges(*body);
    seenMoves = Object::AllMoves();
    changed = false;
}

void World::TakeChanges(Part& part)
{
    Object& object = part.collider.Owner();
    const bool moved = part.stale || part.moves != object.Moves();
    Part::Form form = part.form;
    form.settings = SettingsOf(part.collider, part.kind);
    form.isTrigger = part.collider.isTrigger;
    form.layer = object.layer;
    if (moved)
    {
        object.WorldMatrix(); // only then does its next move count
        part.moves = object.Moves();
        form.body = FindBody(object);
        form.scale = object.Scale();
    }
    if (form.body) form.settings.mesh.convex = true;
    const bool reshaped = part.stale || form != part.form;
    if (!moved && !reshaped) return;
    if (reshaped)
    {
        if (form.isTrigger != part.form.isTrigger) contacts.Forget(part);
        Unshape(part);
        part.form = form;
        part.stale = false;
    }
    const btTransform place =
        PlaceIn(part.IsSolidOfBody() ? &form.body->component.Owner() : nullptr, object, form.settings.center);
    if (!reshaped && place == part.place) return;
    part.place = place;
    if (reshaped)
        Shape(part);
    else if (part.IsSolidOfBody())
        form.body->stale = true;
    else if (part.object)
    {
        part.object->setWorldTransform(place);
        world.updateSingleAabb(part.object.get());
        if (!form.isTrigger) WakeNeighbours(*part.object);
    }
}

void World::Shape(Part& part)
{
    part.shape = MakeShape(part.kind, part.form.settings, part.form.scale);
    if (!part.shape) return;
    part.shape->setUserPointer(&part);
    if (part.form.body) part.form.body->parts.push_back(&part);
    if (part.IsSolidOfBody())
    {
        part.form.body->stale = true;
        return;
    }
    part.object = std::make_unique<btCollisionObject>();
    part.object->setCollisionShape(part.shape.get());
    part.object->setWorldTransform(part.place);
    part.object->setUserPointer(&part);
    part.object->setActivationState(ISLAND_SLEEPING); // it moves only when we say so
    int flags = btCollisionObject::CF_STATIC_OBJECT | btCollisionObject::CF_CUSTOM_MATERIAL_CALLBACK;
    if (part.form.isTrigger) flags |= btCollisionObject::CF_NO_CONTACT_RESPONSE;
    part.object->setCollisionFlags(flags);
    world.addCollisionObject(part.object.get());
}

void World::Unshape(Part& part)
{
    if (part.object)
    {
        if (!part.form.isTrigger) WakeNeighbours(*part.object);
        world.removeCollisionObject(part.object.get());
        part.object.reset();
    }
    if (Body* body = part.form.body)
    {
        std::erase(body->parts, &part);
        body->shape.removeChildShape(part.shape.get());
        body->stale = true;
    }
    part.shape.reset();
}

void World::TakeChanges(Body& body)
{
    const RigidBody& component = body.component;
    Object& object = component.Owner();
    const Body::Form form{component.mass,           component.isKinematic,     component.freezePosition,
                          component.freezeRotation, component.ownCenterOfMass, component.centerOfMass};
    const bool isNew = !body.rigid.isInWorld();
    const bool isMoved = isNew || body.moves != object.Moves();
    const bool isReshaped = body.stale || form != body.form;
    if (!isMoved && !isReshaped) return;
    btTransform place = body.ObjectPlace();
    if (isMoved)
    {
        object.WorldMatrix();
        body.moves = object.Moves();
        place = ToBullet(object.Position(), object.Rotation());
    }
    if (isReshaped)
    {
        const bool isSwitched = isNew || form.isKinematic != body.form.isKinematic;
        if (isSwitched) TakeOut(body);
        body.form = form;
        body.stale = false;
        Shape(body);
        if (isSwitched) world.addRigidBody(&body.rigid);
    }
    Place(body, place * btTransform(btQuaternion::getIdentity(), body.center), isNew);
}

void World::Place(Body& body, const btTransform& place, bool isNew)
{
    btRigidBody& rigid = body.rigid;
    if (body.form.isKinematic)
    {
        // Bullet takes the speed from the way between the two places.
        const btScalar way = place.getOrigin().distance(rigid.getInterpolationWorldTransform().getOrigin());
        rigid.setWorldTransform(place);
        if (isNew || way > LongestMove) rigid.setInterpolationWorldTransform(place);
    }
    else
        rigid.setCenterOfMassTransform(place);
    body.last = body.ObjectPlace();
    rigid.activate(true);
    world.updateSingleAabb(&rigid);
}

void World::Shape(Body& body)
{
    btCompoundShape& shape = body.shape;
    while (shape.getNumChildShapes() > 0) shape.removeChildShapeByIndex(shape.getNumChildShapes() - 1);
    for (Part* part : body.parts)
        if (!part->form.isTrigger) shape.addChildShape(part->place, part->shape.get());

    const RigidBody& component = body.component;
    btVector3 low, high;
    shape.getAabb(btTransform::getIdentity(), low, high);
    if (component.isKinematic)
        body.center = {0, 0, 0};
    else if (component.ownCenterOfMass)
        body.center = ToBullet(component.centerOfMass * component.Owner().Scale());
    else
        body.center = (low + high) / 2;
    for (int i = 0; i < shape.getNumChildShapes(); ++i)
    {
        btTransform place = shape.getChildTransform(i);
        place.getOrigin() -= body.center;
        shape.updateChildTransform(i, place, false);
        PartOf(*shape.getChildShape(i)).child = i;
    }
    shape.recalculateLocalAabb();

    btRigidBody& rigid = body.rigid;
    const float mass = component.isKinematic ? 0 : std::max(component.mass, LeastMass);
    btVector3 inertia = btVector3(1, 1, 1) * mass / 6; // of a cube of one metre
    if (shape.getNumChildShapes() > 0) shape.calculateLocalInertia(mass, inertia);
    rigid.setMassProps(mass, inertia);
    const int flags = btCollisionObject::CF_CUSTOM_MATERIAL_CALLBACK;
    rigid.setCollisionFlags(component.isKinematic ? flags | btCollisionObject::CF_KINEMATIC_OBJECT : flags);
    rigid.setLinearFactor(component.freezePosition ? btVector3(0, 0, 0) : btVector3(1, 1, 1));
    rigid.setAngularFactor(component.freezeRotation ? 0 : 1);
}

void World::TakeOut(Body& body)
{
    if (!body.rigid.isInWorld()) return;
    WakeNeighbours(body.rigid);
    world.removeRigidBody(&body.rigid);
    body.rigid.setLinearVelocity({0, 0, 0});
    body.rigid.setAngularVelocity({0, 0, 0});
}

// What leans on something that goes or moves away has to notice.
void World::WakeNeighbours(const btCollisionObject& object)
{
    for (int i = 0; i < dispatcher.getNumManifolds(); ++i)
    {
        const btPersistentManifold& manifold = *dispatcher.getManifoldByIndexInternal(i);
        if (manifold.getBody0() == &object) manifold.getBody1()->activate();
        if (manifold.getBody1() == &object) manifold.getBody0()->activate();
    }
}

// ---- the step

void World::OnPhysics(float step)
{
    for (auto& body : bodies)
    {
        const btTransform last = body->ObjectPlace();
        if (body->component.TakeNextPlace()) TakeChanges(*body);
        body->last = last;
    }
    TakeChanges(); // what the game has put elsewhere is there at once
    for (auto& body : bodies) ApplyForces(*body, step);
    wheels.Step(*this, step);
    world.stepSimulation(step, 0);
    ++steps;
    for (auto& body : bodies) MoveObject(*body);
    world.computeOverlappingPairs();
    FindOverlaps();
    FindTouches();
    seenMoves = Object::AllMoves();
    contacts.Raise();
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
    body.velocity = rigid.getLinearVelocity();
}

void World::MoveObject(Body& body)
{
    if (std::exchange(body.lastStep, steps) == steps) return;
    Object& object = body.component.Owner();
    // A body above this one moves its object too, and has to come first.
    if (object.Parent())
        if (Body* above = FindBody(*object.Parent())) MoveObject(*above);
    if (!body.form.isKinematic && (body.rigid.isActive() || body.moves != object.Moves()))
    {
        const btTransform place = body.ObjectPlace();
        object.SetPlace(FromBullet(place.getOrigin()), FromBullet(place.getRotation()));
        object.WorldMatrix();
        body.moves = object.Moves();
        world.updateSingleAabb(&body.rigid);
    }
    for (Part* part : body.parts)
        if (part->form.isTrigger) TakeChanges(*part);
}

void World::OnFrameHooks()
{
    for (auto& body : bodies)
    {
        Object& object = body->component.Owner();
        const btTransform now = body->ObjectPlace();
        if (now == body->last || body->moves != object.Moves()) continue;
        OnTheWay& way = onTheWay.emplace_back(OnTheWay{body.get(), object.LocalPosition(), object.LocalRotation()});
        const float share = time::SinceStep();
        object.SetPlace(FromBullet(body->last.getOrigin().lerp(now.getOrigin(), share)),
                        FromBullet(body->last.getRotation().slerp(now.getRotation(), share)));
        object.WorldMatrix();
        way.moves = body->moves = object.Moves();
    }
}

void World::OnDrawn()
{
    for (const OnTheWay& way : std::exchange(onTheWay, {})) PutBack(way);
}

void World::PutBack(const OnTheWay& way)
{
    Object& object = way.body->component.Owner();
    if (way.moves != object.Moves()) return; // the game has put it elsewhere
    object.SetLocalPosition(way.position);
    object.SetLocalRotation(way.rotation);
    object.WorldMatrix();
    way.body->moves = object.Moves();
}

void World::FindOverlaps()
{
    const btBroadphasePairArray& pairs = broadphase.getOverlappingPairCache()->getOverlappingPairArray();
    for (int i = 0; i < pairs.size(); ++i)
    {
        auto& first = *static_cast<btCollisionObject*>(pairs[i].m_pProxy0->m_clientObject);
        auto& second = *static_cast<btCollisionObject*>(pairs[i].m_pProxy1->m_clientObject);
        if (first.hasContactResponse() && second.hasContactResponse()) continue;
        ForEachPart(first, [&](Part& a) {
            ForEachPart(second, [&](Part& b) {
                if (layers::Collide(a.form.layer, b.form.layer) && Contacts::IsHeard(a, b) &&
                    Overlap(*a.shape, a.WorldPlace(), *b.shape, b.WorldPlace()))
                    contacts.AddOverlap(a, b);
            });
        });
    }
}

void World::FindTouches()
{
    auto partOf = [](const btCollisionObject& object, int child) -> Part& {
        return IsBody(object) ? PartOf(*BodyOf(object)->shape.getChildShape(child))
                              : *static_cast<Part*>(object.getUserPointer());
    };
    auto velocityOf = [](const Part& part) {
        return part.form.body ? FromBullet(part.form.body->velocity) : Vector3(0);
    };
    for (int i = 0; i < dispatcher.getNumManifolds(); ++i)
    {
        const btPersistentManifold& manifold = *dispatcher.getManifoldByIndexInternal(i);
        for (int j = 0; j < manifold.getNumContacts(); ++j)
        {
            const btManifoldPoint& point = manifold.getContactPoint(j);
            if (point.getDistance() > TouchGap && point.getAppliedImpulse() <= 0) continue;
            const Part* a = &partOf(*manifold.getBody0(), point.m_index0);
            const Part* b = &partOf(*manifold.getBody1(), point.m_index1);
            if (!Contacts::IsHeard(*a, *b)) continue;
            Vector3 normal = FromBullet(point.m_normalWorldOnB);
            if (a->id > b->id) std::swap(a, b), normal = -normal;
            Collision& touch = contacts.AddTouch(*a, *b);
            touch.relativeVelocity = velocityOf(*b) - velocityOf(*a);
            touch.impulse += point.getAppliedImpulse();
            touch.points.push_back({FromBullet(point.getPositionWorldOnB()), normal});
        }
    }
}

}
