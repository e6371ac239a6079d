// The garage as a player walks through it.

#include "ui/garage/base_garage.h"

#include "core/state/cars.h"
#include "core/state/economy.h"
#include "core/state/progress.h"
#include "economy/score_manager.h"
#include "engine/app/screen.h"
#include "engine/audio/audio.h"
#include "engine/input/input.h"
#include "engine/net/http.h"
#include "engine/render/camera.h"
#include "engine/ui/interface.h"
#include "engine/ui/text.h"
#include "freedrive/pass/entry_pass.h"
#include "garage/car_deal.h"
#include "garage/car_turn.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "levels/level_data_manager.h"
#include "races/challenge_data.h"
#include "services/firebase_initialize.h"
#include "support/engine_test.h"
#include "support/scripted_services.h"
#include "vehicle/looks/car_customisation.h"

#include <set>

using namespace KRVGameConstants;

namespace
{

class GarageTest : public EngineTest
{
protected:
    void Open()
    {
        scenes::Load("Garage");
        Frames(4);
        garage = BaseGarage::Instance();
    }
    void Press(const char* element)
    {
        EXPECT_TRUE(ui::Press(element));
        Seconds(0.5f);
    }
    // The car that stands there, which must be the one that is told of.
    std::string OnShow() const
    {
        const std::string shown = garage->CurrentCarScript()->carName;
        EXPECT_EQ(shown, garage->Car()->CarName);
        return shown;
    }

    Ref<BaseGarage> garage;
};

}

TEST_F(GarageTest, ThePlayerWalksThroughAllCategories)
{
    CurrentCar = "hm_hbk_011";
    Open();
    EXPECT_EQ(OnShow(), "hm_hbk_011");
    std::string told;
    garage->_vehicleChanged.Add(garage.Get(), [&](const DynamicCarProperties& car) { told = car.CarName; });
    Press("Previous");
    EXPECT_EQ(OnShow(), "sq_hbk_001");
    EXPECT_EQ(told, "sq_hbk_001");
    Press("Previous");
    Press("Previous");
    EXPECT_EQ(OnShow(), "cg_911_001_A") << "before the first one lies the last one of another category";
    Press("Next");
    EXPECT_EQ(OnShow(), "ts_suv_002") << "the way back";
    Press("Previous");
    Press("Garage/Up");
    EXPECT_EQ(OnShow(), "ts_suv_002") << "the first one of the first category";
    Press("Garage/Down");
    Press("Garage/Categories/Panel/Sport");
    EXPECT_EQ(OnShow(), "ts_cup_002");
    Press("Garage/Up");
    Press("Garage/Up");
    Press("Garage/Up");
    EXPECT_EQ(garage->Category(), VehicleCategory::HeavyDuty);
    Press("Garage/Categories/Panel/Economy");
    EXPECT_EQ(OnShow(), "hm_hbk_011") << "the player's own car";
    Seconds(2);
    EXPECT_FLOAT_EQ(FindObject("/Roundhouse/Hall")->LocalAngles().y, 56) << "the gate of the category stands behind it";
    EXPECT_EQ(CurrentCar, "hm_hbk_011") << "looking changes nothing";
}

TEST_F(GarageTest, AnEmptyCategoryIsPassedOver)
{
    Open();
    const VehicleCategory first = garage->Category();
    Press("Garage/Up");
    const VehicleCategory second = garage->Category();
    Press("Garage/Down");
    CarDynamicData::Instance()->SortedCategoryCars[static_cast<size_t>(second)].SortedCarsList.clear();
    Press("Garage/Up");
    EXPECT_NE(garage->Category(), first);
    EXPECT_NE(garage->Category(), second);
    Press("Garage/Down");
    EXPECT_EQ(garage->Category(), first);
}

TEST_F(GarageTest, WhatHisOwnCarCanDoStandsBesideAllOthers)
{
    Open();
    const std::string own = "speed " + std::to_string(garage->Car()->Speed);
    EXPECT_FALSE(ui::Shows(own));
    Press("Next");
    EXPECT_TRUE(ui::Shows(own));
    Press("Previous");
    EXPECT_FALSE(ui::Shows(own));
}

