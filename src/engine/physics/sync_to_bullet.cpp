// What the game has changed since the last step, on its way into Bullet.

#include "engine/core/moved_objects.h"
#include "engine/core/object.h"
#include "engine/physics/flat.h"
#include "engine/physics/world.h"

namespace engine::physics
{

namespace
{
// Bullet takes a mass of 0 for a body that can't move, so a body that isn't kinematic gets at
// least this.
constexpr float LeastMass = 0.001f;

// The place of the point `center` of an object in the space of another one above it, or in the world.
btTransform PlaceIn(const Object* top, const Object& object, Vector3 center)
{
    Quaternion rotation(1, 0, 0, 0);
    for (const Object* at = &object; at != top; at = at->Parent())
    {
        // Scale, then rotation, then offset, one parent at a time on the way up.
        center = at->LocalPosition() + at->LocalRotation() * (at->LocalScale() * center);
        rotation = at->LocalRotation() * rotation;
    }
    // The loop stops below `top`, whose scale still has to be applied; its position and rotation
    // are left to the body's own transform. A child at (1, 0, 0) of a body scaled by 2 ends up at
    // (2, 0, 0).
    if (top) center *= top->Scale();
    return ToBullet(center, rotation);
}
}

void World::SyncToBullet()
{
    TakeOutGone();
    std::vector<Object*>& moved = MovedObjects::For(Mirror::Physics);
    for (const Object* object : moved)
        for (const auto& component : object->Components())
            if (auto* collider = CastTo<Collider>(component.get()); collider && collider->part)
                MarkDirty(collider->part);
            else if (auto* body = CastTo<RigidBody>(component.get()); body && body->body)
                MarkDirty(*body->body);
    moved.clear();
    // Each list is swapped out before it is walked, so a mark made meanwhile goes into a fresh
    // one. Parts go first because they mark their bodies dirty, and those bodies are then still
    // handled in this call. A part that no longer exists is skipped.
    for (const auto& due : std::exchange(dirtyParts, {}))
        if (auto part = due.lock())
        {
            part->isDirty = false;
            SyncToBullet(*part);
        }
    for (Body* body : std::exchange(dirtyBodies, {})) // once their parts are where they belong
    {
        body->isDirty = false;
        SyncToBullet(*body);
    }
}

void World::MarkDirty(const std::shared_ptr<Part>& part)
{
    // The flag keeps a part from entering the list twice, however often it is marked before the
    // next sync.
    if (!std::exchange(part->isDirty, true)) dirtyParts.push_back(part);
}

void World::MarkDirty(Body& body)
{
    if (!std::exchange(body.isDirty, true)) dirtyBodies.push_back(&body);
}

void World::SyncToBullet(Part& part)
{
    Object& object = part.collider.Owner();
    // The object's move count is compared with the one seen last time, so a part marked for
    // another reason skips the search for its body and scale.
    const bool moved = part.stale || part.moves != object.Moves();
    Part::Form form = part.form;
    form.settings = SettingsOf(part.collider, part.kind);
    form.isTrigger = part.collider.isTrigger;
    if (moved)
    {
        object.WorldMatrix(); // only then does its next move count
        part.moves = object.Moves();
        form.body = FindBody(object);
        form.scale = object.Scale();
    }
    // Bullet's triangle meshes can't serve as moving shapes, so a mesh that belongs to a body is
    // made convex.
    if (form.body) form.settings.mesh.convex = true;
    const bool reshaped = part.stale || form != part.form;
    if (!moved && !reshaped) return;
    if (reshaped)
    {
        if (form.isTrigger != part.form.isTrigger) contacts.Forget(part);
        // Unshape() reads the old form to know which body to leave and whether neighbours must
        // wake, so the new form may only be stored after it.
        Unshape(part);
        part.form = form;
        part.stale = false;
    }
    // A solid part of a body is placed relative to the body's object, because it becomes a child
    // of the compound shape. Others are placed in the world.
    const btTransform place =
        PlaceIn(part.IsSolidOfBody() ? &form.body->component.Owner() : nullptr, object, form.settings.center);
    // When a body moves as a whole, its solid parts keep their places relative to it, so they end
    // here and the compound shape isn't built again.
    if (!reshaped && place == part.place) return;
    part.place = place;
    if (reshaped)
        Shape(part);
    else if (part.IsSolidOfBody())
    {
        form.body->stale = true;
        MarkDirty(*form.body);
    }
    else if (part.object)
    {
        part.object->setWorldTransform(place);
        world.updateSingleAabb(part.object.get());
        // Bodies asleep on this collider wouldn't notice that it has moved. A trigger holds
        // nothing up, so it wakes nobody.
        if (!form.isTrigger) WakeNeighbours(*part.object);
    }
}

void World::Shape(Part& part)
{
    part.shape = MakeShape(part.kind, part.form.settings, part.form.scale);
    // Triggers and parts without a shape are listed too, so that Unshape() can take any part out
    // the same way; Shape(Body&) passes over them.
    if (part.form.body) part.form.body->parts.push_back(&part);
    if (!part.shape) return;
    part.shape->setUserPointer(&part);
    // A solid part gets no collision object of its own: the body is marked, and its rebuild adds
    // the shape as a child.
    if (part.IsSolidOfBody())
    {
        part.form.body->stale = true;
        MarkDirty(*part.form.body);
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
    Enter(*part.object);
}

// Bullet passes over all objects of its world several times in a step. What stands still is only in the broadphase, where
// bodies and rays find it.
void World::Enter(btCollisionObject& object)
{
    btVector3 low, high;
    const btCollisionShape& shape = *object.getCollisionShape();
    shape.getAabb(object.getWorldTransform(), low, high);
    object.setBroadphaseHandle(broadphase.createProxy(low, high, shape.getShapeType(), &object,
                                                      btBroadphaseProxy::DefaultFilter, btBroadphaseProxy::AllFilter,
                                                      &dispatcher));
}

void World::Leave(btCollisionObject& object)
{
    btBroadphaseProxy* proxy = object.getBroadphaseHandle();
    // The pairs refer to the proxy and hold its contacts, so they have to go before it does.
    broadphase.getOverlappingPairCache()->cleanProxyFromPairs(proxy, &dispatcher);
    broadphase.destroyProxy(proxy, &dispatcher);
}

void World::Unshape(Part& part)
{
    if (part.object)
    {
        // Neighbours are found through the contacts, which Leave() removes, so they are woken
        // first.
        if (!part.form.isTrigger) WakeNeighbours(*part.object);
        Leave(*part.object);
        part.object.reset();
    }
    if (Body* body = part.form.body)
    {
        std::erase(body->parts, &part);
        // The compound shape holds a plain pointer, so the child must be out before the shape is
        // freed below. For a trigger, which is no child, this finds nothing.
        body->shape.removeChildShape(part.shape.get());
        body->stale = true;
        MarkDirty(*body);
    }
    part.shape.reset();
}

void World::SyncToBullet(Body& body)
{
    const RigidBody& component = body.component;
    Object& object = component.Owner();
    const Body::Form form{component.mass,           component.isKinematic,     component.freezePosition,
                          component.freezeRotation, component.ownCenterOfMass, component.centerOfMass};
    const bool isNew = !body.rigid.isInWorld();
    const bool isMoved = isNew || body.moves != object.Moves();
    const bool isReshaped = body.stale || form != body.form;
    if (!isMoved && !isReshaped) return;
    // Read before Shape() sets another center; the new center is added to it at the end.
    const btTransform before = body.ObjectPlace();
    btTransform place = before;
    if (isMoved)
    {
        object.WorldMatrix();
        body.moves = object.Moves();
        place = ToBullet(object.Position(), object.Rotation());
    }
    if (isReshaped)
    {
        const bool isSwitched = isNew || form.isKinematic != body.form.isKinematic;
        // Bullet sorts a body into its lists and collision groups when it is added, so a switch
        // between kinematic and dynamic takes it out and adds it again. Shape() runs in between,
        // so that mass and flags are already right by then.
        if (isSwitched) TakeOut(body);
        body.form = form;
        body.stale = false;
        Shape(body);
        if (isSwitched) world.addRigidBody(&body.rigid);
        // Its middle is another one now, and it hasn't moved there.
        if (isSwitched && !isNew)
            body.rigid.setInterpolationWorldTransform(before * btTransform(btQuaternion::getIdentity(), body.center));
    }
    // Bullet's transform is that of the center of mass, so the object's place is shifted by the
    // center along the body's own axes.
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
        // A way longer than LongestMove counts as a jump: both places become the same, and Bullet
        // gets no speed from it.
        if (isNew || way > LongestMove) rigid.setInterpolationWorldTransform(place);
    }
    else
        rigid.setCenterOfMassTransform(place);
    body.last = body.ObjectPlace();
    if (isNew) body.frameEnd = body.last;
    // Forced, because a plain activate() does nothing for a kinematic body.
    rigid.activate(true);
    world.updateSingleAabb(&rigid);
}

void World::Shape(Body& body)
{
    btCompoundShape& shape = body.shape;
    while (shape.getNumChildShapes() > 0) shape.removeChildShapeByIndex(shape.getNumChildShapes() - 1);
    for (Part* part : body.parts)
        if (!part->form.isTrigger && part->shape) shape.addChildShape(part->place, part->shape.get());

    const RigidBody& component = body.component;
    btVector3 low, high;
    // At this point the children still lie in the object's space, so this box gives the middle of
    // the solid colliders.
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
        // Bullet takes the origin of the shape for the center of mass. If the children reach from
        // (0, 0, 0) to (2, 4, 2), the center is (1, 2, 1), and a child at the origin moves to (-1,
        // -2, -1).
        place.getOrigin() -= body.center;
        // `false` puts off the box around all children, which is computed once after the loop.
        shape.updateChildTransform(i, place, false);
        PartOf(*shape.getChildShape(i)).child = i;
    }
    shape.recalculateLocalAabb();

