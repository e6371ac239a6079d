// What shows the way to a goal, as the camera sees it.

#include "engine/render/camera.h"
#include "engine/ui/group.h"
#include "guidance/sign_from_afar.h"
#include "support/running_level.h"
#include "traffic/people/move_forward.h"
#include "traffic/people/smart_pedestrian.h"
#include "vehicle/cameras/car_bounds.h"

using namespace engine;

namespace
{

class MarkersTest : public EngineTest
{
protected:
    MarkersTest()
    {
        eye.tag = "MainCamera";
        eye.Add<Camera>();
    }
    void LookFrom(Vector3 place, Vector3 target)
    {
        eye.SetPlace(place, LookRotation(target - place));
        Frames(2);
    }

    Object& eye = CreateObject("Eye");
};

}

TEST_F(MarkersTest, TheCompassStandsAboveTheCarInThePictureAndCanBeReadFromAllSides)
{
    Object &car = CreateObject("Car"), &goal = CreateObject("Goal");
    goal.SetPosition({40, 0, 90});
    CreateObject("Level").Add<RunningLevel>().currentParkingspot = goal;
    const Object& arrow = *Instantiate(*resources::Load<Object>("Goals/Compass"), &car).Find("Compass/Arrow");
    const Bounds body = BodyBounds(nullptr);
    for (const Vector3& from :
         {Vector3(0, 4.2f, -6.4f), Vector3(0, 3.7f, 3.4f), Vector3(0, 14, -6), Vector3(0, 7, -1), Vector3(9, 2.5f, 3)})
    {
        SCOPED_TRACE(fmt::format("from {} {} {}", from.x, from.y, from.z));
        LookFrom(from, {});
        const Vector3 sight = Normalized(arrow.Position() - from);
        EXPECT_GT(std::abs(glm::dot(arrow.Forward(), sight)), 0.7f) << "seen from its edge";
        const Camera& camera = *Camera::Main();
        for (const float end : {-1.0f, 1.0f})
            EXPECT_GT(camera.WorldToScreen(arrow.Position()).y,
                      camera.WorldToScreen(body.center + body.extents * Vector3(0, 1, end)).y);
    }
    LookFrom({-0.3f, 1.2f, 0.1f}, {-0.3f, 1.2f, 9});
    EXPECT_LT(glm::length(arrow.Position() * Vector3(1, 0, 1)), 0.5f) << "it hangs before the windscreen";
}

TEST_F(MarkersTest, ASignFromAfarGetsOutOfTheWay)
{
    const Object& sign = *Instantiate(*resources::Load<Object>("Goals/Flag")).Find("Sign");
    const auto& group = *sign.Get<engine::Group>();
    const auto size = [&](float distance) { // in the picture
        LookFrom({0, 3, -distance}, {});
        return sign.Scale().x / distance;
    };
    const float far = size(60), near = size(20);
    EXPECT_GT(near, far);
    EXPECT_EQ(group.opacity, 1);
    EXPECT_NEAR(size(12), near, near / 100);
    EXPECT_LT(group.opacity, 0.6f);
    size(7);
    EXPECT_EQ(group.opacity, 0);
}

TEST_F(MarkersTest, AFlagStandsAboveTheCarsBehindIt)
{
    Object& goal = Instantiate(*resources::Load<Object>("Goals/Checkpoint"), {0, 0, 0}, Vector3(0));
    const Object& sign = *goal.Find("CheckPoint/Sign");
    const auto height = [&](float eyes, float away) {
        LookFrom({0, eyes, -away}, {});
        return sign.Position().y;
    };
    for (const float away : {20.0f, 60.0f}) EXPECT_GT(height(4.2f, away) - 0.8f, 4.2f);
    EXPECT_NEAR(height(1.2f, 30), 2.6f, 0.01f) << "from a seat it is high enough";
}

TEST_F(MarkersTest, CoinsHideNeitherPeopleNorCars)
{
    LookFrom({0, 4, -20}, {});
    Object& coin = Instantiate(*resources::Load<Object>("Items/RoadCoin"));
    const float& opacity = coin.Find("Picture")->Get<engine::Group>()->opacity;
    Seconds(0.5f);
    EXPECT_EQ(opacity, 1);

    Object& group = CreateObject("Group");
    Object& way = CreateObject("Way", &group);
    for (const float x : {7.0f, -7.0f}) CreateObject("Point", &way).SetPosition({x, 0, 4});
    way.Add<WaypointsContainer>().overRoads = {0};
    Object& person = CreateObject("Person", &group);
    person.SetPosition({3.5f, 0, 4});
    person.Add<MoveForward>().speed = 1;
    person.Add<SmartPedestrian>().currentWaypoint = 1;
    Seconds(1);
    EXPECT_EQ(opacity, 1) << "beside it";
    for (int i = 0; i < 300 && opacity > 0.2f; ++i) Frames(1); // it looks before it goes
    EXPECT_LT(opacity, 0.2f);
    EXPECT_LT(std::abs(person.Position().x), 1.5f);
    group.Destroy();
    Seconds(0.5f);
    EXPECT_EQ(opacity, 1);

    Object& car = Instantiate(*resources::Load<Object>("Cars/TrafficSedan"), {0, 0, 3}, Vector3(0));
    car.Get<RigidBody>()->SetEnabled(true); // as near the player
    Seconds(0.5f);
    EXPECT_LT(opacity, 0.2f);
    car.SetPosition({0, 0, 20});
    Seconds(0.5f);
    EXPECT_EQ(opacity, 1);
}
