#include "engine/app/screen.h"
#include "engine/cameras/camera_brain.h"
#include "engine/cameras/free_look_camera.h"
#include "engine/cameras/target_group.h"
#include "engine/input/input.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/camera.h"
#include "support/engine_test.h"
#include "support/near.h"

using namespace engine;

namespace
{

class VirtualCameraTest : public EngineTest
{
protected:
    template <class T = VirtualCamera>
    T& AddCamera(Vector3 offset, int priority = 10)
    {
        T& camera = CreateObject("View").Add<T>();
        camera.follow = &car;
        camera.lookAt = &car;
        camera.offset = offset;
        camera.priority = priority;
        return camera;
    }

    void AddCameraInCarPark(Vector3 offset)
    {
        VirtualCamera& view = AddCamera(offset);
        view.comesNearer = true;
        view.foresight = 0.35f;
        for (const float height : {-0.1f, 3.2f}) // of the floor, and of the ceiling
        {
            auto& deck = CreateObject("Deck").Add<BoxCollider>();
            deck.size = {60, 0.2f, 60};
            deck.Owner().SetPosition({0, height, 0});
        }
    }

    Object& car = CreateObject("Car");
    Object& eye = CreateObject("Camera");
    Camera& camera = eye.Add<Camera>();
    CameraBrain& brain = eye.Add<CameraBrain>();
};

}

TEST_F(VirtualCameraTest, StandsByTheCarWithoutItsTilt)
{
    VirtualCamera& view = AddCamera({0, 2, -6});
    view.fieldOfView = 45;
    view.farDistance = 300;
    car.SetPlace({100, 0, 0}, FromEuler({20, 90, 10})); // drives towards +x, uphill and leaning
    Frames(1);
    ExpectNear(eye.Position(), {94, 2, 0});
    ExpectNear(eye.Forward(), Normalized({6, -2, 0}));
    EXPECT_EQ(camera.fieldOfView, 45);
    EXPECT_EQ(camera.farDistance, 300);
    screen::SetSize(400, 800);
    Frames(1);
    EXPECT_NEAR(camera.fieldOfView, 67, 0.1f); // not as narrow as its window

    view.heading = 90;
    Frames(1);
    ExpectNear(eye.Position(), {100, 2, 6});

    // The driver's eyes: what they stand on, they look along.
    view.offset = {0, 0, 0};
    view.frame = VirtualCamera::Frame::Object;
    Frames(1);
    ExpectNear(eye.Position(), car.Position());
    ExpectNear(eye.Forward(), car.Forward());
    ExpectNear(eye.Up(), car.Up());
}

TEST_F(VirtualCameraTest, LagsBehindADrivenCarAndJumpsWithAMovedOne)
{
    VirtualCamera& view = AddCamera({0, 2, -6});
    view.damping = {0, 0, 1};
    Frames(1);
    for (int i = 0; i < 100; ++i)
    {
        car.SetPosition(car.Position() + Vector3(0, 0, 0.4f)); // 20 metres a second
        Frames(1);
    }
    const float lag = car.Position().z - 6 - eye.Position().z;
    EXPECT_NEAR(lag, 20 / 4.6f, 0.3f);
    Seconds(2);
    ExpectNear(eye.Position(), car.Position() + Vector3(0, 2, -6));

    car.SetPosition({500, 0, 0});
    Frames(1);
    ExpectNear(eye.Position(), {500, 2, -6});
}

TEST_F(VirtualCameraTest, MovesAsEvenlyAsTheCarHoweverUnevenlyFramesCome)
{
    VirtualCamera& view = AddCamera({0, 2, -6});
    view.damping = {0.2f, 0.2f, 0.4f};
    view.turnDamping = 0.3f;
    auto& body = car.Add<RigidBody>();
    body.useGravity = false;
    body.SetVelocity({0, 0, 20});
    for (int i = 0; i < 400; ++i)
    {
        const float delta = i % 7 == 3 ? 1 / 30.0f : 1 / 60.0f; // physics steps come when they will
        const Vector3 before = eye.Position();
        runtime->Frame(delta);
        if (i < 100) continue; // catching up
        EXPECT_NEAR((eye.Position().z - before.z) / delta, 20, 0.05f);
    }
}