TEST_F(GarageTest, ABoughtCarIsDrivenNextAndAfterARestart)
{
    Open();
    Press("Next");
    Press("Next");
    const int price = garage->Car()->CoinValue;
    preferences::SetInt(KEY_COINBALANCE, price + 10);
    EXPECT_FALSE(ui::IsShown(*FindObject("/Garage/Actions/Select")));
    Press("Garage/Actions/Coins");
    Press("NoButton");
    EXPECT_FALSE(IsCarUnlocked("hm_hbk_011"));
    Press("Garage/Actions/Coins");
    Press("YesButton");
    EXPECT_TRUE(IsCarUnlocked("hm_hbk_011"));
    EXPECT_EQ(preferences::GetInt(KEY_COINBALANCE), 10);
    EXPECT_FALSE(ui::IsShown(*FindObject("/Garage/Actions/Coins"))) << "it can't be paid twice";
    Press("Garage/Actions/Select");
    EXPECT_EQ(scenes::Active()->name.substr(0, 9), "Main_Menu");

    Restart();
    Open();
    EXPECT_EQ(OnShow(), "hm_hbk_011");
}

TEST_F(GarageTest, OnlyThePlayersOwnCarIsOneToKeep)
{
    const std::string car = "ts_sed_005";
    const auto label = [](const std::string& button) {
        return FindObject("/Garage/Actions/" + button + "/Label")->Get<Text>()->text;
    };
    const auto lookAt = [&](const std::string& name) {
        garage->SetCarCategory(CarDynamicData::Find(name)->CarCategory);
        while (OnShow() != name) garage->_Next();
        Frames(2);
    };
    for (const auto& way : {std::optional<CarTurn>(), {CarTurn::Linked}, {CarTurn::Offered}, {CarTurn::Tried}})
    {
        preferences::SetInt(KEY_COINBALANCE, 100000);
        IsCarUnlocked(car) = false;
        IsCarTestDriveUnlocked(car) = true;
        if (way) car_turn::Begin(*way, car);
        Open();
        lookAt(car);
        EXPECT_EQ(label("TestDrive").substr(0, 10), "Test drive");
        Press("Garage/Actions/Coins");
        Press("YesButton");
        EXPECT_EQ(label("Select"), "Take this car") << "the old one is still chosen";
        lookAt(DefaultCar);
        EXPECT_EQ(label("Select"), "Keep this car");
        scenes::Load("Street");
        Frames(4);
        car_turn::EndAll();
        EXPECT_EQ(CurrentCar, DefaultCar);
    }
}

TEST_F(GarageTest, ACarIsTakenToWhatThePlayerWasLookingAtButToNoLesson)
{
    net::SetOnline(true);
    const auto drive = [this](ChapterMode chapter) {
        scenes::Load("Main_Menu_Day");
        Frames(4);
        chapterMode = chapter;
        Open();
        Press("Garage/Actions/Select");
    };
    for (const auto& [chapter, tab] : {std::pair(ChapterMode::Career, "Campus_Menu"),
                                       {ChapterMode::Challenge, "Challenge_Menu"},
                                       {ChapterMode::FreeDrive, "FreeDrive_Menu"}})
    {
        IsChapterUnlocked(ChapterMode::Challenge) = true; // since the first lesson, though no race is open yet
        drive(chapter);
        EXPECT_TRUE(scenes::IsLoaded(tab));
    }

    // A finished race opens the next one, which the ladder doesn't offer before its lesson.
    for (int race : {1, 2}) LevelOf(ChapterMode::Challenge, race)->IsUnlocked = true;
    ChallengeData::Instance()->challengeLevelsList = {1};
    drive(ChapterMode::Challenge);
    EXPECT_TRUE(scenes::IsLoaded("MatchMaking"));
    EXPECT_EQ(CurrentLevelNumber(), 1);

    IsChapterUnlocked(ChapterMode::FreeDrive) = true;
    for (const int last : {1, 2})
    {
        SelectLevel(ChapterMode::FreeDrive, last);
        drive(ChapterMode::FreeDrive);
        EXPECT_EQ(CurrentLevelNumber(), last);
        EXPECT_EQ(isNightScene(), last == 2) << "else nobody could switch the headlamps on";
    }

    entry_pass::Use(); // and with that drive the next wait has begun
    drive(ChapterMode::FreeDrive);
    EXPECT_TRUE(scenes::IsLoaded("FreeDrive_Menu"));
}

