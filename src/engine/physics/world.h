// The physics world. SyncToBullet mirrors running colliders and rigid bodies into Bullet, which simulates them in fixed time
// steps; SyncFromBullet puts the bodies' objects where it has moved them.
#pragma once

#include "engine/core/runtime.h"
#include "engine/physics/contacts.h"
#include "engine/physics/interpolation.h"
#include "engine/physics/rigid_body.h"
#include "engine/physics/shape.h"
#include "engine/physics/wheels.h"

#include <memory>
#include <unordered_map>
#include <vector>

namespace engine::physics
{

struct Body;

// Metres in a step or a frame: a kinematic body that gets further was put there, not moved.
inline constexpr float LongestMove = 5;

// A running collider.
struct Part
{
    Collider& collider;
    const ShapeKind kind;
    const unsigned id; // by order of arrival: whatever is sorted by it comes out the same every time

    // A change of these takes a new shape.
    struct Form
    {
        ShapeSettings settings;
        Vector3 scale{1};
        bool isTrigger = false;
        Body* body = nullptr; // that it belongs to
        bool operator==(const Form&) const = default;
    };
    Form form;
    bool stale = true; // to be looked at again, whether its object has moved or not
    unsigned moves = 0;

    bool isDirty = false; // to be synced

    std::unique_ptr<btCollisionShape> shape;
    btTransform place{btTransform::getIdentity()}; // in the world; of a body's solid part: in the body's object
    std::unique_ptr<btCollisionObject> object;     // none for a body's solid part, which is
    int child = 0;                                 // one of the body's shape

    bool IsSolidOfBody() const { return form.body && !form.isTrigger; }
    btTransform WorldPlace() const;
    int Layer() const; // as it is now
};

// Bullet looks for contacts of a small body only closer to triangles than their own margin, so that it would sink into the ground.
struct BodyShape : btCompoundShape
{
    btScalar getContactBreakingThreshold(btScalar share) const override
    {
        constexpr btScalar Least = 0.01f; // metres
        return std::max(btCompoundShape::getContactBreakingThreshold(share), Least);
    }
};

// A running rigid body. Its solid colliders make up its shape.
struct Body
{
    Body(RigidBody& component);

    RigidBody& component;
    std::vector<Part*> parts; // triggers too, and those that have no shape yet
    BodyShape shape;
    btRigidBody rigid;

    // A change of these, or of a part, puts the shape together again.
    struct Form
    {
        float mass = 0;
        bool isKinematic = false, freezePosition = false, freezeRotation = false;
        bool ownCenterOfMass = false;
        Vector3 centerOfMass{0};
        bool operator==(const Form&) const = default;
    };
    Form form;
    bool stale = true;
    bool isDirty = false; // to be synced
    unsigned moves = 0;
    btVector3 center{0, 0, 0};                    // of mass, from the object's place and turned with it
    btVector3 velocity{0, 0, 0};                  // before the step, for what it hits
    btTransform last{btTransform::getIdentity()}; // where the object belonged before the step
    unsigned lastStep = 0;                        // that moved the object
    // Of a kinematic one: where it stood at the ends of the last two frames, and the seconds between them; 0 unless the game
    // has moved it in its frame hooks.
    btTransform frameBefore, frameEnd;
    float frameTime = 0;
    std::vector<WheelCollider*> wheels; // that carry it in this step

    btTransform ObjectPlace() const; // where the object belongs
};

inline bool IsBody(const btCollisionObject& object)
{
    return object.getInternalType() == btCollisionObject::CO_RIGID_BODY;
}
inline Part& PartOf(const btCollisionShape& shape) { return *static_cast<Part*>(shape.getUserPointer()); }
Body* BodyOf(const btCollisionObject& object);

// All colliders that make up the object. A body's triggers are objects of their own.
template <class F>
void ForEachPart(const btCollisionObject& object, F&& f)
{
    if (!IsBody(object)) return f(*static_cast<Part*>(object.getUserPointer()));
    auto& shape = static_cast<const btCompoundShape&>(*object.getCollisionShape());
    for (int i = 0; i < shape.getNumChildShapes(); ++i) f(PartOf(*shape.getChildShape(i)));
}

class World : public System
{
public:
    World();
    ~World() override;
    static World& Get() { return Runtime::Get().GetSystem<World>(); }

    void OnPhysics(float step) override;
    void OnFrameHooks() override;
    void OnFrameDone() override;
    void OnDrawn() override;

    std::shared_ptr<Part> Add(Collider& collider);
    void Remove(std::shared_ptr<Part> part);
    Body* Add(RigidBody& body);
    void Remove(Body& body);
    // The nearest running one, on the object or above.
    Body* FindBody(const Object& object) const;
    void SyncToBullet(Body& body);
    void MarkDirty(const std::shared_ptr<Part>& part); // before the next question or step

    // The world as it stands, with all that the game has moved since the last step.
    btDiscreteDynamicsWorld& Now();
    btDbvtBroadphase& Broadphase() { return broadphase; } // as of the last step

    Vector3 gravity{0, -9.81f, 0};
    Wheels wheels;

private:
    void SyncToBullet();
    void SyncToBullet(Part& part);
    void MarkDirty(Body& body);
    void Shape(Part& part);
    void Unshape(Part& part);
    void TakeOutGone();
    void Enter(btCollisionObject& object);
    void Leave(btCollisionObject& object);
    void SortResting();
    void Shape(Body& body);
    void Place(Body& body, const btTransform& place, bool isNew);
    void TakeOut(Body& body);
    void WakeNeighbours(const btCollisionObject& object);
    void ApplyForces(Body& body, float step);
    void SyncFromBullet(Body& body);

    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    btDiscreteDynamicsWorld world{&dispatcher, &broadphase, &solver, &configuration};

    std::vector<Part*> meshes; // their models may change at any time
    std::vector<std::unique_ptr<Body>> bodies;
    std::vector<std::weak_ptr<Part>> dirtyParts; // to be synced
    std::vector<std::shared_ptr<Part>> gone;     // their colliders are; Bullet still has to hear of it
    std::vector<Body*> dirtyBodies;
    std::unordered_map<const Object*, Body*> bodyOf;
    unsigned lastId = 0, steps = 0;
    int sorted = 0;   // of those that rest in the broadphase's tree
    int lopsided = 0; // steps for which it has been that
    Contacts contacts;
    Interpolation interpolation;
};

}