TEST_F(VirtualCameraTest, LooksIntoTheBendAndTiltsWithTheRoad)
{
    VirtualCamera& view = AddCamera({0, 2, -6});
    view.frame = VirtualCamera::Frame::Slope;
    view.foresight = 0.3f;
    for (int i = 0; i < 100; ++i)
    {
        car.SetAngles({-10, i * 0.4f, 0}); // uphill, and 20 degrees a second to the right
        Frames(1);
    }
    const Vector3 angles = eye.Angles();
    EXPECT_NEAR(DeltaAngle(car.Angles().y, angles.y), 6, 0.3f);
    EXPECT_NEAR(DeltaAngle(0, angles.x), glm::degrees(std::atan(2 / 6.0f)) - 10, 0.5f);
}

TEST_F(VirtualCameraTest, ComesInFrontOfAWallButNotOfAPost)
{
    VirtualCamera& view = AddCamera({0, 2, -6});
    view.comesNearer = true;
    car.Add<BoxCollider>().size = {2, 3, 4}; // its own body does not count
    auto& obstacle = CreateObject("Obstacle").Add<BoxCollider>();
    obstacle.Owner().SetPosition({0, 0, -5});
    obstacle.size = {0.3f, 8, 0.3f};
    Seconds(1);
    ExpectNear(eye.Position(), {0, 2, -6});

    obstacle.size = {10, 8, 0.3f};
    Seconds(1);
    EXPECT_GT(eye.Position().z, -4.7f);
    EXPECT_LT(eye.Position().z, -2);
    EXPECT_NEAR(eye.Position().y, 2, 0.01f);

    obstacle.SetEnabled(false);
    Seconds(3);
    ExpectNear(eye.Position(), {0, 2, -6});
}

TEST_F(VirtualCameraTest, StaysWhereItIsWhenALorryDrivesUpFromBehind)
{
    AddCamera({0, 4, -6}).comesNearer = true;
    auto& lorry = CreateObject("Lorry").Add<BoxCollider>();
    lorry.size = {2.5f, 4.4f, 16};
    lorry.Owner().Add<RigidBody>().isKinematic = true;
    for (float z = -20; z < -11; z += 0.1f)
    {
        lorry.Owner().SetPosition({0, 2.2f, z});
        Frames(1);
        ExpectNear(eye.Position(), {0, 4, -6});
    }
}

TEST_F(VirtualCameraTest, IsNeverInAWallNorAboveACeiling)
{
    VirtualCamera& view = AddCamera({0, 4, -6});
    view.comesNearer = true;
    car.Add<BoxCollider>().size = {2, 3, 4};
    auto& wall = CreateObject("Wall").Add<BoxCollider>();
    wall.size = {20, 20, 1};
    for (float z = -12; z < -2.6f; z += 0.1f) // the car backs up to it, 5 metres a second
    {
        wall.Owner().SetPosition({0, 0, z - 0.5f});
        Frames(1);
        EXPECT_GT(eye.Position().z, z + 0.3f) << z; // or its picture would begin behind the surface
    }
    wall.size = {20, 20, 3};
    for (float corner = 1; corner > -1; corner -= 0.05f) // a corner comes from the right, to where the camera is
    {
        wall.Owner().SetPosition({corner + 10, 0, -6});
        Frames(1);
        EXPECT_TRUE(eye.Position().x < corner - 0.3f || eye.Position().z > -4.2f) << corner;
    }
    wall.Owner().SetPosition({0, 3.5f, 0}); // and into a garage
    wall.size = {20, 1, 20};
    Seconds(1);
    EXPECT_LT(eye.Position().y, 3);
    wall.Owner().SetPosition({0, 4.7f, 0}); // into a tunnel, which is hardly too low
    auto& road = CreateObject("Road").Add<BoxCollider>();
    road.size = {20, 0.2f, 20};
    Seconds(5);
    EXPECT_LT(eye.Position().y, 4);
    EXPECT_LT(eye.Position().z, -5.9f);
    wall.Owner().SetPosition({0, 3.7f, 9}); // the edge of a car park's upper floor would hide the way ahead
    Seconds(1);
    EXPECT_LT(eye.Position().y, 2.8f);
    EXPECT_LT(eye.Position().z, -5.9f);
    wall.Owner().SetPosition({0, 3.7f, -11}); // the car comes out on the other side, the camera is still below
    Seconds(1);
    EXPECT_LT(eye.Position().z, -5.9f);
}

