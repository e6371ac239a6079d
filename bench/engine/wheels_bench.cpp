// A hundred cars, each on four wheels, against as many of Bullet's own ray-cast vehicles.

#include "comparison.h"
#include "engine/core/runtime.h"
#include "engine/core/time.h"
#include "engine/physics/rigid_body.h"
#include "engine/physics/wheel_collider.h"

#include <btBulletDynamicsCommon.h>

using namespace engine;

namespace
{

constexpr int Cars = 100, StepsAtOnce = 20;
constexpr float Mass = 1300, Radius = 0.335f, Travel = 0.2f, Spring = 25000, Damper = 3000, Force = 300, Steer = 3;
constexpr Vector3 BodySize{1.7f, 1.2f, 3.9f}, BodyCenter{0, 0.85f, 0},
    GroundSize{800, 1, 800}; // Bullet's rays miss a larger box

// Ten cars in a row, 20 m apart: car 37 stands at (140, 0, 60). The last is at 180, well inside
// the ground, which reaches to 400.
Vector3 PlaceOf(int car) { return {car % 10 * 20.0f, 0, car / 10 * 20.0f}; }
// Wheels 0 and 1 are in front, and even ones are on the right. Both sides rely on this order when
// they steer the first two.
Vector3 WheelPlace(int i) { return {i % 2 ? -0.77f : 0.77f, 0, i < 2 ? 1.29f : -1.29f}; }

struct OurCars
{
    Runtime runtime;

    OurCars()
    {
        Object& ground = CreateObject("Ground");
        ground.SetPosition({0, -0.5f, 0});
        ground.Add<BoxCollider>().size = GroundSize;
        for (int car = 0; car < Cars; ++car)
        {
            Object& object = CreateObject("Car");
            object.SetPosition(PlaceOf(car));
            object.Add<RigidBody>().mass = Mass;
            auto& box = object.Add<BoxCollider>();
            box.center = BodyCenter;
            box.size = BodySize;
            for (int i = 0; i < 4; ++i)
            {
                Object& place = CreateObject("Wheel", &object);
                // 0.335 + 0.1 = 0.435 m above the car's origin, which lies on the ground.
                place.SetLocalPosition(WheelPlace(i) + Vector3(0, Radius + Travel / 2, 0));
                auto& wheel = place.Add<WheelCollider>();
                wheel.radius = Radius;
                wheel.suspensionDistance = Travel;
                wheel.spring = Spring;
                wheel.damper = Damper;
                // Torque is force times radius, 300 * 0.335 = 100.5, so each wheel pushes with the
                // same 300 N that Bullet's vehicles are given directly.
                wheel.motorTorque = Force * Radius;
                wheel.steerAngle = i < 2 ? Steer : 0;
            }
        }
    }
    void Drive()
    {
        // A hair more than one step, so that rounding doesn't leave a frame just short of it and
        // without physics.
        for (int i = 0; i < StepsAtOnce; ++i) runtime.Frame(time::PhysicsStep + 0.000001f);
    }
};

// The same cars built on Bullet alone. The members depend on their order: the world takes the
// addresses of those above it, and the vehicles point to bodies and rays.
struct BulletCars
{
    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    btDiscreteDynamicsWorld world{&dispatcher, &broadphase, &solver, &configuration};
    // Bullet takes half the size of a box.
    btBoxShape groundShape{{GroundSize.x / 2, GroundSize.y / 2, GroundSize.z / 2}};
    btBoxShape bodyShape{{BodySize.x / 2, BodySize.y / 2, BodySize.z / 2}};
    btDefaultVehicleRaycaster rays{&world};
    btRaycastVehicle::btVehicleTuning tuning;
    std::vector<std::unique_ptr<btRigidBody>> bodies;
    std::vector<std::unique_ptr<btRaycastVehicle>> vehicles;

