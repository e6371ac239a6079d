// Rides of the free drive, with the player's keys through people and cars: the car stops where somebody waves, and takes the passenger along.

#include "city/road_graph.h"
#include "core/services/event_manager.h"
#include "core/state/cars.h"
#include "core/state/drive_result.h"
#include "core/state/room_settings.h"
#include "core/state/run.h"
#include "core/state/settings.h"
#include "economy/score_manager.h"
#include "engine/app/app.h"
#include "engine/core/text.h"
#include "engine/ui/interface.h"
#include "freedrive/pass/entry_pass.h"
#include "freedrive/pass/free_drive_gameplay_interval_manager.h"
#include "freedrive/places/main_parker_point.h"
#include "freedrive/rides/free_drive_game_manager.h"
#include "guidance/dynamic_arrow_manager.h"
#include "guidance/minimap/minimap_ui_handler.h"
#include "older/freedrive/free_drive_revive_activated.h"
#include "services/ad_helper.h"
#include "services/firebase_initialize.h"
#include "support/engine_test.h"
#include "support/lesson_driver.h"
#include "support/scripted_services.h"
#include "support/texts.h"
#include "traffic/cars/road_car.h"
#include "traffic/cars/traffic.h"
#include "traffic/driving/city_drivers.h"
#include "ui/garage/base_garage.h"
#include "vehicle/characters/car_seats.h"
#include "vehicle/characters/character_toggle_mesh.h"
#include "vehicle/characters/person.h"

namespace
{

using KRVGameConstants::rewardCoins;

class Rides : public EngineTest
{
protected:
    static constexpr const char *Offer = "/Screens/Ride/Intro/Panel", *Reward = "/Screens/Ride/Rewards/Panel",
                                *Lost = "/Screens/RideLost/Dialog", *TimeUp = "/Screens/TimeUp/Dialog/Content",
                                *Controls = "/HUD/Controls/LeftHand/Horn";

    void Begin(const char* scene = "Level_201")
    {
        KRVGameConstants::KRVGDPRPopupShown = true;
        KRVFirebaseInitialize::FirebaseDependenciesChecked = true;
        scenes::Load(scene);
        Seconds(0.1f);
        KRVAdHelper::Instance()->GDPRPopupFlow();
        ASSERT_TRUE(
            WaitUntil([] { return IsThere("/Intro/Panel/Start") && ui::ObstacleTo("/Intro/Panel/Start").empty(); }));
        Press("Return");
        ASSERT_TRUE(WaitFor(Controls));
        for (const char* key : {"G", "X"}) Press(key); // belt, engine
    }
    static bool IsThere(const char* element) { return FindObject(element) && ui::IsShown(*FindObject(element)); }
    bool WaitFor(const char* element)
    {
        return WaitUntil([=] { return IsThere(element); });
    }
    bool WaitUntil(const std::function<bool()>& isSo)
    {
        for (float most = 20; most > 0 && !isSo(); most -= FrameTime) Frames(1);
        return isSo();
    }
    void Press(const char* key)
    {
        if (std::string_view(key).size() > 1) Seconds(0.32f); // what has just appeared takes no Return or Escape
        for (const bool isDown : {true, false}) input::SendKey(key, isDown), Frames(2);
    }

