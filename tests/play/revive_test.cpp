// A drive that was lost, or is interrupted, goes on or ends as the player decides.

#include "city/city.h"
#include "city/road_graph.h"
#include "core/state/cars.h"
#include "core/state/drive_result.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "core/state/room_settings.h"
#include "core/state/run.h"
#include "core/state/settings.h"
#include "economy/score_manager.h"
#include "engine/core/text.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/net/http.h"
#include "engine/ui/box.h"
#include "engine/ui/interface.h"
#include "framework/dialogs/dialog_manager.h"
#include "freedrive/pass/free_drive_gameplay_interval_manager.h"
#include "garage/offers/car_upsell_system.h"
#include "levels/level_data_manager.h"
#include "play/level/cockpit.h"
#include "play/level/game_play_manager.h"
#include "rules/zones/judge.h"
#include "services/ad_helper.h"
#include "services/firebase_initialize.h"
#include "support/engine_test.h"
#include "support/lesson_driver.h"
#include "support/scripted_services.h"
#include "support/texts.h"
#include "vehicle/characters/person.h"
#include "vehicle/driving/custom_player_controller.h"
#include "vehicle/driving/vehicle_control.h"

using namespace KRVGameConstants;

namespace
{

class InterruptedDriveTest : public EngineTest
{
protected:
    InterruptedDriveTest()
    {
        KRVGDPRPopupShown = true;
        KRVFirebaseInitialize::FirebaseDependenciesChecked = true;
        scenes::Load("Suburb");
        scenes::Add("Level_1");
        Frames(2);
        KRVAdHelper::Instance()->GDPRPopupFlow();
        DriveOff();
    }

    void DriveOff()
    {
        for (float time = 20; time > 0 && !ui::ObstacleTo("/Intro/Panel/Start").empty(); time -= FrameTime) Frames(1);
        Seconds(2); // the car comes, and the display
        EXPECT_TRUE(ui::Press("/Intro/Panel/Start"));
        const Object& pedal = *FindObject("/HUD/Controls/LeftHand/Accelerator");
        for (float time = 30; time > 0 && !ui::IsShown(pedal); time -= FrameTime) Frames(1);
        EXPECT_TRUE(ui::IsShown(pedal));
        level = *GamePlayManager::Instance();
    }
    void Crash()
    {
        level->currentDamage = 0;
        level->currentGameState = AllGameStates::GAMELOSE;
        Seconds(0.5f);
    }

    ScriptedServices services;
    Ref<GamePlayManager> level;
};

}

// They take no health. But nobody drives on as if nothing had happened.
TEST_F(InterruptedDriveTest, WhoeverCrashesHardInTheFirstLessonsIsToldGently)
{
    const auto drive = [&](float z, float speed) {
        level->myCar->Owner().SetPlace({2, 0.1f, z}, Quaternion(1, 0, 0, 0));
        level->myCar->myRigidbody->SetVelocity({0, 0, speed});
        Seconds(0.5f);
    };
    const auto crashes = [] { return std::ranges::count(judge::deeds, judge::Rule::Crash, &judge::Deed::rule); };
    drive(112, 7);
    EXPECT_EQ(crashes(), 1) << "into the wall of the school";
    EXPECT_EQ(level->currentGameState, AllGameStates::INGAME);
    for (int i = 0; i < 2; ++i) drive(90, 0); // it was another crash
    drive(110, 14);
    EXPECT_NE(scenes::Active()->name, "GameOver") << "first one sees what was hit";
    Seconds(1.5f);
    EXPECT_EQ(scenes::Active()->name, "GameOver");
    EXPECT_TRUE(Says("GameOver.NotYet"));
    EXPECT_TRUE(Says("Lost.FirstLessons"));
    EXPECT_FALSE(Says("GameOver.Lost"));
    EXPECT_FALSE(FindObject("/Result/Car")->IsActive()) << "nothing is on offer";
    EXPECT_EQ(SelectedInstructorMood, Mood::Calm);

    EXPECT_TRUE(ui::Press("Retry"));
    Seconds(1);
    DriveOff();
    drive(4, 0); // the family sets off
    const Object& mother = *FindObject("/Family/Mother");
    for (float time = 10; time > 0 && mother.Position().x > 2.8f; time -= FrameTime) Frames(1);
    drive(51, 1); // she is in full view
    drive(51, 1);
    drive(53, 14);
    Seconds(3);
    EXPECT_TRUE(Says("Lost.Pedestrian"));
    EXPECT_EQ(SelectedInstructorMood, Mood::Calm) << "nobody smiles about that, or scolds a beginner";
}

