// The people of a lesson around a car: where they stand, when they move, and when the car may drive.

#include "core/state/cars.h"
#include "core/state/progress.h"
#include "core/state/room_settings.h"
#include "engine/physics/collider.h"
#include "support/engine_test.h"
#include "vehicle/characters/character_manager.h"
#include "vehicle/characters/character_point.h"
#include "vehicle/characters/free_drive_passengers.h"
#include "vehicle/characters/in_game_character_settings.h"
#include "vehicle/characters/ps_character_animation_settings.h"
#include "vehicle/level_controller.h"

using namespace engine;
using namespace KRVGameConstants;

namespace
{

class RunningLevel : public LevelController
{
    COMPONENT(RunningLevel)
public:
    int spotAsked = -1;
    void LoseTheGame() override {}
    void WinTheGame() override {}
    void Parked(int, const Notice&, bool) override {}
    void CheckParkingSpotType(int parkingNo) override { spotAsked = parkingNo; }
    void ShowCompass(bool) override {}
};

class Passengers : public FreeDrivePassengers
{
    COMPONENT(Passengers)
public:
    void GetInAnimationComplete() override {}
    void GetOutAnimationComplete() override {}
};

class GettingInTest : public EngineTest
{
protected:
    GettingInTest()
    {
        AddGround(0);
        car = &CreateObject("Car").Add<VehicleCharacterSettings>();
        car->initialPos = {2, 1, 0.5f};
        car->distanceToDoor = 1.2f;
        Frames(1);
    }
    ~GettingInTest() override { OpenWorldVariables::isMissionActive = false; }

    static Object& AddGround(float height)
    {
        Object& ground = CreateObject("Ground");
        ground.SetPosition({0, height - 0.5f, 0});
        ground.Add<BoxCollider>().size = {40, 1, 40};
        return ground;
    }

    VehicleCharacterSettings* car;
};

void ExpectNear(Vector3 a, Vector3 b) { EXPECT_LT(glm::distance(a, b), 0.01f) << a.x << " " << a.y << " " << a.z; }

}

TEST_F(GettingInTest, PeopleStandOnTheSideOfTheLevelAndTheDoorIsBetweenThemAndTheCar)
{
    auto& lesson = CreateObject("Lesson").Add<CharacterManager>();
    auto& ride = CreateObject("Ride").Add<Passengers>();
    CreateObject("Level").Add<RunningLevel>();
    struct Case
    {
        ChapterMode chapter;
        bool isRide;
        VehicleSide side;
        float startX, doorX;
    };
    for (const Case& c : {Case{ChapterMode::Career, false, VehicleSide::RIGHT, 2, 0.8f},
                          Case{ChapterMode::Career, false, VehicleSide::LEFT, -2, -0.8f},
                          Case{ChapterMode::FreeDrive, true, VehicleSide::RIGHT, 2, 0.8f},
                          Case{ChapterMode::FreeDrive, true, VehicleSide::LEFT, -2, -0.8f},
                          Case{ChapterMode::Challenge, false, VehicleSide::LEFT, 2, 0.8f}})
    {
        SCOPED_TRACE(std::string(EnumName(c.chapter)) + " " + std::string(EnumName(c.side)));
        chapterMode = c.chapter;
        OpenWorldVariables::isMissionActive = c.isRide;
        lesson.StartVehicleSide = ride.StartVehicleSide = c.side;
        ExpectNear(car->InitialPos(), {c.startX, 0, 0.5f});
        ExpectNear(car->DoorPos(), {c.doorX, 0, 0.5f});
    }
}

TEST_F(GettingInTest, WaitPointsLieOnTheGroundBesideTheSpot)
{
    Object& spot = CreateObject("Spot");
    spot.SetPlace({5, 1, 5}, Vector3(0, 90, 0));
    auto& settings = spot.Add<PSCharacterAnimationSettings>();
    settings.Entry_Exit_side = VehicleSide::RIGHT;
    Frames(2);
    ExpectNear(spot.Position(), {5, 0.1f, 5}); // it has settled
    ExpectNear(settings.EntryExitPos(), {6.5f, 0.1f, 5});
    settings.Entry_Exit_side = VehicleSide::LEFT;
    ExpectNear(settings.EntryExitPos(), {3.5f, 0.1f, 5});
    SetCurrentCarCategory("BUS");
    ExpectNear(settings.EntryExitPos(), {2, 0.1f, 5});
}

TEST_F(GettingInTest, PickUpPointsFindTheGroundFarBelow)
{
    AddGround(-60).SetPosition({100, -60.5f, 0});
    Object& spot = CreateObject("Spot");
    spot.SetPosition({100, 0, 0});
    Object& zone = CreateObject("Zone", &spot);
    auto& point = spot.Add<CharacterPoint>();
    point.CharCollider = &zone.Add<SphereCollider>();
    point.CharCollider->isTrigger = true;
    Frames(2);
    ExpectNear(spot.Position(), {100, 0, 0}); // too high to settle
    ExpectNear(point.EntryPoint(), {100, -59.9f, -1.5f});
}
