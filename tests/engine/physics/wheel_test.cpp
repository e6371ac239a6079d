// Cars on their wheels. The numbers are those of a small family car.

#include "support/test_car.h"

using namespace engine;

namespace
{

class WheelTest : public EngineTest
{
protected:
    // The box is centred on its position, so the defaults put its top at -0.5 + 1 / 2 = 0.
    static Object& Ground(Vector3 position = {0, -0.5f, 0}, Vector3 size = {2000, 1, 2000}, Vector3 angles = {})
    {
        Object& object = CreateObject("Ground");
        object.SetPosition(position);
        object.SetAngles(angles);
        object.Add<BoxCollider>().size = size;
        return object;
    }
    void Steps(int count)
    {
        // Each frame is a trifle longer than a physics step, so that rounding cannot leave one
        // without its step.
        for (int i = 0; i < count; ++i) runtime->Frame(time::PhysicsStep + 0.000001f);
    }
    // The largest speed of the car within some seconds, in metres per second.
    float Fastest(const TestCar& car, float seconds)
    {
        float fastest = 0;
        // The game runs on while this measures, so later checks see the car that much later. A
        // peak between two frames goes unseen.
        for (float t = 0; t < seconds; t += FrameTime)
        {
            Frames(1);
            fastest = std::max(fastest, car.Speed());
        }
        return fastest;
    }
};

}

TEST_F(WheelTest, AStandingCarRestsOnItsSprings)
{
    Ground();
    for (float mass : {400, 1300, 6000})
    {
        TestCar car({0, 0.3f, 0}, mass);
        Seconds(6);
        EXPECT_NEAR(car.object.Position().y, 0, 0.005f) << mass;
        EXPECT_LT(Fastest(car, 1), 0.001f) << mass;
        EXPECT_TRUE(car.body.IsSleeping()) << mass;
        WheelHit hit;
        ASSERT_TRUE(car.wheels[0]->GetGroundHit(hit));
        // Four wheels share the weight: at 1300 kg each carries 1300 * 9.81 / 4 = 3188 N, give or
        // take 130.
        EXPECT_NEAR(hit.force, mass * 9.81f / 4, mass * 0.1f);
        EXPECT_NEAR(glm::distance(hit.point, {0.77f, 0, 1.29f}), 0, 0.01f);

        // It wakes when its engine pulls, and when the ground goes.
        car.Drive(200);
        Seconds(1);
        EXPECT_GT(car.object.Position().z, 0.05f) << mass;
        // The next car starts at the same place, so this one has to go first.
        car.object.SetActive(false);
    }
}

TEST_F(WheelTest, ASleepingCarNoticesThatItsGroundHasGone)
{
    Object& lift = Ground();
    TestCar car({0, 0, 0});
    Seconds(5);
    // A car still awake would fall anyway and the test would prove nothing, hence the ASSERT.
    ASSERT_TRUE(car.body.IsSleeping());
    // The top drops from 0 to -3.5 + 0.5 = -3, and the car must follow it down.
    lift.SetPosition({0, -3.5f, 0});
    Seconds(3);
    EXPECT_NEAR(car.object.Position().y, -3, 0.05f);
}

TEST_F(WheelTest, ABrakedCarNeitherCreepsNorTrembles)
{
    Ground({0, 0, 0}, {200, 1, 200}, {17, 0, 0}); // 30 %
    for (float heading : {0, 40, 90, 180})
    {
        TestCar car({heading / 2, 0.7f, 0});
        car.object.SetAngles({0, heading, 0});
        car.Brake(1500);
        Seconds(4);
        const Vector3 place = car.object.Position();
        EXPECT_LT(Fastest(car, 1), 0.002f) << heading;
        // A sleeping body would keep its place by itself. Once woken, it has to be held by brakes
        // and tyres until it falls asleep anew.
        car.body.WakeUp();
        Seconds(20);
        EXPECT_LT(glm::distance(car.object.Position(), place), 0.003f) << heading;

        car.Brake(0); // asleep by now
        Seconds(1);
        EXPECT_EQ(car.Speed() > 0.5f, heading != 90) << heading; // across the slope, tyres hold without brakes
        car.object.SetActive(false);
    }
}