TEST_F(InterruptedDriveTest, AVideoRepairsTheCar)
{
    level->myCar->Owner().SetAngles({0, 100, 0}); // across the street
    auto& damage = *level->myCar->Get<CustomPlayerController>();
    damage.canTakeDamage = false; // after the last crash
    Crash();
    EXPECT_EQ(level->currentGameState, AllGameStates::REVIVE);
    EXPECT_TRUE(Says("Revive.Title"));
    EXPECT_EQ(SelectedInstructorMood, Mood::Calm) << "it happens to everybody";
    EXPECT_NE(services.analytics.Last("revive_popup_shown").Text("car_name"), "") << "the one that it offers";
    EXPECT_FALSE(ui::IsShown(*FindObject("/HUD/Controls/LeftHand/Accelerator")));
    EXPECT_TRUE(ui::Press("Watch"));
    Seconds(0.2f);
    ASSERT_TRUE(services.ads.onScreen);
    services.ads.WatchVideo();
    Seconds(0.5f);
    EXPECT_EQ(level->currentGameState, AllGameStates::INGAME);
    EXPECT_EQ(level->currentDamage, level->maxDamage);
    EXPECT_EQ(driveResult.reviveVideoWatched, 1);
    EXPECT_GT(std::abs(level->myCar->Owner().Forward().z), 0.99f) << "it stands along the street";
    EXPECT_FALSE(Says("Revive.Title"));
    ui::Hold("Accelerator");
    Seconds(3);
    EXPECT_GT(level->myCar->speed, 3);
    EXPECT_TRUE(damage.canTakeDamage);
}

// What the lesson is about has been broken with it. One thing is asked at a time.
TEST_F(InterruptedDriveTest, WhoeverHitsSomebodyInALessonAboutPeopleIsAskedOnce)
{
    const auto hit = [&](const char* who) {
        const Vector3 place{-150, 0, -336.5f};
        FindObject(who)->SetPosition(place);
        level->myCar->Owner().SetPlace(place + Vector3(-7, 0.1f, 0), LookRotation({1, 0, 0}));
        level->myCar->myRigidbody->SetVelocity({12, 0, 0});
        Seconds(1);
        const Object* sits = FindObject("/Dazed");
        ASSERT_TRUE(sits) << "nobody vanishes";
        EXPECT_LT(glm::distance(sits->Position(), place), 4);
        EXPECT_EQ(sits->Get<Person>()->model, FindObject(who)->Get<Person>()->model);
        EXPECT_EQ(DialogManager::Count(), 0) << "one sees that";
        Seconds(2.5f);
    };
    scenes::Load("Level_16");
    Seconds(1);
    DriveOff();
    hit("/People/Class/Rosa");
    EXPECT_EQ(level->currentGameState, AllGameStates::REVIVE);
    EXPECT_EQ(DialogManager::Count(), 1);
    EXPECT_TRUE(ui::Press("Watch"));
    Seconds(0.2f);
    services.ads.WatchVideo();
    Seconds(4);
    EXPECT_EQ(level->currentGameState, AllGameStates::INGAME);
    EXPECT_EQ(time::Scale(), 1);
    EXPECT_FALSE(FindObject("/Dazed")) << "who has got up again";
    hit("/People/Class/Mia");
    EXPECT_EQ(scenes::Active()->name, "GameOver") << "no second video: the lesson is lost";
}

TEST_F(InterruptedDriveTest, AGoalIntoWhichAWreckHasSlidCountsOnceTheDriveGoesOn)
{
    scenes::Load("Level_12");
    Seconds(1);
    DriveOff();
    const Object& goal = level->allParkings.at(0)->Owner();
    Crash();
    level->myCar->Owner().SetPlace(goal.Position() + Up * 0.1f, goal.Rotation());
    Seconds(1);
    EXPECT_TRUE(level->allParkings[0]->IsEnabled());
    EXPECT_TRUE(ui::Press("Watch"));
    Seconds(0.2f);
    services.ads.WatchVideo();
    Seconds(1);
    EXPECT_FALSE(level->allParkings[0]->IsEnabled());
}

