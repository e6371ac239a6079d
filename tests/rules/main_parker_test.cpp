#include "rules/goals/main_parker.h"

#include "engine/physics/collider.h"
#include "support/running_level.h"
#include "support/texts.h"
#include "vehicle/controls/fading_controls.h"
#include "vehicle/driving/vehicle_control.h"

namespace
{

class ParkingTest : public EngineTest
{
protected:
    ParkingTest()
    {
        Object& ground = CreateObject("Ground");
        ground.SetPosition({0, -0.5f, 0});
        ground.Add<BoxCollider>().size = {200, 1, 200};
        level.numberOfParkings = 2;
        goal.Get<MainParker>()->myParkingNumber = 1;
        Object& zone = CreateObject("Zone", &goal);
        auto& box = zone.Add<BoxCollider>();
        box.isTrigger = true;
        box.size = {3, 3, 3};
        zone.Add<ParkCheck>();
    }
    VehicleControl& PutCar(Vector3 place, float heading)
    {
        Object& car = Instantiate(*resources::Load<Object>("CarsPrefab/ts_suv_002"), place, Vector3(0, heading, 0));
        level.myCar = car.Get<VehicleControl>();
        return *level.myCar;
    }

    void Remove(VehicleControl& car)
    {
        car.Owner().SetPosition({50, 0, 0});
        level.myCar = nullptr;
        Seconds(0.2f);
        EXPECT_EQ(goal.Get<MainParker>()->checks, 0);
        Destroy(&car.Owner());
        Frames(1);
    }

    RunningLevel& level = CreateObject("Level").Add<RunningLevel>();
    WrittenHud& hud = CreateObject("Hud").Add<WrittenHud>();
    Object& goal = []() -> Object& {
        Object& object = CreateObject("Goal");
        object.Add<MainParker>();
        return object;
    }();
};

}

TEST_F(ParkingTest, ABayMayAskForReverse)
{
    const struct
    {
        bool reverse;
        float bay, car;
        bool parked;
    } cars[] = {
        {false, 0, 200, true},  {true, 30, 95, true},  {true, 30, 85, false},
        {true, 30, 155, false}, {true, 300, 10, true},
    };
    for (const auto& one : cars)
    {
        level.told = hud.told = "";
        goal.SetAngles({0, one.bay, 0});
        goal.Get<MainParker>()->reverseDirection = one.reverse;
        VehicleControl& car = PutCar({0, 0, 0}, one.car);
        Seconds(2);
        EXPECT_EQ(!level.told.empty(), one.parked) << one.bay << " " << one.car;
        EXPECT_EQ(hud.told, one.parked ? "" : "Hey! You need to park in reverse only. ") << "said once";
        Remove(car);
    }
}

// The way out of trouble is named the first time that one has to back up, and not again.
TEST_F(ParkingTest, WhoHasNotQuiteParkedIsToldWhichWayToMove)
{
    goal.SetActive(false);
    Object& bay = Instantiate(*resources::Load<Object>("Goals/ParkingBay"), {0, 0, 0}, Vector3(0, -90, 0));
    bay.Get<MainParker>()->myParkingNumber = 1;
    FadingControls::usesKeys = true;
    const struct
    {
        float right, ahead, askew;
        std::string told;
    } cars[] = {
        {0, -3, 0, "Rules.Park.Forward"},     {-1, 0.2f, 0, "Rules.Park.Right"},
        {1, 0.2f, 0, "Rules.Park.Left"},      {0.2f, 3, 0, "Rules.Park.Back"},
        {-1, 1.5f, 0, "Rules.Park.Back"},     {-0.3f, 0, 35, "Rules.Crooked"},
        {-2, 9, 0, "Rules.Park.Behind"},      {-1.5f, -2.5f, 12, "Rules.Park.Right"},
        {0.2f, 3, 180, "Rules.Park.Forward"}, {-2.9f, 0, 0, ""}, // the other way round; and one that waits in the lane
    };
    bool knowsHow = false;
    for (const auto& one : cars)
    {
        hud.told = level.told = "";
        VehicleControl& car = PutCar({one.right, 0, one.ahead}, one.askew);
        Seconds(4);
        std::string words = one.told.empty() ? "" : Said(one.told) + " ";
        if (!words.empty() && one.told != "Rules.Park.Forward" && !std::exchange(knowsHow, true))
            words += Said("Rules.BackUp.Key") + " ";
        EXPECT_EQ(hud.told, words) << one.right << " " << one.ahead;
        EXPECT_EQ(level.told, "");
        Remove(car);
    }
}