TEST_F(GarageTest, NewPaintIsCelebratedAloudAndOldPaintIsNot)
{
    preferences::SetInt(KEY_COINBALANCE, 1000);
    Open();
    Press("/Garage/Looks/Tabs/Colors");
    EXPECT_TRUE(ui::Press("/Garage/Looks/Palette/Options/Third"));
    Press("/Garage/Looks/Palette/Options/Third"); // a double click leaves its price there
    const Object& joy = *FindObject("/Garage/Looks/Sold");
    EXPECT_FALSE(joy.IsActive()) << "only tried on";
    Press("/Garage/Looks/Pricing/Coins");
    EXPECT_TRUE(joy.IsActive());
    EXPECT_EQ(joy.Get<AudioSource>()->group, "Interface");
    EXPECT_GT(mixer::Level("InterfaceVolume"), -10);
    EXPECT_LT(mixer::Level("SFXVolume"), -50) << "only the cars are silent";
}

TEST_F(GarageTest, WhoeverPaintsACarThatIsntHisIsAskedFirst)
{
    preferences::SetInt(KEY_COINBALANCE, 1000);
    Open();
    Press("Next");
    const std::string car = OnShow();
    ASSERT_FALSE(IsCarUnlocked(car));
    const CarOptions& options = *garage->CurrentVisibleCar()->Get<CarCustomisation>()->Options();
    Press("/Garage/Looks/Tabs/Colors");
    Press("/Garage/Looks/Palette/Options/Third");
    for (const auto& [answer, buys] : {std::pair("NoButton", false), std::pair("YesButton", true)})
    {
        Press("/Garage/Looks/Pricing/Coins");
        EXPECT_EQ(ScoreManager::GetCoinBalance(), 1000);
        EXPECT_TRUE(ui::Shows("isn't yours yet"));
        Press(answer);
        EXPECT_EQ(options.IsUnlocked(CustomiseOptions::COLORS, 2), buys);
        EXPECT_EQ(ScoreManager::GetCoinBalance() < 1000, buys);
    }
}

TEST_F(GarageTest, ATriedCarIsGivenBackAndALinkLeadsToNothingElse)
{
    scenes::Load("Street");
    Frames(4);
    car_turn::Begin(CarTurn::Linked, "ts_sed_005");
    Open();
    EXPECT_EQ(OnShow(), "ts_sed_005");
    scenes::Load("Street");
    Frames(4);
    EXPECT_EQ(CurrentCar, "ts_suv_002") << "he only had a look";

    car_turn::Begin(CarTurn::Linked, "ts_sed_005");
    IsCarTestDriveUnlocked("ts_sed_005") = true;
    Open();
    garage->TestDriveCar();
    scenes::Load("Street");
    Frames(4);
    EXPECT_EQ(CurrentCar, "ts_sed_005");
    EXPECT_TRUE(isTestDriving);
    car_turn::End(CarTurn::Tried);
    EXPECT_EQ(CurrentCar, "ts_suv_002");
}

TEST_F(GarageTest, ATestDriveFromAResultWaitsForWhoeverTakesAnotherCarFirst)
{
    Open();
    TryCar(*CarDynamicData::Find("ts_sed_005"));
    Open();
    EXPECT_EQ(OnShow(), "ts_sed_005");
    EXPECT_TRUE(ui::IsShown(*FindObject("/Garage/Actions/TestDrive")));
    while (OnShow() != DefaultCar) garage->_Previous();
    garage->SelectCar();
    Frames(4);
    Open();
    while (OnShow() != "ts_sed_005") garage->_Next();
    Frames(2);
    EXPECT_TRUE(ui::IsShown(*FindObject("/Garage/Actions/TestDrive")));
}

TEST_F(GarageTest, ATestDriveThatACrashEndedCanBeMadeAgainOnce)
{
    const std::string car = "ts_sed_005";
    const auto start = [this] {
        scenes::Load("Street");
        Frames(4);
    };
    const auto balance = [&] { return CarDynamicData::Instance()->GetTestDriveBalance(car); };
    const auto drive = [&] {
        IsCarTestDriveUnlocked(car) = true;
        car_turn::Begin(CarTurn::Tried, car);
        IsTestDriveDone = true; // as the level does that takes it
        CarDynamicData::Instance()->UpdateTestDriveBalance(car);
    };
    TestDriveLevelBalance = 2;
    start();
    for (const char* crash : {"first", "second"})
    {
        drive();
        EXPECT_EQ(balance(), 1) << crash;
        Restart();
        start();
        EXPECT_EQ(CurrentCar, "ts_suv_002") << crash;
        EXPECT_EQ(balance(), 2) << crash;
        EXPECT_TRUE(IsCarTestDriveUnlocked(car)) << crash;
    }
    drive();
    car_turn::Finish(CarTurn::Tried); // only its result was still to come
    Restart();
    start();
    EXPECT_EQ(CurrentCar, "ts_suv_002");
    EXPECT_EQ(balance(), 1);
    drive(); // the same lesson takes nothing, and so there is nothing to give back
    Restart();
    start();
    EXPECT_EQ(balance(), 1);
}