// Else the next touch of the wall would end the drive once more.
TEST_F(InterruptedDriveTest, ARepairedCarStandsOnItsLaneAgainALittleBeforeThePlace)
{
    scenes::Load("Level_3");
    Seconds(1);
    DriveOff();
    input::SendKey("Up", true);
    Seconds(6);
    input::SendKey("Up", false);
    Object& car = level->myCar->Owner();
    const Vector3 way = car.Forward(), wreck = car.ToWorld({5, 0, 0});
    car.SetPlace(wreck, LookRotation(car.Right()));
    Crash();
    EXPECT_TRUE(ui::Press("Watch"));
    Seconds(0.2f);
    services.ads.WatchVideo();
    Seconds(1);
    const city::RoadGraph& roads = *city::RoadGraph::Current();
    EXPECT_LT(roads.NearestLane(car.Position(), way).apart, 0.3f);
    EXPECT_GT(glm::dot(car.Forward(), way), 0.99f);
    EXPECT_NEAR(glm::dot(wreck - car.Position(), way), 20, 6);
    input::SendKey("Up", true);
    Seconds(4);
    EXPECT_GT(level->myCar->speed, 10);
    EXPECT_EQ(level->currentDamage, level->maxDamage);
}

// Around its first crossing, and in a long car too.
TEST_F(InterruptedDriveTest, NobodyIsLedBackToTheStart)
{
    const struct
    {
        float after; // seconds
        const char* car = DefaultCar;
    } accidents[] = {{6}, {11}, {17}, {25}, {25, "kv_trk_016_m"}};
    for (const auto& accident : accidents)
    {
        CurrentCar = accident.car;
        scenes::Load("Level_62");
        Seconds(1);
        DriveOff();
        const Object& car = level->myCar->Owner();
        const Vector3 start = car.Position();
        LessonDriver driver;
        for (float time = 0; time < accident.after && driver.Drive(); time += FrameTime) Frames(1);
        const Vector3 wreck = car.Position();
        Crash();
        EXPECT_TRUE(ui::Press("Watch"));
        Seconds(0.2f);
        services.ads.WatchVideo();
        Seconds(1);
        const std::string where = fmt::format("{:.0f},{:.0f} after {} s, {:.0f} m from the start, in {}", wreck.x,
                                              wreck.z, accident.after, glm::distance(start, wreck), accident.car);
        EXPECT_GT(glm::distance(car.Position(), wreck), 12) << where;
        EXPECT_LT(glm::distance(car.Position(), wreck), 45) << where;
        EXPECT_LT(city::RoadGraph::Current()->NearestLane(car.Position(), car.Forward()).apart, 0.5f) << where;
    }
}

TEST_F(InterruptedDriveTest, WhoeverFellOffTheLandGoesOnOnTheRoad)
{
    scenes::Load("Level_12");
    Seconds(1);
    DriveOff();
    Object& car = level->myCar->Owner();
    car.SetPosition(car.Position() - Up * 30.0f);
    Seconds(0.5f);
    EXPECT_EQ(level->currentGameState, AllGameStates::REVIVE);
    EXPECT_TRUE(ui::Press("Watch"));
    Seconds(0.2f);
    ASSERT_TRUE(services.ads.onScreen);
    services.ads.WatchVideo();
    Seconds(1);
    ASSERT_TRUE(level) << "it has fallen once more";
    EXPECT_EQ(level->currentGameState, AllGameStates::INGAME);
    EXPECT_GT(car.Position().y, -1);
}

TEST_F(InterruptedDriveTest, WhoeverIsLostBehindTheHousesInALessonComesBackOntoTheRoad)
{
    scenes::Load("Level_5");
    Seconds(1);
    DriveOff();
    Object& car = level->myCar->Owner();
    const city::RoadGraph& roads = *city::RoadGraph::Current();
    const auto isAtStreet = [&] { return roads.NearestLane(car.Position(), Vector3(0), 3).lane != city::None; };
    const Vector3 start = car.Position();
    EXPECT_TRUE(isAtStreet());
    constexpr float Behind = 20, Far = 70; // metres
    Vector3 garden = start;
    while (roads.NearestLane(garden, Vector3(0), Behind) || !city::City::IsGreen(garden) ||
           glm::distance(garden, start) < Far)
        garden += car.Right();
    float time = 0;
    do {
        car.SetPosition(garden + Up * 0.3f);
        level->myCar->myRigidbody->SetVelocity(car.Forward() * 20.0f);
        Frames(1);
    } while ((time += FrameTime) < 12 && !isAtStreet());
    EXPECT_GT(time, 6);
    EXPECT_TRUE(isAtStreet());
    EXPECT_LT(glm::length(level->myCar->myRigidbody->Velocity()), 1) << "he has to read first";
    EXPECT_TRUE(ui::Shows(text::ToUpper(Said("Rules.Astray"), "en")));
}

