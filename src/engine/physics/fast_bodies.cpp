#include "engine/physics/fast_bodies.h"

#include "engine/core/layers.h"
#include "engine/core/object.h"

namespace engine::physics
{

namespace
{

constexpr float SafeWay = 0.3f;   // metres in a step: the solver finds what a slower body has run into
constexpr float Lighter = 10;     // times lighter things give way
constexpr float Glancing = 0.5f;  // cosine between way and normal: the ground, and what a body scrapes along
constexpr float Touching = 0.02f; // metres into the obstacle
constexpr float Small = 0.7f; // metres: a thicker body is never through the ground before the solver has pushed it out

bool Holds(const btBroadphaseProxy& proxy, const Body& body)
{
    const auto& object = *static_cast<btCollisionObject*>(proxy.m_clientObject);
    if (&object == &body.rigid || !object.hasContactResponse()) return false;
    bool collides = false;
    ForEachPart(object, [&](Part& part) { collides |= layers::Collide(body.component.Owner().layer, part.Layer()); });
    const btRigidBody* other = btRigidBody::upcast(&object); // of mass 0 where the game moves it
    return collides && (!other || other->getInvMass() < Lighter * body.rigid.getInvMass());
}

struct Surface : btCollisionWorld::ClosestRayResultCallback
{
    const Body& body;

    Surface(const Body& body, const btVector3& from, const btVector3& to)
        : ClosestRayResultCallback(from, to), body(body)
    {
    }
    bool needsCollision(btBroadphaseProxy* proxy) const override { return Holds(*proxy, body); }
};

class Obstacles : public btCollisionWorld::ConvexResultCallback
{
public:
    Obstacles(const Body& body, const btVector3& ahead) : body(body), ahead(ahead) {}

    bool needsCollision(btBroadphaseProxy* proxy) const override { return Holds(*proxy, body); }

    btScalar addSingleResult(btCollisionWorld::LocalConvexResult& hit, bool) override
    {
        if (hit.m_hitNormalLocal.dot(ahead) < -Glancing)
        {
            m_closestHitFraction = hit.m_hitFraction;
            recedes = std::max(hit.m_hitCollisionObject->getInterpolationLinearVelocity().dot(ahead), btScalar(0));
        }
        return m_closestHitFraction;
    }

    btScalar recedes = 0; // metres per second, from the body

private:
    const Body& body;
    const btVector3 ahead;
};

btScalar ThicknessOf(const btCollisionShape& shape)
{
    btVector3 low, high;
    shape.getAabb(btTransform::getIdentity(), low, high);
    const btVector3 size = high - low;
    return size[size.minAxis()];
}

// The middle of a small body never passes a surface.
void TakeBackToSurface(btCollisionWorld& world, Body& body, const btVector3& before, btScalar thickness)
{
    btTransform now = body.rigid.getWorldTransform();
    Surface surface(body, before, now.getOrigin());
    world.rayTest(before, now.getOrigin(), surface);
    if (!surface.hasHit()) return;
    const btVector3 normal = surface.m_hitNormalWorld, velocity = body.rigid.getLinearVelocity();
    now.setOrigin(surface.m_hitPointWorld + normal * (thickness / 2));
    body.rigid.setCenterOfMassTransform(now);
    body.rigid.setLinearVelocity(velocity - normal * std::min(velocity.dot(normal), btScalar(0)));
}

}

void TakeBackToObstacle(btCollisionWorld& world, Body& body, const btTransform& before, float step)
{
    btTransform now = body.rigid.getWorldTransform();
    const btVector3 way = now.getOrigin() - before.getOrigin();
    const btScalar length = way.length();
    if (body.form.isKinematic || length == 0) return;
    if (const btScalar thickness = ThicknessOf(body.shape); thickness < Small)
        return TakeBackToSurface(world, body, before.getOrigin(), thickness);
    if (length < SafeWay) return;
    Obstacles obstacles(body, way / length);
    for (int i = 0; i < body.shape.getNumChildShapes(); ++i)
    {
        const btCollisionShape* shape = body.shape.getChildShape(i);
        const btTransform& place = body.shape.getChildTransform(i);
        if (shape->isConvex())
            world.convexSweepTest(static_cast<const btConvexShape*>(shape), before * place, now * place, obstacles);
    }
    if (!obstacles.hasHit()) return;
    const btScalar into = Touching + obstacles.recedes * step; // where it will be when the solver looks
    now.setOrigin(before.getOrigin() + way * std::min(obstacles.m_closestHitFraction + into / length, btScalar(1)));
    body.rigid.setCenterOfMassTransform(now);
}

}