TEST_F(WheelTest, TorqueMovesTheCarAsFarAsItsTyresGrip)
{
    Ground();
    TestCar car({0, 0, 0});
    car.Drive(300);
    Seconds(5);
    // Wheels of 20 kg weigh in with half of that at their rims.
    const float expected = 4 * 300 / TestCar::Radius / (1300 + 4 * 10) * 5;
    EXPECT_NEAR(car.Speed(), expected, expected * 0.03f);
    EXPECT_NEAR(car.wheels[0]->Rpm(), car.Speed() / TestCar::Radius * 60 / 6.283f, 10);
    WheelHit hit;
    ASSERT_TRUE(car.wheels[2]->GetGroundHit(hit));
    EXPECT_GT(hit.forwardSlip, 0);
    EXPECT_LT(hit.forwardSlip, 0.4f);

    // Locked wheels slide to a halt with the grip of the asymptote: v² / 2μg.
    car.Drive(0);
    car.Brake(5000);
    // Both are read before time runs on, so they belong to the start of the braking. From 10 m/s
    // the slide would take 100 / 9.81 = 10.2 m.
    const float speed = car.Speed(), from = car.object.Position().z;
    Seconds(6);
    EXPECT_NEAR(car.object.Position().z - from, speed * speed / (2 * 0.5f * 9.81f), 3);
    EXPECT_LT(car.Speed(), 0.001f);

    // On ice the wheels spin, and the car hardly moves.
    car.Brake(0);
    for (auto* wheel : car.wheels) wheel->forwardFriction.stiffness = 0.05f;
    // Spinning tyres with a twentieth of the sliding grip push the car to about 0.05 * 0.5 * 9.81
    // * 2 = 0.49 m/s in two seconds, below the limit of 1.
    car.Drive(300);
    Seconds(2);
    EXPECT_LT(car.Speed(), 1);
    EXPECT_GT(car.wheels[0]->Rpm(), 1000);
}

TEST_F(WheelTest, FullLockTurnsTheCarAndDoesNotRollIt)
{
    Ground();
    for (float speed : {5, 15, 40})
    {
        TestCar car({0, 0, 0});
        Seconds(1);
        car.body.SetVelocity({0, 0, speed});
        car.Steer(25);
        for (int i = 0; i < 100; ++i)
        {
            Frames(2);
            // 0.95 is a lean of about 18 degrees; the ASSERT ends the test at the first frame
            // beyond it.
            ASSERT_GT(car.object.Up().y, 0.95f) << speed;
        }
        EXPECT_GT(car.object.Position().x, 3) << speed; // to the right
        car.object.SetActive(false);
    }
}

TEST_F(WheelTest, KerbsAndJumpsLeaveTheCarInOnePiece)
{
    Ground();
    Ground({0, 0, 60}, {200, 0.3f, 90});                // a kerb of 15 cm at z 15
    // Seen along +z, the ramp rises from below the kerb's top to about 1.3 m and then breaks off,
    // so a car that climbs it has to jump.
    Ground({0, 0.2f, 60}, {200, 0.6f, 8}, {-12, 0, 0}); // with a ramp on it
    for (float speed : {3, 10, 25})
        for (float heading : {0, 60})
        {
            TestCar car({0, 0, 10});
            car.object.SetAngles({0, heading, 0});
            Seconds(1);
            car.body.SetVelocity(car.object.Forward() * speed);
            car.Drive(100);
            for (int i = 0; i < 600; ++i)
            {
                Frames(1);
                ASSERT_LT(car.Speed(), 45) << speed << " " << heading;
                ASSERT_LT(std::abs(car.body.Velocity().y), 12) << speed << " " << heading;
                ASSERT_GT(car.object.Up().y, 0.7f) << speed << " " << heading;
            }
            EXPECT_GT(car.object.Position().z, 16) << speed << " " << heading;
            car.object.SetActive(false);
        }
}

TEST_F(WheelTest, NoSettingMakesTheCarSwingUp)
{
    Ground();
    struct Case
    {
        const char* what;
        float spring, damper, mass, stiffness;
    };
    // A damper of 1e6 under a quarter of 1300 kg eats up a speed in about 325 / 1e6 = 0.0003 s,
    // far less than a usual physics step. A plain explicit step would overshoot there and swing
    // ever wider.
    for (const Case& c : {Case{"hard springs", 2e6f, 0, 20, 1}, Case{"hard dampers", 25000, 1e6f, 20, 1},
                          Case{"soft springs", 500, 500, 20, 1}, Case{"light wheels", 25000, 3000, 0.01f, 1},
                          Case{"sticky tyres", 25000, 3000, 20, 10000}, Case{"heavy wheels", 25000, 3000, 5000, 1}})
    {
        TestCar car({0, 0.5f, 0});
        for (auto* wheel : car.wheels)
        {
            wheel->spring = c.spring;
            wheel->damper = c.damper;
            wheel->mass = c.mass;
            wheel->forwardFriction.stiffness = wheel->sidewaysFriction.stiffness = c.stiffness;
        }
        car.Steer(20);
        car.Drive(500);
        EXPECT_LT(Fastest(car, 3), 20) << c.what;
        car.Drive(0);
        car.Brake(3000);
        Seconds(12);
        EXPECT_LT(car.Speed(), 0.02f) << c.what;
        EXPECT_TRUE(car.StandsOnItsWheels()) << c.what;
        car.object.SetActive(false);
    }
}

