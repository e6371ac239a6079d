// The car of assets/resources/Cars/TestCar, driven by its pedals.

#include "vehicle/driving/vehicle_control.h"

#include "core/state/settings.h"
#include "engine/app/app.h"
#include "engine/input/input.h"
#include "support/running_level.h"
#include "support/texts.h"
#include "vehicle/drive/speed.h"
#include "vehicle/driving/custom_player_controller.h"
#include "vehicle/driving/my_car_control.h"
#include "vehicle/driving/road_grip.h"
#include "vehicle/looks/skid_marks.h"

using namespace engine;

namespace
{

class DrivingTest : public EngineTest
{
protected:
    DrivingTest()
    {
        Object& ground = CreateObject("Ground");
        ground.SetPosition({0, -0.5f, 0});
        ground.Add<BoxCollider>().size = {10000, 1, 10000};
        car = Instantiate(*resources::Load<Object>("Cars/TestCar")).Get<VehicleControl>();
        Seconds(2);
    }

    // Seconds until the car has that speed; a long time if it never has.
    float TimeTo(float speed)
    {
        const bool isFaster = speed > car->speed;
        float seconds = 0;
        for (; seconds < 60 && (car->speed < speed) == isFaster; seconds += FrameTime) Frames(1);
        return seconds;
    }
    Vector3 Place() const { return car->Owner().Position(); }
    float Heading() const { return DeltaAngle(0, car->Owner().Angles().y); }

    VehicleControl* car;
};

}

TEST_F(DrivingTest, AcceleratesLikeAFamilyCarAndStopsInTime)
{
    EXPECT_NEAR(Place().y, 0, 0.01f);
    EXPECT_LT(car->speed, 0.001f);
    car->CarAccelForward(1);
    const float seconds = TimeTo(50);
    EXPECT_GT(seconds, 4);
    EXPECT_LT(seconds, 6);
    EXPECT_GE(car->currentGear, 2);
    EXPECT_LT(std::abs(Place().x), 0.1f); // straight on

    const float from = Place().z;
    car->CarAccelForward(0);
    car->CarAccelBack(-1);
    TimeTo(1);
    EXPECT_GT(Place().z - from, 10);
    EXPECT_LT(Place().z - from, 25);

    car->CarAccelBack(0);
    car->CarAccelForward(1);
    Seconds(50);
    EXPECT_NEAR(car->speed, car->carSetting.LimitForwardSpeed, 3);
    EXPECT_EQ(car->currentGear, 5);
}

TEST_F(DrivingTest, NeedsMoreRoadOnSnow)
{
    const auto metresToStop = [&] {
        car->CarAccelForward(1);
        TimeTo(50);
        const Vector3 from = Place();
        car->CarAccelForward(0);
        car->CarAccelBack(-1);
        TimeTo(1);
        car->CarAccelBack(0);
        Seconds(1);
        return glm::distance(Place(), from);
    };
    const float dry = metresToStop();
    CreateObject("Snow").Add<RoadGrip>();
    const float snowy = metresToStop();
    EXPECT_GT(snowy, dry * 1.3f);
    EXPECT_LT(snowy, dry * 2.2f);
}

TEST_F(DrivingTest, RollsOutWhenThePedalIsLetGo)
{
    car->CarAccelForward(1);
    TimeTo(40);
    car->CarAccelForward(0);
    Seconds(3);
    EXPECT_GT(car->speed, 25);
    EXPECT_LT(car->speed, 35);
    EXPECT_LT(TimeTo(1), 15);
    Seconds(1);
    EXPECT_LT(car->speed, 0.01f);
}

TEST_F(DrivingTest, ThePedalsActSoftly)
{
    // The hardest that the car slows down in any of the next frames, in metres per second squared.
    auto hardest = [&](int frames) {
        constexpr int Steps = 3; // frames in two physics steps
        float most = 0;
        for (int i = 0; i < frames / Steps; ++i)
        {
            const float before = car->speed;
            Frames(Steps);
            most = std::max(most, (before - car->speed) / ShownSpeed(Steps * FrameTime));
        }
        return most;
    };
    car->CarAccelForward(1);
    TimeTo(50);
    car->CarAccelForward(0);
    EXPECT_LT(hardest(50), 1.5f);
    car->CarAccelBack(-1);
    EXPECT_LT(hardest(6), 7); // the first tenth of a second
    Frames(9);
    EXPECT_GT(hardest(6), 8);
    car->CarAccelBack(0);
    Frames(8);
    EXPECT_LT(hardest(30), 1.5f);
    car->CarAccelForward(1); // with the other foot still coming up
    Frames(10);
    EXPECT_EQ(car->accel, 1);
}