TEST_F(GarageTest, EachCarComesInFromItsBestSide)
{
    Open();
    const Object& table = *FindObject("/Roundhouse/Turntable");
    const float first = table.LocalAngles().y;
    Seconds(20);
    EXPECT_GT(std::abs(DeltaAngle(first, table.LocalAngles().y)), 60);
    Press("Next");
    EXPECT_LT(std::abs(DeltaAngle(first, table.LocalAngles().y)), 5);
}

TEST_F(GarageTest, TheNextCarIsInThePictureAfterAVisitToThePaintShop)
{
    Open();
    Press("/Garage/Looks/Tabs/Rims");
    Press("Garage/Back");
    Press("Garage/Down");
    Seconds(1);
    const Vector3 middle = Camera::Main()->WorldToScreen(garage->CurrentVisibleCar()->Position());
    EXPECT_NEAR(middle.x, screen::Width() / 2, screen::Width() / 20);
}

TEST_F(GarageTest, AWholeBusIsInThePictureWhenItGetsADesign)
{
    Open();
    garage->SetCarCategory(VehicleCategory::HeavyDuty);
    while (OnShow() != "hm_bus_006") garage->_Next(), Frames(2);
    Press("/Garage/Looks/Tabs/Decals");
    Seconds(1);
    const Object& bus = *garage->CurrentVisibleCar();
    for (float end : {-5.0f, 5.0f})
    {
        const Vector3 seen = Camera::Main()->WorldToScreen(bus.ToWorld({0, 1, end}));
        EXPECT_GT(seen.z, 0);
        EXPECT_NEAR(seen.x, screen::Width() / 2, screen::Width() / 2);
    }
}

TEST_F(GarageTest, ThePanelsMakeRoomWhileThePlayerTurnsTheCar)
{
    Open();
    const auto& panels = *garage->Get<engine::Group>();
    const auto view = [&] { return garage->CurrentVisibleCar()->ToLocal(Camera::Main()->Owner().Position()); };
    const Vector3 before = view();
    input::SendKey("A", true);
    Seconds(0.8f);
    EXPECT_LT(panels.opacity, 0.05f);
    EXPECT_LT(glm::dot(glm::normalize(before), glm::normalize(view())), 0.5f) << "one sees another side";
    input::SendKey("A", false);
    Seconds(2);
    EXPECT_GT(panels.opacity, 0.95f);

    const auto drag = [this](Vector2 from, Vector2 way) {
        for (int step = 0; step <= 20; ++step)
        {
            const auto phase = step == 0 ? input::Phase::Began : step == 20 ? input::Phase::Ended : input::Phase::Moved;
            input::SendTouch(1, phase, from + way * static_cast<float>(step) / 20.0f);
            Frames(1);
        }
        Seconds(1);
    };
    const Vector2 middle = Vector2(screen::Width(), screen::Height()) / 2.0f;
    const float height = view().y;
    drag(middle, {0, -300});
    EXPECT_GT(view().y, height + 1) << "from above";
    const Vector3 above = view();
    drag(*ui::FreePointOf(*FindObject("/Garage/Info")), {300, 0});
    EXPECT_LT(glm::distance(above, view()), 1) << "what lies under a finger's panel stays";
}

TEST_F(GarageTest, WhoeverChoosesRimsMayLookRoundTheCarForAWhile)
{
    Open();
    Press("/Garage/Looks/Tabs/Rims");
    Seconds(1);
    const auto distance = [this] {
        return glm::distance(Camera::Main()->Owner().Position(), garage->CurrentVisibleCar()->Position());
    };
    const float near = distance();
    input::SendKey("D", true);
    Seconds(1);
    EXPECT_GT(distance(), near + 1);
    input::SendKey("D", false);
    Seconds(5);
    EXPECT_NEAR(distance(), near, 0.2f);
}