TEST_F(ParkingTest, AFlagInABendCountsForWhoeverComesInAtAnAngle)
{
    goal.SetActive(false);
    Object& flag = Instantiate(*resources::Load<Object>("Goals/Checkpoint"), {0, 0, 0}, Vector3(0));
    flag.Get<MainParker>()->myParkingNumber = 1;
    PutCar({0, 0, 0}, 60);
    Seconds(1);
    EXPECT_TRUE(level.told.starts_with("parked 1 ")) << level.told;
}

TEST_F(ParkingTest, TheAssistantTakesACarInThatStopsShortOfItsPlaceOrBehindIt)
{
    goal.SetActive(false);
    Object& bay = Instantiate(*resources::Load<Object>("Goals/ParkingBay"), {0, 0, 0}, Vector3(0, -90, 0));
    bay.Get<MainParker>()->myParkingNumber = 1;
    for (const Vector3& place : {Vector3(-0.4f, 0, -1.7f), Vector3(0.4f, 0, 1.7f)})
    {
        hud.told = level.told = "";
        VehicleControl& car = PutCar(place, 0);
        Seconds(4);
        EXPECT_TRUE(level.told.starts_with("parked 1 ")) << place.z;
        EXPECT_EQ(hud.told, "") << "and nobody tells its driver to do it";
        EXPECT_NEAR(car.Owner().Position().z, 0, 1);
        Remove(car);
        bay.Get<MainParker>()->SetEnabled(true);
    }
}

TEST_F(ParkingTest, ATightBayWantsTheCarStraight)
{
    goal.Get<MainParker>()->mostAskew = 15;
    goal.Get<MainParker>()->CrookedMessage = LocalisableText::CreateLocalised("Street.Parked");
    for (const float askew : {10.0f, -25.0f, 180.0f})
    {
        level.told = hud.told = "";
        VehicleControl& car = PutCar({0, 0, 0}, 90 + askew);
        Seconds(2);
        EXPECT_EQ(!level.told.empty(), askew == 10) << askew;
        EXPECT_EQ(hud.told, askew == 10 ? "" : Said("Street.Parked") + " ") << askew;
        Remove(car);
    }
}

// Beside the front car he knows what to do.
TEST_F(ParkingTest, WhoeverIsFarPastAGapToBackIntoIsToldSo)
{
    goal.SetActive(false);
    Object& gap = Instantiate(*resources::Load<Object>("Situations/ParkSideways"));
    for (const float ahead : {9.5f, 22.0f})
    {
        hud.told = "";
        VehicleControl& car = PutCar({0, 0, ahead}, 0);
        Seconds(3);
        EXPECT_EQ(hud.told, ahead > 10 ? Said("Rules.Park.Behind") + " " : "") << gap.name;
        Remove(car);
    }
}

TEST_F(ParkingTest, ACheckpointCountsWhileDrivingButTheLastOneWaitsForTheCarToRest)
{
    for (const bool isEnd : {false, true})
    {
        level.told = "";
        goal.Get<MainParker>()->_checkpoint = true;
        goal.Get<MainParker>()->isEndSpot = isEnd;
        VehicleControl& car = PutCar({0, 0, -12}, 0);
        Seconds(1);
        car.myRigidbody->SetVelocity({0, 0, 8});
        for (int i = 0; i < 500 && car.Owner().Position().z < -1; ++i) Frames(1);
        EXPECT_EQ(level.told, isEnd ? "" : "parked 1 ");
        car.StopVehicle();
        Seconds(0.2f);
        EXPECT_TRUE(level.told.starts_with("parked 1 "));
        Remove(car);
    }
}

// The lesson goes on: he hasn't arrived, however well the car stands.
TEST_F(ParkingTest, WhoeverStandsInALaterGoalHearsNothingUntilItIsTheNext)
{
    Object& first = CreateObject("First");
    for (const bool isFlag : {false, true})
    {
        level.told = "";
        level.currentParkingspot = first;
        goal.Get<MainParker>()->_checkpoint = isFlag;
        VehicleControl& car = PutCar({0, 0, 0}, 0);
        Seconds(2);
        EXPECT_EQ(level.told + hud.told, "");
        level.currentParkingspot = goal;
        Seconds(1);
        EXPECT_TRUE(level.told.starts_with("parked 1 ")) << isFlag;
        Remove(car);
    }
}