TEST_F(DrivingTest, OnlyAPressOnTheBrakeThatBeginsAtRestReverses)
{
    car->CarAccelForward(1);
    Seconds(2);
    car->CarAccelForward(0);
    car->CarAccelBack(-1);
    TimeTo(1);
    const float stopLine = Place().z;
    Seconds(8); // at a red light
    EXPECT_NEAR(Place().z, stopLine, 0.1f);
    car->CarAccelBack(0);
    Seconds(0.5f);
    car->CarAccelBack(-1);
    Seconds(0.2f); // a tap
    car->CarAccelBack(0);
    Seconds(2);
    EXPECT_EQ(car->currentGear, 1);
    EXPECT_NEAR(Place().z, stopLine, 0.1f);
    car->CarAccelBack(-1);
    Seconds(0.6f); // makes sure of the stop
    car->CarAccelBack(0);
    Seconds(0.5f);
    EXPECT_EQ(car->currentGear, 1) << "and doesn't stay in reverse";
    car->CarAccelBack(-1);
    Seconds(5);
    EXPECT_LT(Place().z, stopLine - 5);
    EXPECT_EQ(car->currentGear, 0);
    EXPECT_NEAR(KilometresPerHour(car->speed), 20, 2);
    car->CarAccelBack(0);
    Seconds(6);
    EXPECT_LT(car->speed, 0.1f);
}

// As a driver does who parks. A strong car goes no farther than a heavy one.
TEST_F(DrivingTest, AShortPressOnTheBrakeBacksUpInASmallStep)
{
    for (const char* name : {"hm_hbk_011", "kv_bus_006", "ua_suv_002"})
    {
        Destroy(&car->Owner());
        Frames(1);
        car = Instantiate(*resources::Load<Object>(std::string("CarsPrefab/") + name)).Get<VehicleControl>();
        Seconds(2);
        for (int step = 0; step < 3; ++step)
        {
            const float from = Place().z;
            car->CarAccelBack(-1);
            Seconds(0.5f);
            car->CarAccelBack(0);
            Seconds(2);
            EXPECT_NEAR(from - Place().z, 0.3f, 0.12f) << name;
        }
    }
}

TEST_F(DrivingTest, AFootThatStaysOnTheBrakeAfterACrashIsToldHowToReverse)
{
    auto& hud = CreateObject("Hud").Add<WrittenHud>();
    auto& player = car->Owner().Add<CustomPlayerController>();
    car->CarAccelForward(1);
    TimeTo(20);
    car->CarAccelForward(0);
    car->CarAccelBack(-1);
    TimeTo(0.5f);
    Seconds(5);
    EXPECT_EQ(hud.told, "") << "at a red light";
    player.crashedAt = time::Now();
    Seconds(5);
    EXPECT_EQ(hud.told, "") << "a beginner, who reads it beside the speedometer";
    KRVGameConstants::ReverseHintsLeft = 0;
    player.crashedAt = time::Now();
    Seconds(5);
    EXPECT_EQ(std::exchange(hud.told, ""), Said("Rules.Reverse") + " ") << "once";

    Object& wall = CreateObject("Wall");
    wall.SetPosition(car->Owner().ToWorld({0, 1, 4}));
    wall.Add<BoxCollider>().size = {10, 4, 1};
    car->CarAccelBack(0);
    car->CarAccelForward(1);
    Seconds(3);
    player.crashedAt = time::Now();
    Seconds(3);
    EXPECT_TRUE(hud.told.starts_with(Said("Rules.NoWay"))) << "and so is one that steps on the gas: " << hud.told;
}

TEST_F(DrivingTest, ATapOnTheGasAtWalkingSpeedKeepsTheGear)
{
    car->CarAccelForward(1);
    TimeTo(4);
    for (int i = 0; i < 3; ++i)
    {
        car->CarAccelForward(0);
        for (int frame = 0; frame < 60; ++frame)
        {
            Frames(1);
            ASSERT_GE(car->currentGear, 1);
        }
        car->CarAccelForward(1);
        Frames(5);
    }
}

