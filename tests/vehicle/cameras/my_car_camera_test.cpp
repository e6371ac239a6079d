#include "vehicle/cameras/my_car_camera.h"

#include "core/state/run.h"
#include "engine/render/camera.h"
#include "engine/storage/preferences.h"
#include "support/engine_test.h"
#include "vehicle/driving/my_car_control.h"
#include "vehicle/looks/cars.h"

using enum CarViews;

namespace
{

class MyCarCameraTest : public EngineTest
{
protected:
    MyCarCameraTest()
    {
        KRVGameConstants::QLevel = 2;
        eye.Add<Camera>();
    }

    MyCarCamera& AddViews(std::initializer_list<CarViews> list)
    {
        Object& set = CreateObject("Set");
        auto& views = set.Add<MyCarCamera>();
        for (CarViews view : list)
            views.MyGameCameras.push_back({view, CreateObject(std::string(EnumName(view)), &set).Add<VirtualCamera>()});
        Frames(1);
        return views;
    }
    std::string Shown() { return brain.Shown() ? brain.Shown()->Owner().name : ""; }

    Object& car = CreateObject("Car");
    MyCarControl& control = car.Add<MyCarControl>();
    Cars& rig = car.Add<Cars>();
    Object& eye = CreateObject("Camera");
    CameraBrain& brain = eye.Add<CameraBrain>();
};

}

TEST_F(MyCarCameraTest, ButtonsStepThroughTheViewsThatTheSetHas)
{
    struct Case
    {
        bool hasSeat; // the car has a place for the camera inside
        std::initializer_list<CarViews> views;
        std::vector<CarViews> back; // what the first button leads to, time after time
    };
    for (const Case& each :
         {Case{true, {DEFAULT, INTERIOR, BONET, REAR, TOP}, {INTERIOR, BONET, DEFAULT}},
          Case{false, {DEFAULT, INTERIOR, BONET, REAR, TOP}, {BONET, DEFAULT}},
          Case{true, {DEFAULT, BONET, TOP}, {BONET, DEFAULT}}, Case{true, {DEFAULT, REAR, TOP}, {REAR, DEFAULT}}})
    {
        rig.interiorPoint = each.hasSeat ? &car : nullptr;
        MyCarCamera& views = AddViews(each.views);
        for (CarViews view : each.back)
        {
            views.BackCam();
            EXPECT_EQ(views.CurrentCarView(), view);
            Frames(1);
            EXPECT_EQ(Shown(), EnumName(view));
        }
        Destroy(&views.Owner());
        Frames(1);
    }
    MyCarCamera& views = AddViews({DEFAULT, INTERIOR, REAR, TOP});
    views.NormalCam();
    EXPECT_EQ(views.CurrentCarView(), REAR);
    for (CarViews view : {REAR, TOP, INTERIOR})
    {
        views.ChangeCamera(view, false);
        views.NormalCam();
        EXPECT_EQ(views.CurrentCarView(), DEFAULT);
    }
}

TEST_F(MyCarCameraTest, AHillIsToldAndChangesNoView)
{
    const MyCarCamera& views = AddViews({DEFAULT, INCLINED, TOP});
    log::Capture log;
    for (const int climbs : {1, 0}) control.OnInclinationChanged(climbs);
    EXPECT_TRUE(log.Contains("Vehicle is inclined"));
    EXPECT_TRUE(log.Contains("Vehicle is normal"));
    EXPECT_EQ(views.CurrentCarView(), DEFAULT);
}

TEST_F(MyCarCameraTest, AViewThatCannotBeUsedGivesWayToTheFirstThatCan)
{
    MyCarCamera& views = AddViews({ATTACHED, BONET, INTERIOR});
    views.MyGameCameras[0].CarState = {CarStates::ATTACHED};
    for (CarViews view : {ATTACHED, REAR}) // one is for towing, the other is not there
    {
        views.ChangeCamera(INTERIOR, false);
        views.ChangeCamera(view, false);
        EXPECT_EQ(views.CurrentCarView(), BONET);
    }
    views.ChangeCamera();
    EXPECT_EQ(views.CurrentCarView(), INTERIOR);
    views.MyGameCameras.pop_back();
    views.ChangeCamera();
    views.ChangeCamera();
    EXPECT_EQ(views.CurrentCarView(), BONET);

    views.MyGameCameras.clear(); // nothing to show, and nothing to wait for
    views.ChangeCamera();
    views.ChangeCamera(TOP, false);
}