// The car would stand there without pedals.
TEST_F(InterruptedDriveTest, NoVideoRepairsFailedBrakes)
{
    scenes::Load("Level_60");
    Seconds(1);
    DriveOff();
    const Object& situation = *FindObject("/BrakesFail");
    FindObject("/BrakesFail/Failure")->SetActive(true);
    level->myCar->Owner().SetPlace(situation.ToWorld({0, 0.1f, -5}), situation.Rotation());
    level->myCar->myRigidbody->SetVelocity(situation.Forward() * 8.0f);
    Seconds(2);
    EXPECT_TRUE(ui::Press("OkButton"));
    Seconds(0.2f);
    Crash();
    Seconds(1.5f);
    EXPECT_EQ(scenes::Active()->name, "GameOver");
    EXPECT_TRUE(Says("Lost.Runway"));
}

TEST_F(InterruptedDriveTest, WhoeverSkipsTheVideoOrTheOfferHasLost)
{
    Crash();
    EXPECT_TRUE(ui::Press("Watch"));
    Seconds(0.2f);
    services.ads.CloseVideo();
    Seconds(0.2f);
    EXPECT_EQ(scenes::Active()->name, "GameOver");

    EXPECT_TRUE(ui::Press("Retry"));
    Seconds(1);
    DriveOff();
    Crash();
    input::SendKey("Escape", true);
    Seconds(0.1f);
    input::SendKey("Escape", false);
    Seconds(0.2f);
    EXPECT_EQ(scenes::Active()->name, "GameOver");
    EXPECT_EQ(driveResult.reviveVideoWatched, 0);
}

TEST_F(InterruptedDriveTest, PauseHoldsEverythingAndBringsNewControls)
{
    ui::Hold("Accelerator");
    Seconds(1.5f);
    runtime->SetFocused(false); // the player looks at something else
    Seconds(0.2f);
    EXPECT_TRUE(ui::Shows("Pause"));
    const Vector3 place = level->myCar->Owner().Position();
    Seconds(1);
    EXPECT_EQ(level->myCar->Owner().Position(), place);

    runtime->SetFocused(true);
    const std::string settings = "/Settings/Dialog/Content/";
    for (const std::string& control :
         {std::string("/PauseWindow/Dialog/Content/Message/Options"),
          settings + "Pages/Driving/Steering/Choice/Buttons", settings + "Pages/Driving/Hand/Switch",
          settings + "OkButton", std::string("/PauseWindow/Dialog/Content/Message/Resume")})
    {
        EXPECT_TRUE(ui::Press(control));
        Seconds(0.2f);
    }
    EXPECT_EQ(time::Scale(), 1);
    EXPECT_EQ(level->currentGameState, AllGameStates::INGAME);
    EXPECT_TRUE(ui::IsShown(*FindObject("/HUD/Controls/RightHand/Steering/Buttons/Left")));
    EXPECT_FALSE(ui::IsShown(*FindObject("/HUD/Controls/RightHand/Steering/Wheel/Rim")));
    ui::Hold("/HUD/Controls/RightHand/Steering/Buttons/Left");
    Seconds(0.5f);
    EXPECT_LT(level->myCar->steer, -0.05f);
}

TEST_F(InterruptedDriveTest, WhoeverLeavesAFreeDriveWaitsForTheNext)
{
    chapterMode = ChapterMode::FreeDrive;
    OpenWorldVariables::IsTimerActive = false;
    runtime->SetFocused(false);
    Seconds(0.2f);
    runtime->SetFocused(true);
    EXPECT_TRUE(ui::Press("/PauseWindow/Dialog/Content/Message/ExitLevel"));
    Seconds(0.5f);
    EXPECT_EQ(scenes::Active()->name, "GameOver") << "which tells what it has brought";
    EXPECT_TRUE(OpenWorldVariables::IsTimerActive);
    EXPECT_EQ(services.analytics.Last("end_level").Text("end_reason"), "lose_by_time");
}