TEST_F(DrivingTest, WhoShiftsByHandReversesWithTheLeverOnly)
{
    car->manualGearDrive = true;
    car->CarAccelForward(1);
    Seconds(2);
    car->CarAccelForward(0);
    car->CarAccelBack(-1);
    TimeTo(1);
    Seconds(2);
    EXPECT_LT(car->speed, 0.1f);
    EXPECT_EQ(car->currentGear, 1);

    const float place = Place().z;
    car->ReverGearOn(true); // with the foot on the brake
    Seconds(1);
    car->CarAccelBack(0);
    Seconds(1);
    EXPECT_NEAR(Place().z, place, 0.1f);
    car->CarAccelForward(1);
    Seconds(2);
    EXPECT_LT(Place().z, place - 3);
    car->CarAccelForward(0);
    car->CarAccelBack(-1);
    EXPECT_LT(TimeTo(1), 3);
    Seconds(1);
    const float back = Place().z;
    car->CarAccelBack(0);
    Seconds(0.5f);
    car->ReverGearOn(false);
    car->CarAccelBack(-1); // which does nothing but brake
    Seconds(2);
    EXPECT_NEAR(Place().z, back, 0.1f);
    EXPECT_EQ(car->currentGear, 1);
    car->CarAccelBack(0);
    car->CarAccelForward(1);
    Seconds(2);
    EXPECT_GT(car->myRigidbody->Velocity().z, 3);
}

TEST_F(DrivingTest, AGearboxWithoutAutomaticsHasANeutralGear)
{
    Object& other = Instantiate(*resources::Load<Object>("Cars/TestCar"), nullptr, [](Object& object) {
        object.SetLocalPosition({20, 0, 0});
        object.Get<VehicleControl>()->carSetting.automaticGear = false;
    });
    car = other.Get<VehicleControl>();
    car->CarAccelForward(1);
    Seconds(2);
    EXPECT_LT(car->speed, 0.1f);
    car->ShiftUp();
    Seconds(1.5f);
    EXPECT_GT(car->myRigidbody->Velocity().z, 1);
    car->ShiftDown();
    EXPECT_TRUE(car->NeutralGear);
    car->CarAccelForward(0);
    TimeTo(0.1f);
    car->CarAccelBack(-1); // which drives backwards, but not in neutral
    Seconds(1);
    EXPECT_LT(car->speed, 0.1f);
    car->ShiftDown();
    Seconds(1.5f);
    EXPECT_LT(car->myRigidbody->Velocity().z, -1);
    car->ShiftUp();
    EXPECT_TRUE(car->NeutralGear);
}

TEST_F(DrivingTest, TheAssistantSlowsWhoeverTakesABendTooFast)
{
    auto speedAfterBend = [&](bool hasAssistant) {
        KRVGameConstants::ABSOn = hasAssistant;
        car->CarSteer(0);
        car->CarAccelForward(1);
        TimeTo(60);
        car->CarSteer(1);
        Seconds(1);
        return car->speed;
    };
    const float slowed = speedAfterBend(true);
    EXPECT_LT(slowed, speedAfterBend(false) - 1);
    EXPECT_GT(slowed, 45);
}

TEST_F(DrivingTest, FullGasInABendKeepsItsPace)
{
    car->CarAccelForward(1);
    TimeTo(50);
    car->CarSteer(car->SteerFor(6));
    Seconds(3);
    EXPECT_GT(car->speed, 45);
    EXPECT_LT(car->speed, 51);
}

TEST_F(DrivingTest, APowerShiftPushesWhileItsReserveLasts)
{
    auto gain = [&](float seconds) {
        const float before = car->speed;
        Seconds(seconds);
        return car->speed - before;
    };
    car->CarAccelForward(1);
    TimeTo(70);
    const float usual = gain(1);
    car->CarShift(true);
    EXPECT_GT(gain(1), usual * 1.1f);
    Seconds(2); // it lasts for two and a half
    EXPECT_EQ(car->curTorque, car->carSetting.carPower);
}

TEST_F(DrivingTest, AHitByAnotherCarLoosensTheGripForAWhile)
{
    Object& other = Instantiate(*resources::Load<Object>("Cars/TestCar"), {0, 0, 20}, Quaternion(1, 0, 0, 0));
    const auto& hit = *other.Get<VehicleControl>();
    car->CarAccelForward(1);
    float patience = 5;
    for (; patience > 0 && hit.slip2 == 0; patience -= FrameTime) Frames(1);
    EXPECT_GT(hit.slip2, 3);
    car->CarAccelForward(0);
    Seconds(10);
    EXPECT_EQ(hit.slip2, 0);
    EXPECT_GT(other.Up().y, 0.99f);
}