    btRigidBody& rigid = body.rigid;
    const float mass = component.isKinematic ? 0 : std::max(component.mass, LeastMass);
    // For a cube with sides of 1 it is mass * (1 + 1) / 12, so a mass of 3 gives 0.5. It stays in
    // use only for a body without solid parts.
    btVector3 inertia = btVector3(1, 1, 1) * mass / 6; // of a cube of one metre
    if (shape.getNumChildShapes() > 0) shape.calculateLocalInertia(mass, inertia);
    rigid.setMassProps(mass, inertia);
    const int flags = btCollisionObject::CF_CUSTOM_MATERIAL_CALLBACK;
    // This must follow setMassProps(), which flags a body of mass 0 as static; setting the flags
    // anew leaves a kinematic one kinematic only.
    rigid.setCollisionFlags(component.isKinematic ? flags | btCollisionObject::CF_KINEMATIC_OBJECT : flags);
    const bool isFlat = dynamic_cast<const RigidBody2D*>(&component) != nullptr;
    const btVector3 none(0, 0, 0), all(1, 1, 1);
    // A factor of 0 blocks an axis. A 2D body keeps to x and y and turns about z alone.
    rigid.setLinearFactor(component.freezePosition ? none : isFlat ? btVector3(1, 1, 0) : all);
    rigid.setAngularFactor(component.freezeRotation ? none : isFlat ? btVector3(0, 0, 1) : all);
}

void World::TakeOut(Body& body)
{
    if (!body.rigid.isInWorld()) return;
    // Before the removal, which drops the contacts that lead to the neighbours.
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
        // The object may be on either side of a contact. activate() without force leaves static
        // and kinematic neighbours as they are.
        if (manifold.getBody0() == &object) manifold.getBody1()->activate();
        if (manifold.getBody1() == &object) manifold.getBody0()->activate();
    }
}

}