TEST_F(InterruptedDriveTest, APauseLastsUntilThePlayerEndsIt)
{
    Grace_plays = 0;
    SelectLevel(ChapterMode::Career, 1);
    LevelSceneToLoad = "Level_1";
    runtime->SetFocused(false);
    Seconds(0.2f);
    runtime->SetFocused(true);
    Seconds(0.2f);
    EXPECT_EQ(engine::time::Scale(), 0);
    net::SetOnline(false); // without it there is no other try
    EXPECT_TRUE(ui::Press("/PauseWindow/Dialog/Content/Message/Restart"));
    Seconds(0.5f);
    EXPECT_TRUE(ui::Press("OkButton"));
    Seconds(0.5f);
    EXPECT_EQ(engine::time::Scale(), 0);
    EXPECT_TRUE(ui::Press("/PauseWindow/Dialog/Content/Message/Resume"));
    net::SetOnline({});
}

// Engine and belt stay on, and pay as if he had touched them.
TEST_F(InterruptedDriveTest, ADriveThatBeginsAgainTellsWhatItPays)
{
    const int coins = ScoreManager::GetCoinBalance();
    Cockpit(*level).StaysReady();
    Frames(2);
    const int paid = ScoreManager::GetCoinBalance() - coins;
    EXPECT_GT(paid, 0);
    EXPECT_TRUE(ui::Shows(fmt::format("+{}", paid)));
}

TEST_F(InterruptedDriveTest, SlowMotionOutlastsAPauseAndEndsWithTheBrake)
{
    engine::time::Hold(CreateObject("Hazard"), 0.25f);
    ASSERT_TRUE(ui::Press("/HUD/Controls/Pause"));
    Seconds(0.2f);
    EXPECT_EQ(engine::time::Scale(), 0);
    EXPECT_TRUE(ui::Press("/PauseWindow/Dialog/Content/Message/Resume"));
    Seconds(0.2f);
    EXPECT_EQ(engine::time::Scale(), 0.25f);
    ui::Hold("/HUD/Controls/LeftHand/Brake");
    Frames(2);
    EXPECT_EQ(engine::time::Scale(), 1);
}

TEST_F(InterruptedDriveTest, WhoeverLooksElsewhereInSlowMotionMissesNothing)
{
    engine::time::Hold(CreateObject("Hazard"), 0.25f);
    runtime->SetFocused(false);
    Seconds(0.2f);
    EXPECT_EQ(engine::time::Scale(), 0);
    runtime->SetFocused(true);
    EXPECT_TRUE(ui::Press("/PauseWindow/Dialog/Content/Message/Resume"));
    Seconds(0.2f);
    EXPECT_EQ(engine::time::Scale(), 0.25f);
    input::SendKey("Left", true); // keys turn the wheel, too
    Frames(2);
    EXPECT_EQ(engine::time::Scale(), 1);
}

TEST_F(InterruptedDriveTest, AQuestionStopsAlsoWhoHasAFingerOnTheWheel)
{
    const engine::Box& wheel = *FindObject("/HUD/Controls/LeftHand/Steering/Wheel/Rim")->Get<engine::Box>();
    const Vector2 rim = wheel.ToScreen(wheel.Area().Center()) + Vector2(60, 0);
    input::SendTouch(1, input::Phase::Began, rim);
    Frames(2);
    Object &hazard = CreateObject("Hazard"), &question = CreateObject("Question");
    engine::time::Hold(hazard, 0.25f);
    DialogManager::ShowInfo({.Text = "Look!"});
    Frames(2);
    input::SendTouch(1, input::Phase::Moved, rim + Vector2(0, 5));
    Cockpit(*level).Brake(-1); // by a foot that was there before
    Frames(2);
    EXPECT_EQ(engine::time::Scale(), 0.25f);
    EXPECT_TRUE(ui::Press("OkButton"));
    engine::time::Hold(question, 0); // other questions are no dialogs
    input::SendTouch(1, input::Phase::Ended, rim);
    Frames(2);
    EXPECT_EQ(engine::time::Scale(), 0);
}