TEST_F(DrivingTest, WheelsRaiseDustOnLooseGroundOnly)
{
    car->carParticles.brakeParticlePerfab = resources::Load<Object>("Effects/TyreSmoke");
    car->carSetting.hitGround = {{.tag = "street"}, {.tag = "grass", .grounded = true}};
    for (const char* tag : {"street", "grass"})
    {
        FindObject("Ground")->tag = tag;
        car->CarAccelForward(1);
        Seconds(2);
        for (const auto& wheel : car->wheels) EXPECT_EQ(wheel.dust->emits, tag[0] == 'g') << tag;
    }
}

TEST_F(DrivingTest, SteersAndStaysOnItsWheels)
{
    for (float side : {1, -1})
        for (float speed : {10, 40, 100})
        {
            car->CarSteer(0);
            car->CarAccelForward(1);
            TimeTo(speed);
            const float heading = Heading();
            car->CarSteer(side);
            for (int i = 0; i < 100; ++i)
            {
                Frames(1);
                ASSERT_GT(car->Owner().Up().y, 0.95f) << speed;
                ASSERT_LT(std::abs(Place().y), 0.2f) << speed;
            }
            EXPECT_GT(side * DeltaAngle(heading, Heading()), 15) << speed;
            car->CarSteer(0);
            car->CarAccelForward(0);
            TimeTo(1);
        }
}

TEST_F(DrivingTest, TheHandbrakeStopsTheCarAndHoldsItOnASlope)
{
    car->CarAccelForward(1);
    TimeTo(40);
    car->CarAccelForward(0);
    car->CarHandBrake(true);
    EXPECT_LT(TimeTo(1), 6);
    FindObject("Ground")->SetAngles({10, 0, 0});
    car->Owner().SetPosition({0, 0.6f, 0});
    car->Owner().SetAngles({10, 0, 0});
    Seconds(4);
    const Vector3 place = Place();
    Seconds(10);
    EXPECT_LT(glm::distance(Place(), place), 0.01f);
    car->CarAccelForward(1); // lets it go
    Seconds(2);
    EXPECT_GT(glm::distance(Place(), place), 2);
}

TEST_F(DrivingTest, ACarMayBeginWithItsHandbrakeOn)
{
    Object& other = Instantiate(*resources::Load<Object>("Cars/TestCar"), {20, 0, 0}, FromEuler({0, 40, 0}));
    other.Get<RigidBody>()->SetVelocity(other.Forward());
    other.Get<VehicleControl>()->CarHandBrake(true);
    Seconds(3);
    EXPECT_LT(glm::distance(other.Position(), {20, 0, 0}), 1);
}

TEST_F(DrivingTest, AStoppedVehicleStandsStillUntilItIsStarted)
{
    car->CarAccelForward(1);
    TimeTo(40);
    car->StopVehicle();
    const Vector3 place = Place();
    Seconds(1);
    EXPECT_EQ(Place(), place);
    EXPECT_EQ(car->speed, 0);
    car->StartVehicle();
    Seconds(2);
    EXPECT_GT(Place().z, place.z + 2);
}

TEST_F(DrivingTest, WheelModelsTurnSteerAndStandOnTheGround)
{
    const Object& wheel = *car->wheels[0].wheel;
    EXPECT_NEAR(wheel.Position().y, car->carWheels.setting.Radius, 0.005f);
    car->CarSteer(1);
    Seconds(2);
    EXPECT_NEAR(Angle(wheel.Right(), Right), car->carSetting.maxSteerAngle, 1);
    EXPECT_LT(Angle(car->wheels[2].wheel->Right(), Right), 1);
    EXPECT_NEAR(DeltaAngle(0, car->carSetting.carSteer->LocalAngles().z), -120, 2);
    car->CarSteer(0);
    car->CarAccelForward(1);
    Seconds(0.5f);
    const Vector3 up = wheel.Up();
    Frames(4);
    EXPECT_GT(Angle(wheel.Up(), up), 5);
}