// A coach of the player, whose camera is as far away as any.
TEST_F(VirtualCameraTest, StaysBehindTheCarOnARampBelowAnother)
{
    VirtualCamera& view = AddCamera({0, 7, -9});
    view.comesNearer = true;
    view.frame = VirtualCamera::Frame::Slope;
    view.overhang = 4;
    view.rise = 3;
    for (const float slope : {-6, 6}) // degrees; up, and down
    {
        const Quaternion tilt = AngleAxis(slope, Right);
        for (const float height : {-0.1f, 3.2f}) // of the road, and of the next one, whose parapet is a wall
            for (const float aside : {0, 3})
            {
                auto& deck = CreateObject("Deck").Add<BoxCollider>();
                deck.size = aside > 0 ? Vector3(0.2f, 2, 60) : Vector3(6, 0.2f, 60);
                deck.Owner().SetPlace(tilt * Vector3(aside, height, 0), tilt);
            }
        car.SetPlace(tilt * Vector3(0, 0, -15), tilt);
        Vector3 last = eye.Position();
        for (float z = -15; z < 15; z += 0.07f)
        {
            car.SetPosition(tilt * Vector3(0, 0, z));
            Frames(1);
            const Vector3 seen = glm::conjugate(tilt) * (eye.Position() - car.Position());
            if (z > -8) EXPECT_LT(seen.z, -8) << slope << " at " << z;
            if (z > -8) EXPECT_NEAR(glm::distance(eye.Position(), last), 0.07f, 0.05f) << slope << " at " << z;
            last = eye.Position();
        }
        for (Object* deck = FindObject("/Deck"); deck; deck = FindObject("/Deck")) deck->Destroy(), Frames(1);
    }
}

TEST_F(VirtualCameraTest, StaysOnTheWayOfACarThatTurnsAwayFromAWallInACarPark)
{
    AddCameraInCarPark({0, 7, -9});
    auto& wall = CreateObject("Wall").Add<BoxCollider>();
    wall.size = {60, 8, 0.2f};
    wall.Owner().SetPosition({0, 0, -2.5f});
    constexpr float Step = 0.06f, Radius = 3; // metres
    Vector3 place(-15, 0, 0), last = place;
    for (float way = 0; way < 25; way += Step)
    {
        const float heading = 90 - Clamp(glm::degrees((way - 12) / Radius), 0.0f, 90.0f);
        car.SetPlace(place += AngleAxis(heading, Up) * Forward * Step, AngleAxis(heading, Up));
        Frames(1);
        if (way > 6) EXPECT_GT(glm::distance(eye.Position(), place), 8.5f) << way;
        if (way > 6) EXPECT_LT(glm::distance(eye.Position(), last), 0.2f) << way;
        last = eye.Position();
    }
    for (float way = 0; way < 3; way += Step / 2) // and back a little, to get round the next pillar
    {
        car.SetPosition(place -= Forward * Step / 2.0f);
        Frames(1);
        EXPECT_LT(glm::distance(eye.Position(), last), 0.2f) << way;
        last = eye.Position();
    }
}

TEST_F(VirtualCameraTest, StaysBehindACarThatBacksOutOfItsPlaceBelowACeiling)
{
    AddCameraInCarPark({0, 4, -6});
    Seconds(1);
    constexpr float Step = 0.04f, Radius = 5; // metres
    for (float way = 0; way < 8; way += Step)
    {
        const Quaternion heading = AngleAxis(-glm::degrees(way / Radius), Up);
        car.SetPlace(car.Position() - heading * Forward * Step, heading);
        Frames(1);
    }
    EXPECT_GT(glm::dot(eye.Forward() * Vector3(1, 0, 1), car.Forward()),
              0.99f * glm::length(Vector2(eye.Forward().x, eye.Forward().z)));
    EXPECT_LT(std::abs(car.ToLocal(eye.Position()).x), 1);
}

TEST_F(VirtualCameraTest, StaysAboveARoadThatComesDownFromBehind)
{
    AddCamera({0, 4, -12}).comesNearer = true;
    for (const float height : {1.5f, 2.5f})
    {
        auto& road = CreateObject("Road").Add<BoxCollider>();
        road.size = {20, 0.2f, 8};
        road.Owner().SetPosition({0, height, -13});
        Seconds(2);
        ExpectNear(eye.Position(), {0, 4, -12});
        road.Owner().Destroy();
    }
}