TEST_F(ParkingTest, WhoDrivesThroughTheLastCheckpointIsToldToStop)
{
    goal.Get<MainParker>()->_checkpoint = goal.Get<MainParker>()->isEndSpot = true;
    VehicleControl& car = PutCar({0, 0, -12}, 0);
    Seconds(1);
    for (int i = 0; i < 500 && car.Owner().Position().z < 12; ++i, Frames(1)) car.myRigidbody->SetVelocity({0, 0, 8});
    EXPECT_EQ(level.told, "");
    EXPECT_EQ(hud.told, Said("Rules.StopAtFlag") + " " + Said("Rules.BackUp.Pedal") + " ");
}

// He will come back on the other side of the street, say.
TEST_F(ParkingTest, WhoComesTowardsTheFlagIsNotAskedToStopThere)
{
    goal.SetActive(false);
    Object& flag = Instantiate(*resources::Load<Object>("Goals/Checkpoint"), {0, 0, 0}, Vector3(0));
    flag.Get<MainParker>()->myParkingNumber = 1;
    flag.Get<MainParker>()->isEndSpot = true;
    VehicleControl& car = PutCar({-3.6f, 0, 9}, 180);
    Seconds(1);
    const auto drive = [&](float to) {
        for (int i = 0; i < 500 && car.Owner().Position().z > to; ++i, Frames(1))
            car.myRigidbody->SetVelocity({0, 0, -8});
    };
    drive(1);
    car.myRigidbody->SetVelocity({});
    Seconds(2);
    drive(-9);
    EXPECT_EQ(level.told + hud.told, "");
}

// Behind what a lesson is about: one may pass it on the wrong side of the street, but not come from there.
TEST_F(ParkingTest, AnInvisibleGoalCountsInOneDirection)
{
    Object& passage = Instantiate(*resources::Load<Object>("Goals/OnTheWay"));
    passage.Get<MainParker>()->myParkingNumber = 1;
    goal.SetActive(false);
    const struct
    {
        float x, heading;
        bool counts;
    } ways[] = {{0, 0, true}, {-7, 0, true}, {-4, 180, false}};
    for (const auto& way : ways)
    {
        level.told = "";
        VehicleControl& car = PutCar({way.x, 0.1f, way.heading == 0 ? -8.0f : 8.0f}, way.heading);
        for (int i = 0; i < 100; ++i, Frames(1)) car.myRigidbody->SetVelocity(car.Owner().Forward() * 8.0f);
        EXPECT_EQ(!level.told.empty(), way.counts) << way.x;
        Destroy(&car.Owner());
        Frames(1);
    }
}

TEST_F(ParkingTest, WhoHasMissedAFlagMayBackUpToIt)
{
    goal.SetActive(false);
    Object& flag = Instantiate(*resources::Load<Object>("Goals/Checkpoint"), {0, 0, 0}, Vector3(0));
    flag.Get<MainParker>()->myParkingNumber = 1;
    VehicleControl& car = PutCar({0, 0, 9}, 0);
    Seconds(1);
    for (int i = 0; i < 500 && level.told.empty() && car.Owner().Position().z > -9; ++i, Frames(1))
        car.myRigidbody->SetVelocity({0, 0, -3});
    EXPECT_EQ(level.told, "parked 1 ");
    EXPECT_EQ(hud.told, "") << "nobody scolds him";
}

TEST_F(ParkingTest, NobodyIsPraisedForDrivingIntoACheckpointInReverse)
{
    goal.Get<MainParker>()->_checkpoint = true;
    VehicleControl& car = PutCar({0, 0, -12}, 180);
    Seconds(1);
    const auto pass = [&](float speed, float to) {
        for (int i = 0; i < 500 && (to - car.Owner().Position().z) * speed > 0; ++i, Frames(1))
            car.myRigidbody->SetVelocity({0, 0, speed});
    };
    pass(6, 8);
    EXPECT_EQ(level.told, "");
    EXPECT_EQ(hud.told, Said("Rules.Forward") + " ");
    pass(-6, -8); // and now forwards
    EXPECT_EQ(level.told, "parked 1 ");
}