TEST_F(DrivingTest, TheCopyOfADrivingCarHasFourWheelsToo)
{
    car->CarAccelForward(1);
    TimeTo(30);
    Object& copy = Instantiate(car->Owner(), {20, 0, 0}, Quaternion(1, 0, 0, 0));
    EXPECT_EQ(copy.GetAllInChildren<WheelCollider>().size(), 4u);
    Seconds(2);
    EXPECT_NEAR(copy.Position().y, 0, 0.01f);
}

TEST_F(DrivingTest, ACarThatLacksAWheelIsNamedAndStaysWhereItIs)
{
    log::Capture log;
    Object& broken = Instantiate(*resources::Load<Object>("Cars/TestCar"), nullptr, [](Object& object) {
        object.SetLocalPosition({20, 0, 0});
        object.Get<VehicleControl>()->carWheels.wheels.backLeft = nullptr;
    });
    broken.Get<VehicleControl>()->CarAccelForward(1);
    Seconds(2);
    EXPECT_TRUE(log.Contains("four wheels"));
    EXPECT_NEAR(broken.Position().z, 0, 0.1f);
}

TEST_F(DrivingTest, TyresMarkTheRoadOnlyWhereTheySlide)
{
    auto count = [] {
        return std::ranges::count_if(FindComponents<TrailRenderer>(),
                                     [](auto* trail) { return bool(trail->Extent()); });
    };
    car->CarAccelForward(0.5f);
    TimeTo(40);
    auto& marks = car->Owner().Add<SkidMarks>();
    marks.mark = resources::Load<Object>("Effects/TyreMark");
    Seconds(1);
    EXPECT_EQ(count(), 0);
    car->CarAccelForward(0);
    car->CarAccelBack(-1);
    car->CarHandBrake(true);
    Seconds(0.6f);
    EXPECT_GE(count(), 2);
    Destroy(&car->Owner());
    Frames(2);
    EXPECT_TRUE(FindComponents<TrailRenderer>().empty());
}

TEST_F(DrivingTest, ThePlayersCarTellsWhereItGoesAndWhetherItClimbs)
{
    auto& mine = dynamic_cast<MyCarControl&>(*car);
    std::string told;
    mine.OnDirectionChanged.Add(&mine, [&](int direction) { told += fmt::format("goes {}, ", direction); });
    mine.OnInclinationChanged.Add(&mine, [&](int climbs) { told += fmt::format("climbs {}, ", climbs); });
    car->CarAccelForward(1);
    Seconds(1);
    car->CarAccelForward(0);
    for (int i = 0; i < 2; ++i)
    {
        car->CarAccelBack(-1); // stops, then reverses
        Seconds(3);
        car->CarAccelBack(0);
        Frames(5);
    }
    EXPECT_EQ(told, "goes -1, ");
    told = "";
    car->StopVehicle();
    for (float nose : {4, -4, -6, -8, 8})
    {
        car->Owner().SetAngles({nose, 30, 0});
        Frames(1);
    }
    EXPECT_EQ(told, "climbs 1, climbs 0, ");
}

TEST_F(DrivingTest, ADevelopersKeysDontGoRoundThePedals)
{
    app::SetDevelopmentEditor(true);
    for (const char* key : {"Up", "Left Shift"}) input::SendKey(key, true);
    Seconds(1);
    EXPECT_LT(car->speed, 0.5f);
    EXPECT_FALSE(car->shift);
}

TEST_F(EngineTest, ACarWhoseDrivenWheelsHangInTheAirGetsDownAgain)
{
    const auto block = [](Vector3 place, Vector3 size) {
        Object& object = CreateObject("Block");
        object.SetPosition(place);
        object.Add<BoxCollider>().size = size;
    };
    block({0, -0.5f, 0}, {100, 1, 100});
    block({0, 0.2f, 1.6f}, {0.8f, 0.4f, 0.4f}); // below its nose, between the wheels
    Object& car = Instantiate(*resources::Load<Object>("Cars/CityCar"), {0, 0.45f, 0}, Vector3(0));
    auto& control = *car.Get<VehicleControl>();
    Seconds(2);
    WheelHit hit;
    ASSERT_FALSE(control.wheels[0].collider->GetGroundHit(hit) || control.wheels[1].collider->GetGroundHit(hit));
    control.CarAccelBack(-1);
    Seconds(4);
    EXPECT_LT(car.Position().z, -2);
}