TEST_F(WheelTest, WheelsShowWhereTheirModelsBelong)
{
    TestCar car({0, 20, 0});
    WheelCollider& wheel = *car.wheels[0];
    Vector3 position;
    Quaternion rotation;
    Steps(1);
    EXPECT_FALSE(wheel.IsGrounded());
    wheel.GetWorldPose(position, rotation);
    EXPECT_NEAR(wheel.Owner().Position().y - position.y, TestCar::Travel, 0.001f); // it hangs
    Ground({0, car.object.Position().y - 0.5f, 0});
    car.Steer(30);
    Seconds(4);
    wheel.GetWorldPose(position, rotation);
    EXPECT_NEAR(position.y - car.object.Position().y, TestCar::Radius, 0.01f);
    // The axle keeps its direction as the wheel rolls, so comparing the Right axes shows the
    // steering alone.
    EXPECT_NEAR(Angle(rotation * Right, AngleAxis(30, Up) * Right), 0, 0.5f);

    // A quarter turn of the wheel: what looked forward looks down.
    car.Steer(0);
    const float from = car.object.Position().z;
    wheel.GetWorldPose(position, rotation);
    // Taken from the pose and not from Up itself, since the wheel may have rolled while the car
    // settled.
    const Vector3 mark = rotation * Up;
    car.body.SetVelocity({0, 0, 1});
    while (car.object.Position().z - from < TestCar::Radius * glm::half_pi<float>()) Steps(1);
    wheel.GetWorldPose(position, rotation);
    EXPECT_NEAR(SignedAngle(mark, rotation * Up, Right), 90, 10);
}

TEST_F(WheelTest, WheelsRollOverWhatCarriesThemAndNotOverWhatGivesWay)
{
    Ground();
    // A ferry: the car rides along without rolling.
    Object& ferry = Ground({0, 1, 0}, {10, 1, 20});
    auto& hull = ferry.Add<RigidBody>();
    hull.isKinematic = true;
    TestCar car({0, 1.5f, 0});
    car.Brake(1000);
    Seconds(1);
    for (int i = 0; i < 100; ++i)
    {
        // Step i moves the ferry by 0.002 * i, so it gathers speed and comes to 0.002 * 4950 = 9.9
        // m. It goes across the car's heading, so the sideways grip has to take the car along.
        hull.MovePosition(ferry.Position() + Vector3(0.002f * i, 0, 0));
        Steps(1);
    }
    EXPECT_GT(ferry.Position().x, 9);
    EXPECT_NEAR(car.object.Position().x, ferry.Position().x, 0.25f);
    EXPECT_NEAR(car.object.Position().y, 1.5f, 0.02f);
    car.object.SetActive(false);

    TestCar other({50, 0, 0});
    Object& cone = CreateObject("Cone");
    cone.SetPosition({50.77f, 0.2f, 1.29f}); // below a wheel
    cone.Add<BoxCollider>().size = {0.3f, 0.4f, 0.3f};
    // With a body of its own the cone can be pushed away, so it must not lift the wheel as a kerb
    // would.
    cone.Add<RigidBody>().mass = 2;
    Steps(3);
    EXPECT_NEAR(other.object.Position().y, 0, 0.02f);
}

TEST_F(WheelTest, AWheelRollsOverTheEdgeOfAKerb)
{
    Ground();
    Ground({0, 0, 50}, {200, 0.3f, 80}); // 15 cm high, from z 10 on
    TestCar car({0, 0, 7.5f});
    Seconds(2);
    float before = TestCar::Radius;
    while (car.object.Position().z < 11)
    {
        // The speed ahead is renewed at each step so that the kerb cannot stop the car; the
        // vertical one is kept, so that the springs can do their work.
        car.body.SetVelocity({0, car.body.Velocity().y, 1});
        Steps(1);
        Vector3 place;
        Quaternion rotation;
        car.wheels[0]->GetWorldPose(place, rotation);
        const float edge = std::max(10 - place.z, 0.0f), radius = TestCar::Radius;
        // While the wheel's centre is short of the edge, its rim rests on the corner, and
        // Pythagoras gives the height. For a radius of 0.3 and a distance of 0.18 that is 0.15 +
        // 0.24 = 0.39.
        const float expected = edge < radius ? 0.15f + std::sqrt(radius * radius - edge * edge) : 0;
        EXPECT_NEAR(place.y, std::max(expected, radius), 0.04f) << place.z; // a step later
        // A wheel that felt only what is straight below it would leap 15 cm in one step here.
        EXPECT_NEAR(place.y, before, 0.04f) << place.z;
        before = place.y;
    }
    EXPECT_NEAR(before, 0.15f + TestCar::Radius, 0.01f);
}