TEST_F(VirtualCameraTest, KeepsAsFarFromWallsAsTheirBalconiesReach)
{
    VirtualCamera& view = AddCamera({0, 4, -6});
    view.comesNearer = true;
    view.overhang = 2;
    view.rise = 3;
    auto& right = CreateObject("House").Add<BoxCollider>();
    right.size = {10, 20, 40};
    right.Owner().SetPosition({6, 0, 0}); // its wall is a metre beside the car
    Seconds(1);
    ExpectNear(eye.Position(), {-1, 4, -6});
    auto& left = CreateObject("House").Add<BoxCollider>();
    left.size = right.size;
    left.Owner().SetPosition({-6.5f, 0, 0});
    Seconds(2);
    ExpectNear(eye.Position(), {-0.25f, 4, -6}); // the middle of an alley

    left.Owner().SetPosition({0, 0, -23}); // now one stands right behind the car, and none beside it
    right.Owner().SetPosition({50, 0, 0});
    Seconds(3);
    EXPECT_GT(eye.Position().z, -2.1f);
    EXPECT_GT(eye.Position().y, 5.9f);

    left.Owner().SetPosition({0, 0, -4}); // a pillar of a large building
    left.size = {0.4f, 20, 0.4f};
    Seconds(3);
    EXPECT_GT(eye.Position().z, -3.8f);
}

TEST_F(VirtualCameraTest, NeverTurnsRoundForWhatIsBehindACarThatBacksUpToAWall)
{
    VirtualCamera& view = AddCamera({0, 10, -12});
    view.lookOffset = {0, 0, -3};
    view.comesNearer = true;
    view.rise = 3;
    auto& wall = CreateObject("Wall").Add<BoxCollider>();
    wall.size = {40, 40, 1};
    for (float z = -16; z < -2.6f; z += 0.1f)
    {
        wall.Owner().SetPosition({0, 0, z - 0.5f});
        Frames(1);
        EXPECT_GT(eye.Up().z, 0) << z;
    }
    Seconds(2);
    EXPECT_GT(eye.Up().z, 0);
}

TEST_F(VirtualCameraTest, GlidesToTheHighestPriorityAroundTheCar)
{
    VirtualCamera& behind = AddCamera({0, 2, -6}, 21);
    VirtualCamera& ahead = AddCamera({0, 2, 6}, 20);
    Frames(2);
    EXPECT_FALSE(brain.IsBlending());
    EXPECT_TRUE(brain.IsLive(behind) && !brain.IsLive(ahead));
    ExpectNear(eye.Position(), {0, 2, -6});

    ahead.priority = 22;
    time::Hold(car, 0); // the player changes the view while the game stands still
    for (int i = 0; i < 49; ++i)
    {
        Frames(1);
        EXPECT_GT(glm::distance(eye.Position(), car.Position()), 6); // never through the car
        EXPECT_TRUE(brain.IsBlending() && brain.IsLive(behind) && brain.IsLive(ahead));
    }
    Frames(3);
    EXPECT_FALSE(brain.IsBlending() || brain.IsLive(behind));
    ExpectNear(eye.Position(), {0, 2, 6});

    // Switched off and on in place of priorities, changed again on the way, and the old one destroyed.
    ahead.SetEnabled(false);
    Seconds(0.5f);
    const Vector3 halfway = eye.Position();
    VirtualCamera& top = AddCamera({0, 20, -1}, 30);
    Frames(1);
    ExpectNear(eye.Position(), halfway, 0.7f);
    Destroy(&ahead.Owner());
    Seconds(1.1f);
    EXPECT_EQ(brain.Shown(), &top);
    ExpectNear(eye.Position(), {0, 20, -1});
}

TEST_F(VirtualCameraTest, APlayerTurnsTheFreeLook)
{
    auto& view = AddCamera<FreeLookCamera>({0, 0, -8});
    view.pitch = 0;
    view.minPitch = 0;
    Frames(1);
    ExpectNear(eye.Position(), {0, 0, -8});

    const float across = 90 / view.speed / 54 * 720; // pixels for a quarter turn
    input::SendTouch(1, input::Phase::Began, {100, 100});
    Frames(1);
    input::SendTouch(1, input::Phase::Moved, {100 + across, 100});
    Frames(1);
    ExpectNear(eye.Position(), {-8, 0, 0});
    input::SendTouch(1, input::Phase::Moved, {100 + across, -5000});
    Frames(1);
    EXPECT_EQ(view.pitch, view.maxPitch);
    EXPECT_NEAR(glm::length(eye.Position()), 8, 0.01f);
}

TEST_F(VirtualCameraTest, LooksAtTheMiddleOfAGroup)
{
    auto& group = CreateObject("Wheels").Add<TargetGroup>();
    Object& left = CreateObject("Left");
    left.SetPosition({-4, 0, 0});
    group.Add(left, 3);
    group.Add(car);
    Frames(1);
    ExpectNear(group.Owner().Position(), {-3, 0, 0});
    Destroy(&left);
    Frames(2);
    ExpectNear(group.Owner().Position(), car.Position());
}
