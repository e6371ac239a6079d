// What shows the way to a goal, as the camera sees it.

#include "engine/render/camera.h"
#include "engine/ui/group.h"
#include "guidance/sign_from_afar.h"
#include "support/running_level.h"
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
