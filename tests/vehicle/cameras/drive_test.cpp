// The views of a drive through the street, as a player sees them.

#include "engine/render/camera.h"
#include "support/engine_test.h"
#include "vehicle/cameras/cinematic_camera.h"
#include "vehicle/cameras/my_car_camera.h"
#include "vehicle/characters/car_seats.h"
#include "vehicle/driving/my_car_control.h"

class DriveTest : public EngineTest
{
protected:
    DriveTest()
    {
        scenes::Load("Street");
        Frames(2);
        car = FindComponent<MyCarControl>();
        eye = &Camera::Main()->Owner();
    }
    void Picture() { runtime->Frame(1 / 60.0f); }

    MyCarControl* car;
    Object* eye;
};

TEST_F(DriveTest, ThePictureMovesEvenlyFromOneToTheNext)
{
    car->CarAccelForward(1);
    for (int i = 0; i < 240; ++i) Picture();
    Vector3 last = eye->Position(), lastStep(0);
    for (int i = 0; i < 240; ++i)
    {
        const Vector3 forward = eye->Forward();
        Picture();
        const Vector3 step = eye->Position() - last;
        if (i > 0)
        {
            EXPECT_NEAR(step.z, lastStep.z, 0.003f); // of 0.4 metres
            EXPECT_NEAR(step.y, lastStep.y, 0.0005f);
            EXPECT_LT(glm::distance(forward, eye->Forward()), 0.0003f);
        }
        lastStep = step;
        last = eye->Position();
    }
}

TEST_F(DriveTest, TheSeatHasAMirrorWhichCostsNothingElsewhere)
{
    auto mirrors = [] {
        return std::ranges::count_if(FindComponents<Camera>(), [](const Camera* one) { return one->target; });
    };
    auto& views = *MyCarCamera::Instance();
    EXPECT_EQ(mirrors(), 0);
    views.BackCam();
    Seconds(2);
    EXPECT_EQ(views.CurrentCarView(), CarViews::INTERIOR);
    EXPECT_EQ(mirrors(), 1);
    const Vector3 eyes = car->Owner().ToLocal(eye->Position());
    const Vector3 mirror = car->Owner().Find("RearViewMirror(Clone)")->LocalPosition();
    EXPECT_TRUE(std::abs(mirror.x) < 0.01f && mirror.y > eyes.y && mirror.z > eyes.z + 0.2f)
        << "it hangs in the windscreen";
    EXPECT_LT(std::abs(eyes.x), 0.6f); // within the car
    EXPECT_GT(eyes.y, 1);
    EXPECT_GT(glm::dot(eye->Forward(), car->Owner().Forward()), 0.98f);
    views.BackCam();
    Seconds(1);
    EXPECT_EQ(mirrors(), 0);
}

TEST_F(DriveTest, ThePictureNeverGlidesThroughTheCar)
{
    auto& views = *MyCarCamera::Instance();
    Seconds(1);
    // How far the picture still is from where it will be, as soon as the view has been changed.
    const auto wayLeftTo = [&](CarViews view) {
        views.ChangeCamera(view, false);
        Frames(2);
        const Vector3 first = eye->Position();
        Seconds(2);
        return glm::distance(first, eye->Position());
    };
    using enum CarViews;
    for (const CarViews view : {INTERIOR, BONET, DEFAULT, BONET, INTERIOR, TOP})
        EXPECT_LT(wayLeftTo(view), 0.05f) << EnumName(view);
    EXPECT_GT(wayLeftTo(DEFAULT), 1) << "outside it glides";
}

TEST_F(DriveTest, NobodySeesHisOwnHeadFromWithin)
{
    car->Get<CarSeats>()->SeatDriver();
    car->CarAccelForward(1);
    Seconds(1);
    const Object& head = *car->Owner().Find("Person(Clone)/Hips/Chest/Head");
    for (const CarViews view : {CarViews::INTERIOR, CarViews::DEFAULT})
    {
        MyCarCamera::Instance()->ChangeCamera(view, false);
        for (int i = 0; i < 100; ++i) // from the first picture on, and however fast he drives
        {
            runtime->Frame(0.05f);
            ASSERT_EQ(head.IsActive(), view == CarViews::DEFAULT) << i << " at " << car->speed;
        }
    }
}

TEST_F(DriveTest, AFilmGoesAroundTheCarAndEndsBehindIt)
{
    Instantiate(*resources::Load<Object>("CarCameraSetup_Cinematic"));
    Seconds(0.5f);
    const Vector3 behind = eye->Position();
    CarCameraSystem_Cenimatic::Instance()->Play();
    Seconds(1);
    EXPECT_GT(car->Owner().ToLocal(eye->Position()).z, 3); // before it
    Seconds(1.5f);
    EXPECT_GT(std::abs(car->Owner().ToLocal(eye->Position()).x), 3); // beside it
    Seconds(7);
    EXPECT_LT(glm::distance(eye->Position(), behind), 0.1f);
}