    void TakeSomebody()
    {
        const auto spot = AllPlaces().GetClosestPickupPoint(Car().Owner().Position());
        Car().Owner().SetPlace(spot->carSpawnPoint->Position(), spot->carSpawnPoint->Rotation());
        ASSERT_TRUE(WaitFor("/Screens/Ride/Intro/Panel/Accept"));
        Press("Return");
        ASSERT_TRUE(WaitFor(Controls));
    }
    // Into the bay and to a stop, until something is to be answered. Who runs into somebody on the way watches a video, and who
    // has got stuck is towed away.
    void DriveTo(const ParkingSpot& spot, const char* question)
    {
        constexpr float Stuck = 70; // seconds, longer than any light is red
        std::string where;
        for (int tries = 0; tries < 5; ++tries)
        {
            LessonDriver driver({.bay = std::pair(spot.Owner().Position(), spot.carSpawnPoint->Rotation())});
            for (float stands = 0; stands < Stuck && Car().activeControl && driver.Drive(); Frames(1))
                stands = Car().speed < 1 ? stands + FrameTime : 0;
            where += driver.Tell() + "\n";
            Seconds(1);
            if (IsThere(Lost))
                GoOn();
            else if (Car().activeControl)
                Tow();
            else
                break;
        }
        ASSERT_TRUE(WaitFor(question)) << spot.Owner().name << "\n" << where;
    }
    // Nobody else is there where the car is put.
    void Tow()
    {
        Object& car = Car().Owner();
        car.SetPosition(car.Position() - car.Forward() * 8.0f);
        Seconds(1);
    }
    // Against something that stands in the way, once the car is under way.
    void Wreck(const ParkingSpot& goal)
    {
        LessonDriver driver({.bay = std::pair(goal.Owner().Position(), goal.carSpawnPoint->Rotation())});
        for (float time = 0; time < 60 && (time < 5 || Car().speed < 30) && driver.Drive(); time += FrameTime)
            Frames(1);
        Object& wall = CreateObject("Wall");
        wall.SetPlace(Car().Owner().ToWorld({0, 1, 9}), Car().Owner().Rotation());
        wall.Add<BoxCollider>().size = {4, 2, 0.5f};
        GamePlayManager::Instance()->currentDamage = 1;
        input::SendKey("Up", true);
        EXPECT_TRUE(WaitFor(Lost));
        input::SendKey("Up", false);
        wall.Destroy();
        Seconds(0.5f);
    }
    void GoOn()
    {
        Object& car = Car().Owner();
        car.SetPosition(car.Position() + car.Right() * 7.0f); // onto the pavement
        EXPECT_TRUE(ui::Press("Watch"));
        Seconds(0.2f);
        services.ads.WatchVideo();
        Seconds(0.5f);
        EXPECT_TRUE(IsThere(Controls));
        EXPECT_EQ(GamePlayManager::Instance()->currentDamage, GamePlayManager::Instance()->maxDamage);
        ExpectOnRoad();
    }
    static void ExpectOnRoad()
    {
        const auto& roads = *city::RoadGraph::Current();
        const auto lane = roads.NearestLane(Car().Owner().Position(), Car().Owner().Forward());
        EXPECT_LT(lane.apart, roads.lanes[lane.lane].width / 2);
    }
    int People()
    {
        Frames(1);
        const auto sits = [](const Person* one) { return one->Owner().Parent() == &Car().Owner(); };
        return static_cast<int>(std::ranges::count_if(Car().Owner().GetAllInChildren<Person>(), sits));
    }
    static VehicleControl& Car() { return *GamePlayManager::Instance()->myCar; }
    static FreeDrivePointManager& AllPlaces() { return *FreeDrivePointManager::Instance(); }
    ScriptedServices services;
    static int Marked()
    {
        return static_cast<int>(std::ranges::count_if(AllPlaces().ParkingSpotList,
                                                      [](const auto& spot) { return spot->Renderer->IsActive(); }));
    }
};

TEST_F(Rides, AreNotLeftForTheGarageWithoutAQuestion)
{
    Begin();
    TakeSomebody();
    --GamePlayManager::Instance()->currentDamage;
    for (const char* answer : {"NoButton", "YesButton"})
    {
        Press("Escape");
        ASSERT_TRUE(WaitFor("/PauseWindow/Dialog"));
        Seconds(0.5f);
        const int fare = MissionVariables::ActualFareAmount - MissionVariables::DeductAmount; // after a bump
        const std::string goal = Said(MissionManager::Instance()->GetMission()->EndPointName);
        EXPECT_TRUE(ui::Shows(GlobalLocalisation::FormatText("PauseWindow.Fare", {goal, fare})));
        ASSERT_TRUE(ui::Press("Garage"));
        Seconds(0.5f);
        EXPECT_TRUE(Says("PauseWindow.Passenger.Text"));
        ASSERT_TRUE(ui::Press(answer));
        Seconds(0.5f);
        if (answer == std::string("NoButton")) Press("Escape"), Seconds(0.5f); // and on
        EXPECT_EQ(MissionManager::Instance()->IsMissionActive(), answer == std::string("NoButton"));
    }
    ASSERT_TRUE(WaitUntil([] { return scenes::Active()->name == "Garage"; }));
    Seconds(1);
    Press("Escape");
    const auto isBack = [] { return GamePlayManager::Instance() && scenes::IsLoaded("Level_201"); };
    EXPECT_TRUE(WaitUntil(isBack));

    // Without a passenger nobody is asked; and in another car it is still day.
    ASSERT_TRUE(
        WaitUntil([] { return IsThere("/Intro/Panel/Start") && ui::ObstacleTo("/Intro/Panel/Start").empty(); }));
    Press("Return");
    ASSERT_TRUE(WaitFor(Controls));
    const int before = *KRVGameConstants::driveResult.purseBefore;
    ScoreManager::SetCoinBalance(before + 146);
    KRVGameConstants::coinsEarned_OpenWorld = 40;
    Press("Escape");
    Seconds(0.5f);
    ASSERT_TRUE(ui::Press("Garage"));
    ASSERT_TRUE(WaitUntil([] { return BaseGarage::Instance() && BaseGarage::Instance()->CurrentVisibleCar(); }));
    ScoreManager::SetCoinBalance(before + 46); // spent there
    BaseGarage::Instance()->SelectCar();
    EXPECT_TRUE(WaitUntil(isBack));
    EXPECT_EQ(ScoreManager::GetCoinBalance() - *KRVGameConstants::driveResult.purseBefore, 146) << "of the whole drive";
    EXPECT_EQ(KRVGameConstants::coinsEarned_OpenWorld, 40);
}

// Whoever lets go of everything gets there by himself, and runs into nobody. Without the assistant the car rolls out again.
TEST_F(Rides, BeginForWhoeverRollsOntoTheSpot)
{
    Begin();
    const auto spot = AllPlaces().ParkingSpotList[10];
    const Object& bay = *spot->carSpawnPoint;
    const auto& check = *spot->Get<MainParkerPoint>();
    // How many metres before the middle the car has parked, if it has.
    const auto rollIn = [&](const char* key, float speed = 5) -> std::optional<float> {
        Car().Owner().SetPlace(bay.ToWorld({0.4f, 0.1f, -5}), bay.Rotation());
        Car().myRigidbody->SetVelocity(bay.Forward() * speed);
        input::SendKey(key, true);
        float left = 0;
        for (float time = 0; time < 4 && !check.IsParked; time += FrameTime, Frames(1))
            left = -bay.ToLocal(Car().Owner().Position()).z;
        input::SendKey(key, false);
        return check.IsParked ? std::optional(left) : std::nullopt;
    };
    for (const char* touched : {"Up", "Left"}) EXPECT_FALSE(rollIn(touched)) << touched;
    KRVGameConstants::AutoParkingOn = false;
    EXPECT_FALSE(rollIn(""));
    KRVGameConstants::AutoParkingOn = true;
    for (const float speed : {5, 9})
    {
        EXPECT_NEAR(rollIn("", speed).value_or(5), 0, 0.5f) << speed;
        ASSERT_TRUE(WaitFor(Offer));
        Press("Escape");
        ASSERT_TRUE(WaitFor(Controls));
        Car().Owner().SetPosition(bay.ToWorld({0, 0.3f, -30}));
        Seconds(0.5f);
    }
    Object& somebody = Instantiate(*resources::Load<Object>("People/Anna"));
    somebody.SetPosition(bay.ToWorld({0, 0, 1.2f}));
    const int health = GamePlayManager::Instance()->currentDamage;
    EXPECT_GT(rollIn("").value_or(0), 1);
    EXPECT_EQ(GamePlayManager::Instance()->currentDamage, health);
}

// However the car stands, and whatever the display has shown before: there a car on offer has doors too.
TEST_F(Rides, BeginWithThePassengerInTheCar)
{
    KRVGameConstants::CurrentCar = "ts_spt_004"; // with one door for passengers
    Begin();
    drive::LostBy(Loss::Pedestrian);
    GamePlayManager::Instance()->LoseTheGame();
    Seconds(3); // first one sees who was hit
    GoOn();
    struct Stand
    {
        int place;
        float turned, right, ahead; // degrees and metres, from a car that has parked well
    };
    for (const Stand& stand : std::initializer_list<Stand>{{10, 40, 0.4f, -0.8f},
                                                           {11, -60, -0.8f, 1},
                                                           {1, 150, 1.2f, 1},
                                                           {23, 10, 1.5f, -1.5f},
                                                           {28, 90, 0, 0},
                                                           {32, 180, 0.3f, 0.3f}})
    {
        const auto spot = AllPlaces().ParkingSpotList[stand.place];
        const Object& bay = *spot->carSpawnPoint;
        Object& car = Car().Owner();
        car.SetPlace(bay.ToWorld({stand.right, 0.2f, stand.ahead}), bay.Rotation() * AngleAxis(stand.turned, Up));
        ASSERT_TRUE(WaitFor("/Screens/Ride/Intro/Panel/Accept")) << spot->Owner().name;
        const auto passenger = FreeDriveCharacterManager::Instance()->CurrentCharacter;
        Press("Return");
        EXPECT_LT(glm::distance(passenger->CharacterAnimators.front()->Owner().Position(),
                                spot->CharacterPoint->EntryPoint()),
                  0.1f)
            << "whoever has ridden before waits at the kerb again";
        const float Patience = std::abs(stand.turned) < 90 ? 7 : 11; // seconds; the longer one leads around the car
        for (float time = 0; time < Patience && !IsThere(Controls); time += FrameTime) Frames(1);
        EXPECT_TRUE(IsThere(Controls)) << spot->Owner().name;
        EXPECT_EQ(People(), 2) << spot->Owner().name << ": the driver and the passenger";
        EXPECT_FALSE(passenger->CharacterToggleMesh->IsShown());

        car.SetPosition(bay.ToWorld({-2.8f, 0.3f, 22}));
        Frames(2);
        FreeDriveGameManager::Instance()->AbortMission();
        EXPECT_EQ(People(), 1) << "the driver goes on alone";
        Seconds(0.5f);
    }
}

TEST_F(Rides, LetThePassengerOutByADoorOfHisOwnWhicheverWayTheCarStands)
{
    for (const char* name : {"sq_hbk_001", KRVGameConstants::DefaultCar}) // with two doors, and with four
    {
        KRVGameConstants::CurrentCar = name;
        Begin();
        TakeSomebody();
        const auto passenger = FreeDriveCharacterManager::Instance()->CurrentCharacter->CharacterAnimators.front();
        const Object& bay = *AllPlaces().DropPoint->carSpawnPoint;
        Car().Owner().SetPlace(bay.Position(), bay.Rotation() * AngleAxis(180, Up));
        const auto& doors = Car().Get<CarSeats>()->doors;
        float beside = 0; // metres from the middle of the car to whoever stands outside, on the side of the open door
        for (float time = 0; time < 8 && !IsThere(Reward); time += FrameTime)
        {
            Frames(1);
            EXPECT_EQ(doors[0]->LocalAngles().y, 0) << name << ": the driver's";
            const float side = Car().Owner().ToLocal(passenger->Owner().Position()).x;
            for (const auto& door : doors)
                if (door && std::abs(DeltaAngle(0, door->LocalAngles().y)) > 50)
                    beside = side * glm::sign(door->LocalPosition().x);
        }
        EXPECT_GT(beside, 1) << name;
    }
}

TEST_F(Rides, SeatAPassengerWhoNeverReachesTheDoor)
{
    Begin();
    const Object& bay = *AllPlaces().ParkingSpotList[12]->carSpawnPoint;
    Car().Owner().SetPlace(bay.Position(), bay.Rotation());
    ASSERT_TRUE(WaitFor("/Screens/Ride/Intro/Panel/Accept"));
    FreeDriveCharacterManager::Instance()->CurrentCharacter->CharacterAnimators.front()->SetEnabled(false);
    Press("Return");
    ASSERT_TRUE(WaitFor(Controls));
    EXPECT_EQ(People(), 2);
}

// After a repair the car stands on the road again.
TEST_F(Rides, GoOnFromTheRiverFromTheRoofAndFromBeyondTheLand)
{
    Begin();
    TakeSomebody();
    Object& car = Car().Owner();
    const Quaternion upright = car.Rotation(), onRoof = upright * AngleAxis(175, Forward);
    const Vector3 street = car.Position();
    for (const auto& [place, turn] :
         {std::pair(Vector3(60, 1, 70), upright), {street + Up * 1.2f, onRoof}, {{800, 1, 0}, upright}})
    {
        car.SetPlace(place, turn);
        ASSERT_TRUE(WaitFor(Lost)) << place.x;
        GoOn();
        EXPECT_GT(car.Up().y, 0.9f) << place.x;
        EXPECT_GT(car.Position().y, -0.5f) << place.x;
        Seconds(4); // until it can be damaged again
    }
}

// One question after the other: the passenger neither gets out of a wreck nor asks one for a ride.
TEST_F(Rides, WaitForALostDriveToGoOn)
{
    Begin();
    TakeSomebody();
    const Object& bay = *AllPlaces().DropPoint->carSpawnPoint;
    Car().Owner().SetPlace(bay.Position(), bay.Rotation());
    constexpr int Fare = 200, Half = Fare / 2; // nothing is left of it
    MissionVariables::ActualFareAmount = Fare;
    MissionVariables::DeductAmount = Fare;
    GamePlayManager::Instance()->currentDamage = 0;
    GamePlayManager::Instance()->LoseTheGame(); // against the kerb
    ASSERT_TRUE(WaitFor(Lost));
    EXPECT_TRUE(ui::Shows(GlobalLocalisation::FormatText("RideLost.Cost", {Half})));
    Seconds(4);
    EXPECT_TRUE(MissionManager::Instance()->IsMissionActive());
    EXPECT_FALSE(IsThere(Reward));
    GoOn();
    EXPECT_EQ(FareNow(), Half);
}

TEST_F(Rides, MeetOtherCarsInEachDrive)
{
    std::set<int> lanes;
    for (int drive = 0; drive < 2; ++drive)
    {
        scenes::Load("Level_201");
        ASSERT_TRUE(
            WaitUntil([] { return CityDrivers::Get().Drivers() && !CityDrivers::Get().Drivers()->cars.empty(); }));
        lanes.insert(CityDrivers::Get().Drivers()->cars.front().lane);
        scenes::Load("Street");
        Seconds(0.5f);
    }
    EXPECT_EQ(lanes.size(), 2u);
}

// Where the game has parked the car, nobody has to be told to.
TEST_F(Rides, LeadOnWithoutBlame)
{
    Begin();
    TakeSomebody();
    Car().Owner().SetPlace(AllPlaces().DropPoint->carSpawnPoint->Position(),
                           AllPlaces().DropPoint->carSpawnPoint->Rotation());
    ASSERT_TRUE(WaitFor(Reward));
    Seconds(3);
    Press("Return");
    ASSERT_TRUE(WaitFor(Controls));
    for (int i = 0; i < 60; ++i, Seconds(0.1f))
        ASSERT_FALSE(ui::Shows(text::ToUpper(Said("Ride.IntoField"), "en"))) << i;
}

TEST_F(Rides, TellWhereToAndForHowMuch)
{
    Begin();
    const char* Ticket = "/HUD/Controls/Ride";
    EXPECT_FALSE(IsThere(Ticket));
    TakeSomebody();
    Frames(2);
    EXPECT_TRUE(IsThere(Ticket));
    const std::string goal = MissionManager::Instance()->GetMission()->EndPointName;
    EXPECT_TRUE(Says(goal));
    EXPECT_EQ(services.analytics.Last("start_misssion").Text("end_target_point"), Said(goal));
    const int fare = MissionVariables::ActualFareAmount;
    const auto pays = [](int coins) { return ui::Shows(fmt::format("{} ", coins)); };
    EXPECT_TRUE(pays(fare));
    --GamePlayManager::Instance()->currentDamage; // a bump
    Frames(2);
    EXPECT_TRUE(pays(fare - MissionVariables::DeductAmount));
    EXPECT_TRUE(ui::Shows(fmt::format("−{}", MissionVariables::DeductAmount.Get())));
}

TEST_F(Rides, TheMapExplainsTheSignOfWaitingPeopleWhileItShowsSome)
{
    Begin();
    for (const bool isAlone : {true, false})
    {
        if (!isAlone) TakeSomebody();
        ASSERT_TRUE(WaitUntil([] { return ui::ObstacleTo("/Minimap/Map/Small/Tap").empty(); }));
        Press("M");
        Seconds(0.5f);
        EXPECT_TRUE(Says("Place.Park"));
        EXPECT_EQ(Says("Map.Passenger"), isAlone);
        EXPECT_EQ(Says("Map.DriveOn"), !isAlone) << "the way to the goal is shown already";
        EXPECT_FALSE(Says("Map.Drive"));
        Press("M");
        Seconds(0.5f);
    }
}

// A flower bed under the car lifts its wheels off the ground, and neither gas nor reverse helps.
TEST_F(Rides, GoOnFromWhateverHoldsTheCarFast)
{
    Begin();
    TakeSomebody();
    Object &car = Car().Owner(), &bed = Instantiate(*resources::Load<Object>("Plants/FlowerBed"));
    bed.SetPlace(car.ToWorld({6, 0, 0}), car.Rotation() * AngleAxis(90, Up));
    bed.SetLocalScale({1, 1.6f, 1});
    car.SetPosition(bed.Position() + Up * 0.8f);
    Seconds(2);
    const Vector3 held = car.Position();
    for (int press = 0; press < 14; ++press) // in small steps
    {
        input::SendKey("Up", true);
        Seconds(0.6f);
        input::SendKey("Up", false);
        Seconds(0.3f);
        if (press == 4) EXPECT_LT(glm::distance(car.Position(), held), 1) << "it hangs there";
    }
    ExpectOnRoad();
    EXPECT_TRUE(ui::Shows(text::ToUpper(Said("Rules.Freed"), "en")));
    EXPECT_TRUE(MissionManager::Instance()->IsMissionActive()) << "the passenger still rides along";
    EXPECT_FALSE(IsThere(Lost));
}

// Nobody has to press the brake to be told of it, and nobody is towed while he reads.
TEST_F(Rides, GiveTimeToBackOffAPostAndThenARestFromTheGas)
{
    Begin();
    const std::string told = text::ToUpper(Said("Rules.NoWay"), "en"), freed = text::ToUpper(Said("Rules.Freed"), "en");
    Object &car = Car().Owner(), &post = CreateObject("Post");
    post.SetPlace(car.ToWorld({0, 1, 4}), car.Rotation());
    post.Add<BoxCollider>().size = {0.4f, 2, 0.4f};
    for (const bool backsUp : {true, false})
    {
        input::SendKey("Up", true);
        ASSERT_TRUE(WaitUntil([&] { return ui::Shows(told); }));
        Seconds(4);
        int frames = 0;
        for (float time = 0; time < 6; time += FrameTime) Frames(1), frames += ui::Shows(told);
        EXPECT_GT(static_cast<float>(frames) * FrameTime, 5) << "it stays as long as he tries";
        const Vector3 stuck = car.Position();
        EXPECT_LT(glm::distance(stuck, post.Position()), 5);
        if (!backsUp) break;
        input::SendKey("Up", false);
        input::SendKey("S", true);
        Seconds(2);
        input::SendKey("S", false);
        EXPECT_GT(glm::distance(car.Position(), stuck), 1.5f) << "one press does it, as the words say";
        Seconds(1);
    }
    ASSERT_TRUE(WaitUntil([&] { return ui::Shows(freed); }));
    EXPECT_FALSE(ui::Shows(told));
    const Vector3 place = car.Position();
    EXPECT_GT(glm::distance(place, post.Position()), 6);
    ExpectOnRoad();
    Seconds(3);
    EXPECT_LT(glm::distance(car.Position(), place), 0.7f) << "the gas is still held since before";
    input::SendKey("Up", false);
    Frames(3);
    input::SendKey("Up", true);
    Seconds(2);
    EXPECT_GT(glm::distance(car.Position(), place), 1.5f);
    input::SendKey("Up", false);
}

// Slowly, and right past the bay.
TEST_F(Rides, LeadBackToSomebodyWhoWasPassed)
{
    Begin();
    scenes::Unload("Peds");
    for (Traffic* traffic : FindComponents<Traffic>()) traffic->Owner().Destroy();
    const city::RoadGraph& roads = *city::RoadGraph::Current();
    const auto spot = AllPlaces().GetClosestPickupPoint(Car().Owner().Position());
    const Object& bay = *spot->carSpawnPoint;
    const city::LanePlace before = roads.Ahead(roads.NearestLane(bay.Position(), bay.Forward()), -20);
    Car().Owner().SetPlace(roads.PositionOf(before) + Up * 0.3f, LookRotation(roads.WayOf(before)));
    ASSERT_TRUE(WaitUntil([] { return ui::ObstacleTo("/Minimap/Map/Small/Tap").empty(); }));
    Press("M");
    Seconds(0.5f);
    MiniMapItem* somebody = nullptr;
    for (const auto& item : MiniMapItem::All())
        if (item->isAtKerb && glm::distance(item->Owner().Position(), spot->Owner().Position()) < 1) somebody = item;
    ASSERT_TRUE(somebody);
    somebody->icon->Owner().name = "Somebody"; // there are more
    ASSERT_TRUE(ui::Press("Somebody"));
    Seconds(0.3f);
    ASSERT_TRUE(ui::Press("/Minimap/Map/Large/Buttons/Drive"));
    Seconds(0.5f);
    const auto wayLeft = [] { return DynamicArrowManager::instance->arrowController->WayLeft(); };
    EXPECT_LT(wayLeft(), 30);
    const auto passed = [&] { return bay.ToLocal(Car().Owner().Position()).z > 15; };
    for (float time = 0; time < 40 && !passed(); time += FrameTime)
    {
        const Object& car = Car().Owner();
        const city::LanePlace ahead = roads.Ahead(roads.NearestLane(car.Position(), bay.Forward()), 8);
        const float aside = car.ToLocal(roads.PositionOf(ahead)).x;
        input::SendKey("Up", Car().speed < 7);
        input::SendKey("Left", aside < -0.4f);
        input::SendKey("Right", aside > 0.4f);
        Frames(1);
    }
    for (const char* key : {"Up", "Left", "Right"}) input::SendKey(key, false);
    ASSERT_TRUE(passed());
    EXPECT_TRUE(DynamicArrowManager::instance->IsGuiding());
    EXPECT_GT(wayLeft(), 60) << "round the block";
    EXPECT_TRUE(MinimapUIHandler::Instance()->miniMap->pointer);
}

TEST_F(Rides, EndWithTheirTimeOnlyWhereThePlayerSaysSo)
{
    Begin();
    KRVGameConstants::coinsEarned_OpenWorld = KRVGameConstants::bluePrintsEarned_Openworld =
        40; // the panel has much to say
    entry_pass::StartTimer();
    FindComponent<FreeDriveGameplayIntervalManager>()->countDownTimer = 1;
    ASSERT_TRUE(WaitFor(TimeUp));
    Seconds(0.5f);
    Press("Escape");
    Seconds(0.5f);
    EXPECT_TRUE(Says("TimeUp.End.Text"));
    Press("Escape");
    Seconds(0.5f);
    EXPECT_FALSE(Says("TimeUp.End.Text"));
    EXPECT_TRUE(IsThere(TimeUp)) << "he has only looked";
    Press("Escape");
    Seconds(0.5f);
    ASSERT_TRUE(ui::Press("YesButton"));
    EXPECT_TRUE(WaitUntil([] { return scenes::IsLoaded("GameOver"); }));
}

TEST_F(Rides, TellWhyTheWayGoesOnPastAStopAcrossTheStreet)
{
    Begin();
    TakeSomebody();
    const city::RoadGraph& roads = *city::RoadGraph::Current();
    const Object& bay = *AllPlaces().DropPoint->carSpawnPoint;
    const city::LanePlace across = roads.NearestLane(bay.Position(), -bay.Forward());
    Car().Owner().SetPlace(roads.PositionOf(across) + Up * 0.3f, LookRotation(roads.WayOf(across)));
    const std::string told = text::ToUpper(Said("Ride.OtherSide"), "en");
    EXPECT_TRUE(WaitUntil([&] { return ui::Shows(told); }));
}

// Nothing in the game raises these yet.
TEST_F(Rides, BeginAgainWhereTheCarStands)
{
    Begin();
    TakeSomebody();
    for (const auto& [again, state] : {std::pair(&GameEvent::ReTryGame, MissionState::ReTry),
                                       {&GameEvent::RePlayGame, MissionState::RePlay},
                                       {&GameEvent::ReTryGameWithNewCar, MissionState::ReTryWtihNewCar}})
    {
        GamePlayManager::Instance()->currentDamage = 1;
        (*again)();
        Seconds(1);
        EXPECT_FALSE(Car().activeControl);
        EXPECT_EQ(People(), 1) << "he gets in once more";
        EXPECT_TRUE(WaitUntil([] { return Car().activeControl; }));
        EXPECT_EQ(People(), 2);
        EXPECT_EQ(MissionManager::Instance()->GetMission()->CurrentState(), state);
        EXPECT_EQ(GamePlayManager::Instance()->currentDamage, GamePlayManager::Instance()->maxDamage);
    }
    const Object& bay = *AllPlaces().DropPoint->carSpawnPoint;
    Car().Owner().SetPlace(bay.Position(), bay.Rotation());
    ASSERT_TRUE(WaitFor(Reward));
    const int coins = ScoreManager::GetCoinBalance();
    GameEvent::RePlayGame();
    EXPECT_TRUE(WaitUntil([] { return Car().activeControl; }));
    EXPECT_TRUE(MissionManager::Instance()->IsMissionActive());
    EXPECT_EQ(People(), 2);
    EXPECT_EQ(ScoreManager::GetCoinBalance(), coins);
}

TEST_F(Rides, PayOnceAndAsSoonAsTheCarHasStopped)
{
    Begin();
    TakeSomebody();
    const int before = ScoreManager::GetCoinBalance();
    const auto bay = AllPlaces().DropPoint->carSpawnPoint;
    Car().Owner().SetPlace(bay->Position(), bay->Rotation());
    ASSERT_TRUE(WaitUntil([] { return !Car().activeControl; }));
    const int paid = ScoreManager::GetCoinBalance();
    EXPECT_GT(paid, before) << "the passenger still gets out";
    ASSERT_TRUE(WaitFor(Reward));
    EXPECT_EQ(ScoreManager::GetCoinBalance(), paid);
    EXPECT_EQ(paid - before, rewardCoins);
    EXPECT_TRUE(ui::Press("/Screens/Ride/Rewards/Panel/Home"));
    EXPECT_TRUE(WaitUntil([] { return scenes::Active()->name == "GameOver"; })) << "which tells the sum of the drive";
}

TEST_F(Rides, HaveButtonsForDevelopers)
{
    for (const bool isDeveloper : {false, true})
    {
        app::SetDevelopmentEditor(isDeveloper);
        Begin();
        const auto spot = AllPlaces().GetClosestPickupPoint(Car().Owner().Position());
        Car().Owner().SetPlace(spot->carSpawnPoint->Position(), spot->carSpawnPoint->Rotation());
        ASSERT_TRUE(WaitFor("/Screens/Ride/Intro/Panel/Accept"));
        Seconds(0.5f);
        EXPECT_EQ(IsThere("/Screens/Ride/Intro/Panel/OtherText"), isDeveloper);
    }
    const auto sentence = [] { return FindObject("/Screens/Ride/Intro/Panel/Sentence")->Get<Text>()->text; };
    const std::string before = sentence();
    ASSERT_TRUE(ui::Press("OtherText"));
    Frames(2);
    EXPECT_NE(sentence(), before);
    EXPECT_TRUE(ui::Shows("Text : 3")) << "the first two passengers had one each";
    Press("Return");
    ASSERT_TRUE(WaitFor(Controls));
    const auto bay = AllPlaces().DropPoint->carSpawnPoint;
    Car().Owner().SetPlace(bay->Position(), bay->Rotation());
    ASSERT_TRUE(WaitFor(Reward));
    Seconds(1);
    ASSERT_TRUE(ui::Press("NextPlace"));
    ASSERT_TRUE(WaitFor(Offer));
    EXPECT_FALSE(IsThere(Reward));
    EXPECT_GT(glm::distance(Car().Owner().Position(), bay->Position()), 20);
}

TEST_F(Rides, OfTheOlderSelectsHaveCarsAndScreensOfTheirOwn)
{
    Begin("Level_free");
    const Object &taxi = *FindObject("/OwnCars/Taxi"), &police = *FindObject("/OwnCars/Police");
    const Vector3 byTaxi = taxi.Position(), byPolice = police.Position();
    Seconds(4);
    EXPECT_GT(glm::distance(taxi.Position(), byTaxi), 5);
    EXPECT_LT(glm::distance(police.Position(), byPolice), 1) << "it rests until the player comes near";
    TakeSomebody();
    for (const char* way : {"Alone", "GiveUp"})
    {
        GamePlayManager::Instance()->currentDamage = 0;
        GamePlayManager::Instance()->LoseTheGame();
        ASSERT_TRUE(WaitFor("/OlderRideLost/Panel"));
        EXPECT_FALSE(IsThere(Lost));
        ASSERT_TRUE(ui::Press(way));
        Seconds(0.5f);
        EXPECT_FALSE(IsThere("/OlderRideLost/Panel"));
        if (way != std::string("Alone")) break;
        EXPECT_TRUE(IsThere(Controls));
        EXPECT_EQ(MissionManager::Instance()->GetMission()->CurrentState(), MissionState::Aborted);

        Object& timeUp = CreateObject("TimeUp");
        timeUp.SetActive(false);
        timeUp.SetParent(FindObject("/Screens/TimeUp"));
        timeUp.Add<FreeDriveReviveActivated>();
        timeUp.SetActive(true);
        Seconds(0.5f);
        ASSERT_TRUE(ui::Press("/Screens/TimeUp/Dialog/Content/Ways/Watch"));
        Seconds(0.2f);
        services.ads.WatchVideo();
        Seconds(0.5f);
        TakeSomebody();
    }
    EXPECT_TRUE(WaitUntil([] { return scenes::IsLoaded("GameOver"); }));
}

TEST_F(Rides, FollowEachOther)
{
    const bool isSample = std::getenv("SAMPLE_OF_DAY"); // two rides through empty streets
    const int rides = isSample ? 2 : 10;
    Begin();
    if (isSample)
    {
        scenes::Unload("Peds");
        for (Traffic* traffic : FindComponents<Traffic>()) traffic->Owner().Destroy();
    }
    DriveTo(*AllPlaces().GetClosestPickupPoint({-147, 0, -338}), Offer);
    std::set<std::string> told;
    for (int ride = 0; ride < rides; ++ride)
    {
        ASSERT_TRUE(WaitUntil([] { return IsThere(Offer) || IsThere(TimeUp); })) << ride;
        if (IsThere(TimeUp)) // half an hour is over, and the car drives on
        {
            EXPECT_TRUE(ui::Press("/Screens/TimeUp/Dialog/Content/Ways/Watch"));
            Seconds(0.2f);
            services.ads.WatchVideo();
            EXPECT_TRUE(WaitFor(Offer)) << "somebody waits here still";
        }
        EXPECT_FALSE(Car().activeControl);
        EXPECT_FALSE(IsThere(Controls));
        EXPECT_TRUE(WaitUntil([] { return IsThere("/Screens/Ride/Intro/Panel/Accept"); }));
        if (ride == 1)
        {
            const auto here = AllPlaces().PickUpPoint;
            Press("Escape");
            Seconds(3);
            EXPECT_FALSE(IsThere(Offer)) << "he has said no";
            EXPECT_TRUE(IsThere(Controls));
            DriveTo(*AllPlaces().GetClosestPickupPoint(here->Owner().Position(), here), Offer);
        }
        Press("Return");
        ASSERT_TRUE(WaitFor(Controls)) << ride;
        EXPECT_EQ(Marked(), 1);
        EXPECT_EQ(Car().accelFwd + Car().accelBack, 0) << "nobody presses a pedal";
        const auto from = AllPlaces().PickUpPoint, goal = AllPlaces().DropPoint;
        if (ride == 2)
        {
            Wreck(*goal);
            GoOn();
            EXPECT_EQ(MissionManager::Instance()->GetMission()->CurrentState(), MissionState::Active);
        }
        if (ride == 4)
        {
            Wreck(*goal);
            EXPECT_TRUE(ui::Press("Alone"));
            Seconds(1);
            EXPECT_TRUE(IsThere(Controls));
            EXPECT_EQ(MissionManager::Instance()->GetMission()->CurrentState(), MissionState::Aborted);
            DriveTo(*AllPlaces().GetClosestPickupPoint(from->Owner().Position(), from), Offer);
            continue;
        }
        told.insert(from->Owner().name + " " + goal->Owner().name);

        DriveTo(*goal, Reward);
        const int fare = MissionVariables::ActualFareAmount, hits = MissionVariables::damageCount;
        EXPECT_EQ(rewardCoins, std::max(fare - hits * MissionVariables::DeductAmount, 0));
        EXPECT_FALSE(MissionManager::Instance()->IsMissionActive());
        EXPECT_EQ(ui::Shows("with a new bumper"), ride == 2);
        EXPECT_EQ(KRVGameConstants::driveResult.currentStarCount == 1, ride == 2 || hits > 2);
        EXPECT_EQ(Says("Ride.Perfect"), hits == 0 && ride != 2);
        fmt::print("{} {} to {}: fare {}, hits {}\n", ride, from->Owner().name, goal->Owner().name, fare, hits);
        Press("Return");
        Seconds(0.5f);
        if (services.ads.onScreen) services.ads.CloseVideo(); // a page of adverts
    }
    EXPECT_GE(std::ssize(told), rides - 1) << "never the same ride";
}

// No tree or flower bed stands in the way that the arrows show.
TEST_F(Rides, LeaveTheirBayForTheLane)
{
    Begin();
    FindObject("/CarBluePrints")->Destroy(); // enough for a new car lie on this tour
    constexpr float Half = 0.9f;             // of a car's width, metres
    const city::RoadGraph& roads = *city::RoadGraph::Current();
    const auto isFree = [&](Vector3 place) {
        const city::Lane& lane = roads.lanes[roads.NearestLane(place).lane];
        return lane.right != city::None || lane.line.NearestTo(place).right < lane.width / 2 - Half ||
               std::ranges::any_of(roads.bays, [&](const city::Bay& bay) {
                   const Vector3 away = place - bay.position;
                   return glm::length(away) < city::Bay::Length &&
                          std::abs(glm::dot(away, bay.way)) < city::Bay::Length / 2;
               });
    };
    for (const auto& spot : AllPlaces().ParkingSpotList)
    {
        Car().Owner().SetPlace(spot->carSpawnPoint->Position(), spot->carSpawnPoint->Rotation());
        ASSERT_TRUE(WaitFor("/Screens/Ride/Intro/Panel/Accept")) << spot->Owner().name;
        const auto& arrows = DynamicArrowManager::Instance().Owner().Find("Arrows(Clone)")->Get<LineRenderer>()->points;
        EXPECT_GT(arrows.size(), 10u) << spot->Owner().name;
        EXPECT_TRUE(std::ranges::all_of(arrows, isFree)) << spot->Owner().name;
        Press("Escape");
        ASSERT_TRUE(WaitFor(Controls));
    }
}

TEST_F(Rides, HaveRoomForABus)
{
    Begin();
    constexpr float Half = 9; // metres of three bays
    for (const auto& spot : AllPlaces().ParkingSpotList)
        for (Collider* thing :
             physics::OverlapSphere(spot->carSpawnPoint->Position(), 2 * Half, {}, physics::Triggers::Ignored))
        {
            const std::string& name = thing->Owner().name;
            const Vector3 place = spot->carSpawnPoint->ToLocal(thing->Owner().Position());
            const std::string where = fmt::format("{} {} {:.1f} {:.1f}", spot->Owner().name, name, place.x, place.z);
            if (name.starts_with("StreetLamp") && place.x > 0 && place.x < 2.5f)
                EXPECT_GT(std::abs(place.z - 4.1f), 0.7f) << where << ": at its doorway";
            const bool isPost = name.starts_with("Sign") || name.starts_with("StreetLamp");
            if (isPost && place.z < -Half && place.z > -Half - 3)
                EXPECT_GT(std::abs(place.x), 1.2f) << where << ": where it turns in";
        }
}

}