TEST_F(MyCarCameraTest, ALevelBeginsWithTheViewThatThePlayerUsedLast)
{
    auto driveAndLeave = [&](std::initializer_list<CarViews> choices) {
        MyCarCamera& views = AddViews({DEFAULT, INTERIOR, REAR, TOP});
        views.ChangeCamera(TOP, true); // how a level begins
        const RoutineHandle start = views.StartRoutine(views.StartActiveCamera());
        Seconds(1.5f);
        EXPECT_TRUE(start.IsRunning()); // the picture is on its way
        Seconds(1);
        EXPECT_FALSE(start.IsRunning());
        const std::string shown = Shown();
        views.StartRoutine(views.StartActiveCamera()); // a race asks twice: for its countdown, and as it begins
        Seconds(2.5f);
        EXPECT_EQ(Shown(), shown);
        for (CarViews view : choices) views.ChangeCamera(view, false);
        Destroy(&views.Owner());
        Frames(2);
        return shown;
    };
    EXPECT_EQ(driveAndLeave({INTERIOR}), "DEFAULT");
    EXPECT_EQ(driveAndLeave({DEFAULT, INTERIOR, REAR}), "INTERIOR");
    EXPECT_EQ(driveAndLeave({TOP}), "INTERIOR"); // which was left to look back
    EXPECT_EQ(driveAndLeave({}), "INTERIOR");
}

TEST_F(MyCarCameraTest, LooksBackWhileTheCarReverses)
{
    MyCarCamera& views = AddViews({DEFAULT, INTERIOR, REAR, TOP});
    control.OnDirectionChanged(-1);
    EXPECT_EQ(views.CurrentCarView(), DEFAULT); // it may have been a touch only
    Seconds(1.1f);
    EXPECT_EQ(views.CurrentCarView(), REAR);
    control.OnDirectionChanged(1);
    EXPECT_EQ(views.CurrentCarView(), DEFAULT); // at once: the car pulls off
    Seconds(1.1f);
    EXPECT_EQ(views.CurrentCarView(), DEFAULT);

    control.OnDirectionChanged(-1);
    Seconds(0.5f);
    control.OnDirectionChanged(1);
    for (int i = 0; i < 100; ++i)
    {
        Frames(1);
        ASSERT_EQ(views.CurrentCarView(), DEFAULT);
    }

    views.ChangeCamera(INTERIOR, false); // has mirrors
    control.OnDirectionChanged(-1);
    Seconds(1.1f);
    EXPECT_EQ(views.CurrentCarView(), INTERIOR);

    views.ChangeCamera(DEFAULT, false);
    control.OnDirectionChanged(-1);
    Destroy(&views.Owner());
    Seconds(1.1f);
    EXPECT_FALSE(MyCarCamera::Instance());
}

TEST_F(MyCarCameraTest, WhoeverHasBackedOffAndWaitsSeesWhatIsAhead)
{
    MyCarCamera& views = AddViews({DEFAULT, INTERIOR, REAR, TOP});
    views.BackingUp = CreateObject("BACKING", &views.Owner()).Add<VirtualCamera>();
    const auto back = [&](float pedal) { control.accelBack = pedal; };
    back(-1);
    control.OnDirectionChanged(-1);
    Seconds(4);
    EXPECT_EQ(views.CurrentCarView(), REAR) << "the pedal is down";
    back(0);
    Seconds(1);
    EXPECT_EQ(views.CurrentCarView(), REAR) << "he only takes a breath";
    Seconds(1);
    EXPECT_EQ(views.CurrentCarView(), DEFAULT);
    back(-1);
    Seconds(1);
    EXPECT_EQ(views.CurrentCarView(), REAR) << "on he goes";
    back(0);
    Seconds(2);
    views.ChangeCamera(INTERIOR, false);
    back(-1);
    Seconds(2);
    EXPECT_EQ(views.CurrentCarView(), INTERIOR) << "as he has chosen";
}

TEST_F(MyCarCameraTest, ThePlayerSeesPeopleGetInFromAboveAndNotFromTheSeat)
{
    MyCarCamera& views = AddViews({DEFAULT, INTERIOR, TOP});
    views.ChangeCamera(DEFAULT, false);
    views.WatchPassengers(true);
    Frames(1);
    EXPECT_EQ(Shown(), "DEFAULT");
    views.ChangeCamera(INTERIOR, false);
    Frames(1);
    EXPECT_EQ(Shown(), "TOP");
    EXPECT_EQ(views.CurrentCarView(), INTERIOR);
    views.WatchPassengers(false);
    Frames(1);
    EXPECT_EQ(Shown(), "INTERIOR");
}

TEST_F(MyCarCameraTest, WeakDevicesRunOneViewAtATime)
{
    MyCarCamera& views = AddViews({DEFAULT, INTERIOR, REAR});
    const auto running = [] {
        return std::ranges::count_if(FindComponents<VirtualCamera>(), &VirtualCamera::IsRunning);
    };
    views.ChangeCamera(REAR, false);
    EXPECT_EQ(running(), 3);
    KRVGameConstants::QLevel = 0;
    views.ChangeCamera(INTERIOR, false);
    EXPECT_EQ(running(), 1);
    Frames(1);
    EXPECT_EQ(Shown(), "INTERIOR");
}