    BulletCars()
    {
        world.setGravity({0, -9.81f, 0});
        Add(0, groundShape, {0, -0.5f, 0});
        for (int car = 0; car < Cars; ++car)
        {
            // A Bullet body has its origin in the middle of its shape, so the centre of the box is
            // added here and taken off again from the height of the wheels.
            const Vector3 place = PlaceOf(car) + BodyCenter;
            btRigidBody& body = Add(Mass, bodyShape, {place.x, place.y, place.z});
            // Bullet would otherwise put slow bodies to sleep, and sleeping cars cost next to
            // nothing.
            body.setActivationState(DISABLE_DEACTIVATION);
            btRaycastVehicle& vehicle = *vehicles.emplace_back(new btRaycastVehicle(tuning, &body, &rays));
            // Right is x, up is y and forward is z.
            vehicle.setCoordinateSystem(0, 1, 2);
            for (int i = 0; i < 4; ++i)
            {
                // 0.335 + 0.2 - 0.85 = -0.315 from the middle of the body, or 0.535 m above the
                // ground. With the spring at its rest length of 0.2 m the wheel just touches the
                // road.
                const Vector3 wheel = WheelPlace(i) + Vector3(0, Radius + Travel - BodyCenter.y, 0);
                btWheelInfo& info = vehicle.addWheel({wheel.x, wheel.y, wheel.z}, {0, -1, 0}, {-1, 0, 0}, Travel,
                                                     Radius, tuning, i < 2);
                // Bullet multiplies the force of the suspension by the mass of the car, so spring
                // and damper are divided by it: 25000 / 1300 is about 19.2.
                info.m_suspensionStiffness = Spring / Mass;
                info.m_wheelsDampingCompression = info.m_wheelsDampingRelaxation = Damper / Mass;
                vehicle.applyEngineForce(Force, i);
                vehicle.setSteeringValue(i < 2 ? glm::radians(Steer) : 0, i);
            }
            // From here on each step of the world updates the vehicle too; without it the wheels
            // would do nothing.
            world.addVehicle(&vehicle);
        }
    }
    ~BulletCars()
    {
        // The world keeps plain pointers, so vehicles and bodies have to leave it before their
        // owners delete them.
        for (auto& vehicle : vehicles) world.removeVehicle(vehicle.get());
        for (auto& body : bodies) world.removeRigidBody(body.get());
    }
    btRigidBody& Add(float mass, btCollisionShape& shape, const btVector3& place)
    {
        btVector3 inertia(0, 0, 0);
        // A mass of 0 makes a body static, as the ground is, and its inertia stays zero.
        if (mass > 0) shape.calculateLocalInertia(mass, inertia);
        btRigidBody& body = *bodies.emplace_back(new btRigidBody(mass, nullptr, &shape, inertia));
        // There is no motion state to give the place, so it is set here, before the world takes
        // the body in.
        body.setWorldTransform(btTransform(btQuaternion::getIdentity(), place));
        world.addRigidBody(&body);
        return body;
    }
    void Drive()
    {
        // With 0 substeps Bullet makes exactly one step of the given length, without collecting
        // time or interpolating.
        for (int i = 0; i < StepsAtOnce; ++i) world.stepSimulation(time::PhysicsStep, 0);
    }
};

}

static void Wheels(benchmark::State& state)
{
    OurCars ours;
    BulletCars theirs;
    Compare(
        state, 1.5, [&] { ours.Drive(); }, [&] { theirs.Drive(); });
    // Cars that don't move would make the comparison worthless, so one of each side must be faster
    // than 1 m/s at the end. The ground was added first, so the last body is a car.
    if (glm::length(FindObject("Car")->Get<RigidBody>()->Velocity()) < 1) state.SkipWithError("our cars stand still");
    if (theirs.bodies.back()->getLinearVelocity().length() < 1) state.SkipWithError("Bullet's cars stand still");
}
BENCHMARK(Wheels)->Unit(benchmark::kMillisecond)->Iterations(30);