TEST_F(InterruptedDriveTest, TheNextTryMayBeInTheCarOnOffer)
{
    IsCarUnlocked(DefaultCar) = true;
    CarUpsellSystem::CarUpsellOrderCounter = 3; // then ts_sed_005, for one video
    Crash();
    EXPECT_TRUE(ui::Press("/Revive/Dialog/Car/TestDrive/Try"));
    Seconds(0.2f);
    services.ads.WatchVideo();
    Seconds(0.2f);
    EXPECT_EQ(CurrentCar, DefaultCar); // it may still go on as it is
    EXPECT_TRUE(ui::Press("/Revive/Dialog/Car/TestDrive/Drive"));
    Seconds(1);
    EXPECT_EQ(CurrentCar, "ts_sed_005");
    EXPECT_TRUE(isTestDriving);
    EXPECT_FALSE(Says("Revive.Title"));
}

TEST_F(InterruptedDriveTest, AFreeDriveWhoseTimeIsUpGoesOnForCoinsOrEnds)
{
    Instantiate(*resources::Load<Object>("UI/FreeDrive/TimeUp")).name = "TimeUp";
    auto& time = *FreeDriveGameplayIntervalManager::Instance();
    time.countDownTimer = 2;
    ScoreManager::SetCoinBalance(150);
    CoinsToPlayOpenWord = 100;
    OpenWorldVariables::IsTimerActive = false;
    coinsEarned_OpenWorld = 40; // with them comes a car on offer
    Seconds(2.5f);
    EXPECT_TRUE(Says("TimeUp.Title"));
    EXPECT_TRUE(ui::IsShown(*FindObject("/TimeUp/Dialog/Car")));
    EXPECT_EQ(services.analytics.Last("display_time_up_right_panel").Text("panel_right"), "test_drive_car");
    const Vector3 place = level->myCar->Owner().Position();
    Seconds(1);
    EXPECT_EQ(level->myCar->Owner().Position(), place) << "the road waits";
    EXPECT_TRUE(ui::Press("/TimeUp/Dialog/Content/Ways/Pay"));
    Seconds(1);
    EXPECT_EQ(ScoreManager::GetCoinBalance(), 50);
    EXPECT_EQ(coinsEarned_OpenWorld, 0);
    EXPECT_TRUE(ui::IsShown(*FindObject("/HUD/Controls/LeftHand/Accelerator")));

    Seconds(1.5f);
    EXPECT_FALSE(ui::IsShown(*FindObject("/TimeUp/Dialog/Content/Ways/Pay"))) << "50 coins don't pay for it";
    EXPECT_TRUE(ui::Press("/TimeUp/Dialog/Content/TooDear"));
    Seconds(0.3f);
    EXPECT_TRUE(ui::Shows("not enough"));
    EXPECT_TRUE(ui::Press("OkButton"));
    Seconds(0.3f);
    EXPECT_TRUE(ui::Press("/TimeUp/Dialog/Content/Ways/Watch"));
    Seconds(0.2f);
    services.ads.WatchVideo();
    Seconds(2.5f);
    EXPECT_TRUE(ui::Press("/TimeUp/Dialog/Content/Ways/Enough"));
    Seconds(0.6f);
    EXPECT_EQ(scenes::Active()->name, "GameOver");
    EXPECT_TRUE(Says("TimeUp.Bye"));
}

// Collectors are offered no more cars, but their finds once more.
TEST_F(InterruptedDriveTest, AVideoPaysForFindsAgain)
{
    Instantiate(*resources::Load<Object>("UI/FreeDrive/TimeUp")).name = "TimeUp";
    FreeDriveGameplayIntervalManager::Instance()->countDownTimer = 1;
    TotalCarsUnlocked = 79;
    OpenWorldVariables::IsTimerActive = false;
    coinsEarned_OpenWorld = 40;
    bluePrintsEarned_Openworld = 1;
    Seconds(1.5f);
    const int coins = ScoreManager::GetCoinBalance(), bluePrints = ScoreManager::GetBluePrintsBalance();
    EXPECT_TRUE(ui::Shows("x3"));
    EXPECT_TRUE(ui::Press("/TimeUp/Dialog/More/Watch"));
    Seconds(0.2f);
    services.ads.WatchVideo();
    Seconds(0.5f);
    EXPECT_EQ(ScoreManager::GetCoinBalance(), coins + 80);
    EXPECT_EQ(ScoreManager::GetBluePrintsBalance(), bluePrints + 2);
    EXPECT_FALSE(ui::IsShown(*FindObject("/TimeUp/Dialog/More/Watch")));
}