TEST_F(GarageTest, ABusIsSeenFromAboveAndFromBelowTheRoof)
{
    Open();
    garage->SetCarCategory(VehicleCategory::HeavyDuty);
    while (OnShow() != "hm_bus_006") garage->_Next(), Frames(2);
    Seconds(1);
    const Vector2 middle = Vector2(screen::Width(), screen::Height()) / 2.0f;
    for (const auto& [phase, down] :
         {std::pair(input::Phase::Began, 0.0f), {input::Phase::Moved, 300}, {input::Phase::Ended, 300}})
    {
        input::SendTouch(1, phase, middle - Vector2(0, down));
        Frames(1);
    }
    Seconds(2);
    const float height = Camera::Main()->Owner().Position().y;
    EXPECT_GT(height, 5);
    EXPECT_LT(height, 7.5f);
}

TEST_F(GarageTest, EveryCarStandsOnItsWheelsBeforeTheCamera)
{
    Open();
    std::set<std::string> seen;
    const Object& floor = garage->carSpawnPoint->Owner();
    while (seen.insert(OnShow()).second)
    {
        Seconds(0.5f); // the camera has come to rest
        const std::string& name = garage->Car()->CarName;
        Object& car = *garage->CurrentVisibleCar();
        for (const char* wheel : {"FrontRight", "FrontLeft", "BackRight", "BackLeft"})
        {
            Object* one = car.Find(std::string("Wheels/") + wheel);
            const Bounds tyre = one->Get<MeshRenderer>()->WorldBounds();
            EXPECT_NEAR(tyre.Min().y, floor.Position().y, 0.03f) << name << "'s wheel " << wheel;
        }
        const Camera& camera = *Camera::Main();
        const Bounds body = car.Find("Body")->Get<MeshRenderer>()->WorldBounds();
        EXPECT_GT(glm::distance(camera.Owner().Position(), body.center), glm::length(body.extents)) << name;
        for (float side : {-1.0f, 1.0f})
        {
            const Vector3 end = camera.WorldToScreen(car.Position() + car.Forward() * body.extents.z * side);
            EXPECT_GT(end.x, 0) << name << " sticks out of the picture";
            EXPECT_LT(end.x, screen::Width()) << name << " sticks out of the picture";
        }
        garage->_Next();
    }
    EXPECT_EQ(seen.size(), CarDynamicData::Ids().size());
}

TEST_F(GarageTest, WhoeverWasInvitedIsGreetedOnceAndTheSchoolsCarsBearItsSign)
{
    for (const bool isInvited : {true, false})
    {
        isGarageGreeting = isInvited;
        Open();
        EXPECT_EQ(FindObject("/Garage/Greeting")->IsActive(), isInvited);
        if (isInvited) Press("/Garage/Greeting/Close");
        EXPECT_FALSE(FindObject("/Garage/Greeting")->IsActive());
    }
    EXPECT_TRUE(FindObject("/Garage/Info/Brand")->IsActive());
    Press("Garage/Up");
    EXPECT_FALSE(FindObject("/Garage/Info/Brand")->IsActive());
    EXPECT_EQ(garage->GetSpeedBars(124), 4);
    for (const auto& [bytes, text] :
         {std::pair(1000, "1000 B"), std::pair(1536, "1.5 KB"), std::pair(50 << 20, "50 MB")})
        EXPECT_EQ(BaseGarage::FormatBytes(bytes), text);
}

TEST_F(GarageTest, StatisticsHearHowACarWasFoundAndOfEachVideoForIt)
{
    ScriptedServices services;
    KRVFirebaseInitialize::FirebaseDependenciesChecked = true;
    Open();
    EXPECT_EQ(services.analytics.Last("car_view").Text("chapter_played"), "career");
    garage->_Next();
    garage->ReInit(); // the same car is no news
    EXPECT_EQ(services.analytics.Count("car_view"), 2);
    EXPECT_EQ(services.analytics.Last("car_view").Text("button_name"), "next_button");

    DynamicCarProperties car;
    car.CarName = "kv015";
    car.CarCategory = VehicleCategory::HeavyDuty;
    car.UnlockByAds = true;
    car.AdsValue = 2;
    CountVideoToOwn(car, "catalogue", "car_video_catalogue");
    EXPECT_EQ(services.analytics.Last("attempt_to_unlock_car_by_video").Text("vehicle_category"), "HeavyDuty");
    CountVideoToOwn(car, "revive_popup", "car_video_levelend");
    EXPECT_EQ(services.analytics.Last("unlock_item_attempt").Text("type"), "car_video_revive");
    EXPECT_EQ(services.analytics.Last("unlock_item").Text("type"), "car_video_levelend");

    EXPECT_EQ(BaseGarage::GetNextCategoryNumber("Sport"), 0);
    EXPECT_EQ(BaseGarage::GetPrevCategoryNumber("Economy"), 4);
}
