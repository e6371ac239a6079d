// The people of a lesson around a car: where they stand, when they move, and when the car may drive.

#include "core/state/cars.h"
#include "core/state/drive_result.h"
#include "core/state/progress.h"
#include "core/state/room_settings.h"
#include "core/state/run.h"
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "freedrive/free_drive_character_manager.h"
#include "support/near.h"
#include "support/running_level.h"
#include "vehicle/cameras/my_car_camera.h"
#include "vehicle/characters/car_seats.h"
#include "vehicle/characters/character_manager.h"
#include "vehicle/characters/character_point.h"
#include "vehicle/characters/in_game_character_settings.h"
#include "vehicle/characters/person.h"
#include "vehicle/characters/ps_character_animation_settings.h"
#include "vehicle/driving/vehicle_control.h"

#include <fmt/ranges.h>
#include <set>

using namespace engine;
using namespace KRVGameConstants;

namespace
{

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

    static Object& AddGround(float height)
    {
        Object& ground = CreateObject("Ground");
        ground.SetPosition({0, height - 0.5f, 0});
        ground.Add<BoxCollider>().size = {40, 1, 40};
        return ground;
    }

    VehicleCharacterSettings* car;
};

}

TEST_F(GettingInTest, PeopleStandOnTheSideOfTheLevelAndTheDoorIsBetweenThemAndTheCar)
{
    auto& lesson = CreateObject("Lesson").Add<CharacterManager>();
    auto& ride = CreateObject("Ride").Add<FreeDriveCharacterManager>();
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

// ---- with people and a car that ship

namespace
{

class LessonTest : public EngineTest
{
protected:
    LessonTest()
    {
        chapterMode = ChapterMode::Career;
        levelFromSource = "level_select"; // after a replay they would still sit in the car
        Object& ground = CreateObject("Ground");
        ground.SetPosition({0, -0.5f, 0});
        ground.Add<BoxCollider>().size = {100, 1, 100};
        car = &Instantiate(*resources::Load<Object>("Cars/TestCar"), nullptr, [](Object& copy) {
            Object& eyes = CreateObject("Eyes", &copy);
            eyes.SetLocalPosition({-0.36f, 1.16f, -0.14f});
            copy.Add<VehicleCharacterSettings>();
            auto& seats = copy.Add<CarSeats>();
            seats.eyes = &eyes;
            seats.steeringWheel = copy.Find("SteeringWheel");
            seats.driver = resources::Load<Object>("People/Ben");
            std::ranges::transform(std::array{"DoorFrontLeft", "DoorFrontRight", "DoorBackLeft", "DoorBackRight"},
                                   seats.doors.begin(), [&](const char* door) { return copy.Find(door); });
        });
        level = &CreateObject("Level").Add<RunningLevel>();
        level->myCar = car->Get<VehicleControl>();
        level->currentGameState = AllGameStates::INGAME;
        auto& hud = CreateObject("Hud").Add<WrittenHud>();
        controls = hud.onScreenUIPanel = &CreateObject("Controls");
        lesson = &CreateObject("Lesson").Add<CharacterManager>();
        lesson->InGameCharacter = resources::Load<Object>("People/DriverAndTeacher");
        Seconds(1);
        level->myCar->StopVehicle();
    }

    float DoorAngle(const char* door) const { return std::abs(DeltaAngle(0, car->Find(door)->LocalAngles().y)); }
    // The looks of those who are seen on the seats.
    std::string Seated() const
    {
        std::set<std::string> names;
        for (const auto* person : car->GetAllInChildren<Person>())
            if (const std::string& sits = person->Get<Animator>()->controller->path;
                sits == "People/Drive" || sits == "People/Ride")
                names.insert(person->model->path.substr(person->model->path.rfind('/') + 1));
        return fmt::format("{}", fmt::join(names, " "));
    }
    Vector3 PlaceOf(size_t person) const { return Group().Characters[person]->Owner().Position(); }
    InGameCharacterSettings& Group() const { return *lesson->vehicleCharacterSettings->_characterManager; }

    Object* car;
    RunningLevel* level;
    CharacterManager* lesson;
    Object* controls;
};

}

TEST_F(LessonTest, DriverAndTeacherWalkToTheirDoorsSitDownAndTheCarIsReleased)
{
    lesson->CheckForCharacterAnimation();
    Frames(2);
    EXPECT_EQ(Seated(), "");
    float released = 0, widest = 0, longestStep = 0;
    Vector3 last = PlaceOf(0);
    for (float time = 0; time < 10; time += FrameTime)
    {
        Frames(1);
        if (Seated().empty())
        {
            longestStep = std::max(longestStep, glm::distance(PlaceOf(0), last));
            last = PlaceOf(0);
        }
        widest = std::max(widest, DoorAngle("DoorFrontLeft"));
        if (level->myCar->activeControl && released == 0) released = time;
        EXPECT_FALSE(time > 1.5f && time < 4 && controls->IsActive()) << time;
    }
    EXPECT_EQ(Seated(), "Max Nora");
    EXPECT_GT(widest, 50);
    EXPECT_EQ(DoorAngle("DoorFrontLeft") + DoorAngle("DoorFrontRight"), 0);
    EXPECT_LT(longestStep, 0.08f); // nobody jumps from place to place
    EXPECT_GT(released, 3);
    EXPECT_LT(released, 6);
    EXPECT_TRUE(controls->IsActive());
}

TEST_F(LessonTest, TheyGetOutAtTheGoalAndSomebodyDrivesOn)
{
    lesson->CheckForCharacterAnimation();
    Seconds(8);
    auto& spot = CreateObject("Spot").Add<PSCharacterAnimationSettings>();
    spot.parkType = ParkingType::EXIT;
    spot.CarParked();
    Seconds(3.5f);
    EXPECT_EQ(Seated(), "");
    EXPECT_LT(car->ToLocal(PlaceOf(0)).x, -1.3f);
    EXPECT_GT(car->ToLocal(PlaceOf(1)).x, 1.3f);
    drive::Ended(false); // there is another goal
    level->myCar->StopVehicle();
    Seconds(4);
    EXPECT_TRUE(level->myCar->activeControl);
    EXPECT_EQ(Seated(), "Ben");
}

TEST_F(LessonTest, ACustomerOfFreeDriveRidesAlongAndLeavesByTheOtherSide)
{
    chapterMode = ChapterMode::FreeDrive;
    OpenWorldVariables::isMissionActive = true;
    car->Get<CarSeats>()->SeatDriver();
    auto& rides = CreateObject("Rides").Add<FreeDriveCharacterManager>();
    rides.ActiveCharcterHeader = &CreateObject("Active");
    rides.StartVehicleSide = VehicleSide::RIGHT;
    std::string heard;
    rides.OnGetInAnimationComplete.Add(&rides, [&] { heard += "in "; });
    rides.OnGetOutAnimationComplete.Add(&rides, [&] { heard += "out "; });
    auto* customer = Instantiate(*resources::Load<Object>("People/Customer")).Get<MainCharacter>();
    rides.CurrentCharacter = customer;
    rides.ActiveCharcterPool = {customer};

    customer->Init({5, 0, 1});
    Seconds(1);
    const Object& person = customer->CharacterAnimators.front()->Owner();
    EXPECT_GT(glm::dot(person.Forward(), Normalized(car->Position() - person.Position())), 0.8f); // looks at the door
    customer->StartGetIn();
    Seconds(7);
    EXPECT_EQ(heard, "in ");
    EXPECT_EQ(Seated(), "Ben Emma");

    rides.StartVehicleSide = VehicleSide::LEFT;
    customer->StartGetOut(180);
    Seconds(5);
    EXPECT_EQ(heard, "in out ");
    EXPECT_EQ(Seated(), "Ben");
    EXPECT_LT(car->ToLocal(person.Position()).x, -1.3f);
    EXPECT_EQ(rides.FreeCharcterPool.size(), 1u);
    OpenWorldVariables::isMissionActive = false;
}

TEST_F(LessonTest, ACustomerGetsInAlsoOnTheSideWhereNobodyExpectsHim)
{
    chapterMode = ChapterMode::FreeDrive;
    OpenWorldVariables::isMissionActive = true;
    car->Get<VehicleCharacterSettings>()->distanceToDoor = 0.4f; // a wide car
    auto& rides = CreateObject("Rides").Add<FreeDriveCharacterManager>();
    rides.ActiveCharcterHeader = &CreateObject("Active");
    rides.StartVehicleSide = VehicleSide::LEFT;
    bool isIn = false;
    rides.OnGetInAnimationComplete.Add(&rides, [&] { isIn = true; });
    auto* customer = Instantiate(*resources::Load<Object>("People/Customer")).Get<MainCharacter>();
    rides.CurrentCharacter = customer;
    rides.ActiveCharcterPool = {customer};
    customer->Init({5, 0, 1});
    Seconds(1);
    customer->StartGetIn();
    Seconds(7);
    EXPECT_TRUE(isIn);
    OpenWorldVariables::isMissionActive = false;
}

// Not over the front wheel, and to a seat that the bus has. The player sees it from near, also beside a house.
TEST_F(LessonTest, ACustomerComesIntoABusByItsDoorway)
{
    chapterMode = ChapterMode::FreeDrive;
    OpenWorldVariables::isMissionActive = true;
    Object& bus = Instantiate(*resources::Load<Object>("CarsPrefab/hm_bus_006"));
    car->Destroy();
    level->myCar = bus.Get<VehicleControl>();
    auto& rides = CreateObject("Rides").Add<FreeDriveCharacterManager>();
    rides.ActiveCharcterHeader = &CreateObject("Active");
    rides.StartVehicleSide = VehicleSide::RIGHT;
    auto* customer = Instantiate(*resources::Load<Object>("People/Customer")).Get<MainCharacter>();
    rides.CurrentCharacter = customer;
    rides.ActiveCharcterPool = {customer};
    Instantiate(*resources::Load<Object>("CAMERA_SET_INGAME"));
    Object& house = CreateObject("House");
    house.SetPosition(bus.ToWorld({9, 5, 0}));
    house.Add<BoxCollider>().size = {8, 10, 40};
    Seconds(1);
    customer->Init(bus.ToWorld({2.5f, 0, 0}));
    customer->StartGetIn();

    constexpr float Wall = 1.22f, SecondRow = 1.3f; // metres from the middle
    const Object& person = customer->CharacterAnimators.front()->Owner();
    const Object &front = *bus.Find("Body/Doors/Door_Right"), &back = *bus.Find("Body/Doors/BackRight");
    Vector3 last = bus.ToLocal(person.Position());
    bool cameIn = false;
    for (float time = 0; time < 10 && !cameIn; time += FrameTime)
    {
        Frames(1);
        const Vector3 now = bus.ToLocal(person.Position());
        cameIn = last.x > Wall && now.x <= Wall;
        last = now;
    }
    ASSERT_TRUE(cameIn);
    VirtualCamera& above = *MyCarCamera::Instance()->TopCamera();
    above.Follow(0);
    const Vector3 eye = above.Owner().Position(), way = person.Position() + Up - eye;
    EXPECT_LT(bus.ToLocal(eye).x, 5) << "behind the house's wall";
    EXPECT_LT(glm::length(way), 12);
    EXPECT_GT(glm::dot(Normalized(way), above.Owner().Forward()), 0.9f);
    EXPECT_GT(last.z, bus.ToLocal(back.Position()).z);
    EXPECT_LT(last.z, bus.ToLocal(front.Position()).z);
    EXPECT_GT(std::abs(DeltaAngle(0, front.LocalAngles().y)), 50);
    EXPECT_GT(std::abs(DeltaAngle(0, back.LocalAngles().y)), 50);
    Seconds(3);
    for (const auto* each : bus.GetAllInChildren<Person>())
        if (each->Get<Animator>()->controller->path == "People/Ride")
            EXPECT_NEAR(bus.ToLocal(each->Owner().Position()).z, SecondRow, 0.3f);
    OpenWorldVariables::isMissionActive = false;
}

TEST_F(LessonTest, EndsAtAnyMomentWithoutAWord)
{
    for (const float moment : {0.0f, 0.3f, 1.5f, 2.6f, 3.6f, 4.4f, 5.2f})
    {
        SCOPED_TRACE(moment);
        log::Capture words;
        Object& copy = Instantiate(*car);
        level->myCar = copy.Get<VehicleControl>();
        lesson->vehicleCharacterSettings = copy.Get<VehicleCharacterSettings>();
        Frames(2);
        lesson->CheckForCharacterAnimation();
        Seconds(moment);
        Destroy(&copy);
        Seconds(6);
        EXPECT_EQ(words.Count(log::Level::Error) + words.Count(log::Level::Warning), 0);
    }
}

TEST_F(GettingInTest, PeopleGetOutOneAfterTheOther)
{
    Object& people = CreateObject("People", &CreateObject("Group", &car->Owner()));
    people.SetActive(false);
    auto& group = people.Add<InGameCharacterSettings>();
    for (const char* name : {"A", "B", "AtHome", "C"}) CreateObject(name, &people).Add<Animator>();
    people.SetActive(true);
    Seconds(1);
    people.Find("AtHome")->SetActive(false);
    group.StartRoutine(group.VehicleExit());
    std::string out;
    for (int tenth = 1; tenth <= 15; ++tenth)
    {
        Seconds(0.1f);
        for (const auto& one : group.Characters)
            if (one->GetBool("GetOut") && out.find(one->Owner().name) == std::string::npos)
                out += fmt::format("{} {} ", one->Owner().name, tenth);
    }
    EXPECT_EQ(out, "A 5 B 8 C 11 ");
}

// A walker stands on each foot until the other one carries the weight.
TEST_F(EngineTest, FeetOfWalkersDoNotSlide)
{
    Object& walker = Instantiate(*resources::Load<Object>("People/Paul"));
    auto* animator = walker.Get<Animator>();
    animator->controller = resources::Load<AnimatorController>("People/Pedestrian");
    animator->SetBool("Walk", true);
    Seconds(1);
    const Vector3 start = walker.Position();
    // The heels and toes of both soles. The lowest of them carries the walker.
    const auto points = [&] {
        std::vector<Vector3> all;
        for (const char* foot : {"Hips/LegLeft/ShinLeft/FootLeft", "Hips/LegRight/ShinRight/FootRight"})
            for (const float ahead : {-0.055f, 0.115f}) all.push_back(walker.Find(foot)->ToWorld({0, -0.07f, ahead}));
        return all;
    };
    float slid = 0;
    std::vector<Vector3> last = points();
    for (int i = 0; i < 208; ++i) // four times two steps
    {
        const auto carries = std::ranges::min_element(last, {}, &Vector3::y) - last.begin();
        Frames(1);
        const std::vector<Vector3> now = points();
        slid += glm::distance(now[carries], last[carries]);
        last = now;
    }
    const float walked = glm::distance(walker.Position(), start);
    EXPECT_NEAR(walked, 4.16f * 1.3f * 0.72f, 0.1f);
    EXPECT_LT(slid, walked * 0.08f);
}

// From far away, one figure stands for all the parts, and takes steps as long as the way it goes.
TEST_F(EngineTest, SomebodyFarAwayIsOneFigureThatWalks)
{
    Object& eye = CreateObject("Eye");
    eye.tag = "MainCamera";
    eye.Add<Camera>();
    Object& walker = Instantiate(*resources::Load<Object>("People/Greta"));
    const auto shown = [&] {
        std::string parts;
        for (const auto* part : walker.GetAllInChildren<MeshRenderer>())
            if (part->IsEnabled()) parts += std::string(part->part) + " ";
        return parts;
    };
    Frames(2);
    EXPECT_EQ(shown().substr(0, 5), "Hips ");
    eye.SetPosition({0, 0, -60});
    Frames(2);
    EXPECT_EQ(shown(), "FarStand ");
    std::set<std::string> steps;
    for (int i = 0; i < 52; ++i)
    {
        walker.SetPosition(walker.Position() + Forward * 0.026f);
        Frames(1);
        steps.insert(shown());
    }
    EXPECT_EQ(steps.size(), 6u);
    eye.SetPosition({0, 0, -20});
    Frames(2);
    EXPECT_EQ(shown().substr(0, 5), "Hips ");
}
