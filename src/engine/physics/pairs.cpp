/*
 * Decides in stages which colliders meet, and passes the result on to Contacts. The broadphase
 * filter drops pairs of whole objects, the child callbacks drop pairs of parts by flatness and
 * layer, and the near callback keeps triggers out of the solver. After a step, FindOverlaps tests
 * the trigger pairs itself, while FindTouches reads the solid ones from the manifolds.
 * SetPairRules must come before the steps, since FindTouches relies on the child indices that
 * ReadSurfaces writes.
 */
#include "engine/physics/pairs.h"

#include "engine/core/layers.h"
#include "engine/physics/world.h"

#include <BulletCollision/CollisionDispatch/btCompoundCollisionAlgorithm.h>
#include <BulletCollision/CollisionDispatch/btCompoundCompoundCollisionAlgorithm.h>

namespace engine::physics
{

namespace
{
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
        // A trigger doesn't notice the other parts of its own body.
        return BodyOf(a) != BodyOf(b);
    }
} pairFilter;

bool MayMeet(const Part& a, const Part& b)
{
    const bool isFlat = a.kind == ShapeKind::FlatBox, isOtherFlat = b.kind == ShapeKind::FlatBox;
    return isFlat == isOtherFlat && layers::Collide(a.Layer(), b.Layer());
}

bool ShapesMayMeet(const btCollisionShape* a, const btCollisionShape* b) { return MayMeet(PartOf(*a), PartOf(*b)); }

// Pairs with a trigger get no narrow phase and so no manifold: nothing pushes them apart, and
// FindTouches doesn't see them.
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
    // Kept in the point so that FindTouches can find the very part within a body of several.
    point.m_index0 = first.child;
    point.m_index1 = second.child;
    // Plain averages: friction of 0.6 on 0.2 gives 0.4.
    point.m_combinedFriction = (first.collider.friction + second.collider.friction) / 2;
    point.m_combinedRestitution = (first.collider.bounciness + second.collider.bounciness) / 2;
    return true;
}
}

void SetPairRules(btCollisionDispatcher& dispatcher, btBroadphaseInterface& broadphase)
{
    // These three are globals of Bullet and hold for every world in the process; the two settings
    // after them belong to the objects passed in.
    gContactAddedCallback = ReadSurfaces;
    gCompoundChildShapePairCallback = ShapesMayMeet;
    gCompoundCompoundChildShapePairCallback = ShapesMayMeet;
    dispatcher.setNearCallback(LeaveOutTriggers);
    broadphase.getOverlappingPairCache()->setOverlapFilterCallback(&pairFilter);
}

void FindOverlaps(btBroadphaseInterface& broadphase, Contacts& contacts)
{
    const btBroadphasePairArray& pairs = broadphase.getOverlappingPairCache()->getOverlappingPairArray();
    for (int i = 0; i < pairs.size(); ++i)
    {
        auto& first = *static_cast<btCollisionObject*>(pairs[i].m_pProxy0->m_clientObject);
        auto& second = *static_cast<btCollisionObject*>(pairs[i].m_pProxy1->m_clientObject);
        if (first.hasContactResponse() && second.hasContactResponse()) continue;
        if (!TestAabbAgainstAabb2(pairs[i].m_pProxy0->m_aabbMin, pairs[i].m_pProxy0->m_aabbMax,
                                  pairs[i].m_pProxy1->m_aabbMin, pairs[i].m_pProxy1->m_aabbMax))
            continue; // near each other
        ForEachPart(first, [&](Part& a) {
            ForEachPart(second, [&](Part& b) {
                // The cheap questions come first, so the exact shape test runs only for pairs that
                // some hook would hear of.
                if (MayMeet(a, b) && Contacts::IsHeard(a, b) &&
                    Overlap(*a.shape, a.WorldPlace(), *b.shape, b.WorldPlace()))
                    contacts.AddOverlap(a, b);
            });
        });
    }
}

void FindTouches(btDispatcher& dispatcher, Contacts& contacts)
{
    // Only a body's object is a compound with children to choose from; any other object points
    // straight to its one part, and the index is ignored.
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
            // A point 0.02 metres apart counts only if the solver has applied an impulse there;
            // one at 0.003 counts without.
            if (point.getDistance() > TouchGap && point.getAppliedImpulse() <= 0) continue;
            const Part* a = &partOf(*manifold.getBody0(), point.m_index0);
            const Part* b = &partOf(*manifold.getBody1(), point.m_index1);
            if (!layers::Collide(a->Layer(), b->Layer())) // any more
            {
                // Sleeping bodies wouldn't notice that their support has gone. Clearing the
                // manifold removes the very points this loop walks over, hence the break.
                manifold.getBody0()->activate();
                manifold.getBody1()->activate();
                dispatcher.clearManifold(dispatcher.getManifoldByIndexInternal(i));
                break;
            }
            if (!Contacts::IsHeard(*a, *b)) continue;
            Vector3 normal = FromBullet(point.m_normalWorldOnB);
            // Contacts needs the smaller id first. Bullet's normal points from b towards a, so it
            // must turn with the swap: ids 7 and 3 with normal (0, 1, 0) become 3 and 7 with (0,
            // -1, 0).
            if (a->id > b->id) std::swap(a, b), normal = -normal;
            Collision& touch = contacts.AddTouch(*a, *b);
            touch.relativeVelocity = velocityOf(*b) - velocityOf(*a);
            // Summed over all points of the pair, even from several manifolds, because AddTouch
            // returns the same Collision each time.
            touch.impulse += point.getAppliedImpulse();
            touch.points.push_back({FromBullet(point.getPositionWorldOnB()), normal});
        }
    }
}

}
