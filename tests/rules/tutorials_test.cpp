// What newcomers are shown, by the keys that they press.

#include "city/road_graph.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "core/state/settings.h"
#include "engine/core/text.h"
#include "framework/dialogs/dialog_manager.h"
#include "framework/items/level_manager.h"
#include "guidance/dynamic_arrow_manager.h"
#include "play/level/game_play_manager.h"
#include "rules/instructor/tutorials.h"
#include "rules/scenery/on_the_way.h"
#include "rules/zones/judge.h"
#include "support/newcomer.h"
#include "support/started_level.h"
#include "ui/settings/control_select.h"
#include "vehicle/driving/vehicle_control.h"

namespace
{

class TutorialsTest : public StartedLevel
{
protected:
    void SetOff(const char* level)
    {
        ASSERT_NO_FATAL_FAILURE(StartLevel(level, false));
        Frames(2);
    }
    void PutCar(float z)
    {
        GamePlayManager::Instance()->myCar->Owner().SetPlace({2, 0.1f, z}, Quaternion(1, 0, 0, 0));
        Frames(3);
    }
    static std::string Steps()
    {
        std::string shown;
        for (const char* step : {"List/Belt", "List/Engine", "List/Go", "List/People", "List/Park", "Hand"})
            shown += FindObject(std::string("/Steps/") + step)->IsActive() ? '+' : '-';
        return shown;
    }
};

}

TEST_F(TutorialsTest, TheFirstLessonTellsOneThingAfterTheOther)
{
    KRVGameConstants::isNewUser = true;
    SetOff("Level_1");
    EXPECT_EQ(Steps(), "+-----");
    Press("G"); // the belt
    Seconds(4);
    EXPECT_EQ(Steps(), "++----");
    Press("X"); // the engine
    Seconds(3);
    EXPECT_EQ(Steps(), "++----") << "the praise comes first";
    Seconds(1);
    EXPECT_EQ(Steps(), "+++---");
    PutCar(16);
    EXPECT_EQ(Steps(), "++++--");
    PutCar(16);
    EXPECT_EQ(Steps(), "++++--") << "each zone once";
    PutCar(68);
    EXPECT_EQ(Steps(), "++++++");
    Press("Left");
    EXPECT_EQ(Steps(), "+++++-") << "whoever steers needs no hand";
}

TEST_F(TutorialsTest, TheStepsGoOnWithOtherControls)
{
    KRVGameConstants::isNewUser = true;
    SetOff("Level_1");
    Press("G");
    CreateObject("Settings").Add<ControlSelect>().SelectControlType(static_cast<int>(ControlType::TOUCHBUTTONS));
    EXPECT_EQ(Steps(), "++----");
    Press("X");
    Seconds(4);
    EXPECT_EQ(Steps(), "+++---");
    EXPECT_TRUE(FindObject("/Steps/List/Engine/Done")->IsSwitchedOn());
    PutCar(16);
    PutCar(68);
    EXPECT_EQ(Steps(), "+++++-") << "the hand points at the wheel";
}

TEST_F(TutorialsTest, TheHandIsSeenOnlyWithTheWheelThatItPointsAt)
{
    const auto isSeen = [] { return ui::IsShown(*FindObject("/Steps/Hand")); };
    KRVGameConstants::isNewUser = true;
    SetOff("Level_1");
    PutCar(68);
    EXPECT_TRUE(isSeen());
    for (const bool isPaused : {true, false})
    {
        Press("Escape");
        Seconds(1);
        EXPECT_EQ(isSeen(), !isPaused);
    }
}

TEST_F(TutorialsTest, WhoeverSetsOffAtOnceIsStillToldOfThePeople)
{
    KRVGameConstants::isNewUser = true;
    SetOff("Level_1");
    Press("G");
    PutCar(16);
    Seconds(4); // the praise is over
    EXPECT_EQ(Steps(), "++++--");
}

TEST_F(TutorialsTest, OnlyWhatWasDoneIsTickedOff)
{
    const auto done = [] {
        std::string ticked;
        for (const char* step : {"Belt", "Engine", "Go", "People"})
            if (FindObject(fmt::format("/Steps/List/{}/Done", step))->IsSwitchedOn()) ticked += step;
        return ticked;
    };
    KRVGameConstants::isNewUser = true;
    SetOff("Level_1");
    PutCar(16); // without the belt
    EXPECT_EQ(Steps(), "++++--");
    EXPECT_EQ(done(), "Go");
    Press("G");
    EXPECT_EQ(done(), "BeltGo");
    judge::Blame(judge::Rule::People, Notice::Plain("Stop!"));
    PutCar(68);
    EXPECT_EQ(Steps(), "++++++");
    EXPECT_EQ(done(), "BeltGo");
}

// Whoever waits reads that it is done, and what comes next. Whoever drives on before them is blamed, however late they are.
TEST_F(TutorialsTest, TheFamilyCrossesOnce)
{
    KRVGameConstants::isNewUser = true;
    for (const bool waits : {true, false})
    {
        SetOff("Level_1");
        Press("G");
        PutCar(4);
        PutCar(16);
        PutCar(50);
        const Object& son = *FindObject("/Family/Son");
        if (!waits)
        {
            ASSERT_TRUE(WaitUntil([&] { return son.Position().x < 3; }));
            for (const float z : {57.0f, 60.0f}) PutCar(z);
            EXPECT_EQ(judge::deeds.size(), 1);
            break;
        }
        ASSERT_TRUE(WaitUntil([&] { return son.Position().x < -4; }));
        EXPECT_TRUE(WaitUntil([] { return Steps() == "+++++-"; }));
        for (int i = 0; i < 40; ++i, Seconds(1)) ASSERT_LT(son.Position().x, -3);
        PutCar(63);
        EXPECT_TRUE(judge::deeds.empty());
    }
}

// By the keys, from the start: too fast, stops among them, and backs off as soon as he reads how.
TEST_F(TutorialsTest, WhoeverStopsOnTheStripesIsToldToBackUpAndLetsTheFamilyCrossAfterAll)
{
    const auto says = [](const char* key) {
        return ui::Shows(text::ToUpper(LocalisableText::CreateLocalised(key).GetValue(), "en"));
    };
    KRVGameConstants::isNewUser = true;
    SetOff("Level_1");
    for (const char* key : {"G", "X"}) Press(key);
    const VehicleControl& car = *GamePlayManager::Instance()->myCar;
    const auto isBehind = [&](float z) { return [&car, z] { return car.Owner().Position().z > z; }; };
    const auto stands = [&] { return car.speed < 1; };
    const auto hold = [&](const char* key, const std::function<bool()>& until) {
        input::SendKey(key, true);
        EXPECT_TRUE(WaitUntil(until)) << key;
        input::SendKey(key, false);
    };
    const auto isDone = [] { return FindObject("/Steps/List/People/Done")->IsSwitchedOn(); };
    hold("W", isBehind(10));
    EXPECT_TRUE(says("L1.People")) << "while there is time to brake";
    hold("W", isBehind(46));
    hold("S", stands);
    EXPECT_EQ(judge::deeds.size(), 1);
    const std::string what = LocalisableText::CreateLocalised("Rules.People.Broken").GetValue(),
                      how = LocalisableText::CreateLocalised("Rules.BackUp.Key").GetValue();
    EXPECT_TRUE(WaitUntil([&] { return ui::Shows(text::ToUpper(what + " " + how, "en")); }));
    Seconds(12); // he hesitates, and they don't give up
    EXPECT_FALSE(isDone());
    hold("S", [&] { return car.Owner().Position().z < 52; });
    hold("W", [&] { return !car.Backward || stands(); });
    const auto isOver = [](const char* one) { return FindObject(std::string("/Family/") + one)->Position().x < -3.5f; };
    while (!isOver("Mother") || !isOver("Daughter") || !isOver("Son"))
    {
        ASSERT_EQ(Steps(), "++++--") << "they are still on their way";
        Frames(1);
    }
    EXPECT_TRUE(WaitUntil(isDone));
    EXPECT_FALSE(FindObject("/Steps/List/People/Missed")->IsSwitchedOn()) << "it went well in the end";
    EXPECT_EQ(Steps(), "+++++-");
    EXPECT_EQ(judge::deeds.size(), 1);
}

// They cross behind him, and he hasn't parked yet.
TEST_F(TutorialsTest, WhoeverDrivesOnBeforeTheFamilyGetsNoTickForWhatComesNext)
{
    KRVGameConstants::isNewUser = true;
    SetOff("Level_1");
    PutCar(4);
    PutCar(16);
    PutCar(60);
    PutCar(68);
    const Object& son = *FindObject("/Family/Son");
    ASSERT_TRUE(WaitUntil([&] { return son.Position().x < -4; }));
    Seconds(3);
    EXPECT_EQ(Steps(), "++++++");
    for (const char* step : {"People", "Park"})
        EXPECT_FALSE(FindObject(fmt::format("/Steps/List/{}/Done", step))->IsSwitchedOn()) << step;
}

// The lesson is won then, and nobody has braked.
TEST_F(TutorialsTest, ACarThatRollsOutInTheSpotTicksNothingOff)
{
    KRVGameConstants::isNewUser = true;
    for (const float before : {4.0f, 7.0f, 11.0f}) // metres
    {
        SetOff("Level_1");
        for (const char* key : {"G", "X"}) Press(key);
        for (const float z : {4.0f, 16.0f, 68.0f}) PutCar(z);
        VehicleControl& car = *GamePlayManager::Instance()->myCar;
        PutCar(FindObject("/Goals/Bay")->Position().z - before);
        car.myRigidbody->SetVelocity(Forward * std::sqrt(2.5f * before));
        const Ref<Object> tick = FindObject("/Steps/List/Park/Done");
        const auto isWon = [] { return GamePlayManager::Instance()->currentGameState != AllGameStates::INGAME; };
        for (float time = 20; time > 0 && tick && !isWon(); time -= FrameTime, Frames(1))
            ASSERT_FALSE(tick->IsSwitchedOn()) << "with " << time << " s left";
        EXPECT_TRUE(isWon()) << before << ": it stands at " << car.Owner().Position().z;
        EXPECT_FALSE(tick->IsSwitchedOn());
    }
}

TEST_F(TutorialsTest, WhoeverSteersEarlyStillReadsWhatComesNext)
{
    KRVGameConstants::isNewUser = false; // the game was closed before anything was won
    SetOff("Level_1");
    Press("Right");
    EXPECT_EQ(Steps(), "+-----");
    PutCar(68);
    EXPECT_EQ(Steps(), "++++++");
}

TEST_F(TutorialsTest, WhoeverHasWonALessonBeforeIsToldNothing)
{
    KRVGameConstants::isNewUser = false;
    KRVGameConstants::totalStarCount = 1;
    SetOff("Level_1");
    Press("G");
    Seconds(4);
    PutCar(68);
    EXPECT_EQ(Steps(), "------");
}

TEST_F(TutorialsTest, TipsForTheNightAreShownOnceAndThenTheLampsLightByThemselves)
{
    const auto tips = [] { return ui::IsShown(*FindObject("/HUD/Controls/NightTips/Left")); };
    const auto beam = [] { return GamePlayManager::Instance()->myCar->isUpperHeadlight; };
    SetOff("Level_3");
    Press("Escape"); // by day there are none yet
    Seconds(1);
    Restart();
    SetOff("Level_14");
    EXPECT_FALSE(tips()) << "the belt's hint lies there";
    Press("G");
    EXPECT_TRUE(tips());
    Press("Up");
    EXPECT_NE(beam(), VehicleControl::Beam::High) << "he is being told how";
    Press("Escape");
    Seconds(1);
    Press("Escape");
    Seconds(1);
    EXPECT_FALSE(tips()) << "a pause ends them";
    Press("Up");
    EXPECT_EQ(beam(), VehicleControl::Beam::High);
    Restart();
    SetOff("Level_14");
    EXPECT_FALSE(tips());
    Press("L");
    Press("Up");
    EXPECT_EQ(beam(), VehicleControl::Beam::Low) << "he had dipped them already";
}

TEST_F(TutorialsTest, TipsForTheNightWaitUntilTheControlsAreExplained)
{
    const auto tips = [] { return ui::IsShown(*FindObject("/HUD/Controls/NightTips/Left")); };
    KRVGameConstants::isNewUser = true;
    SetOff("Level_14");
    Press("G");
    Seconds(5);
    EXPECT_FALSE(tips()) << "they would lie behind them";
    Press("Up");
    EXPECT_TRUE(tips());
}

// With the lamps that it has just told of.
TEST_F(TutorialsTest, InATunnelTheLampsHaveToBeDipped)
{
    for (const bool dips : {true, false})
    {
        SetOff("Level_14");
        const city::RoadGraph& roads = *city::RoadGraph::Current();
        Object& tunnel =
            Instantiate(*resources::Load<Object>("Situations/DarkTunnel"), {-384, 0, 306}, Vector3(0, 40, 0));
        const city::LanePlace place = roads.NearestLane(tunnel.Position(), tunnel.Forward());
        const city::Curve& lane = roads.lanes[place.lane].line;
        std::vector<Newcomer::Point> way;
        for (float at = place.distance - 50; at < place.distance + 30; at += 1.5f)
            way.push_back({city::Flat(lane.At(at)), 40});
        VehicleControl& car = *GamePlayManager::Instance()->myCar;
        car.Owner().SetPlace(lane.At(place.distance - 50) + Up * 0.3f, LookRotation(lane.WayAt(place.distance - 50)));
        std::string said;
        Newcomer driver(car, way);
        for (float time = 20; time > 0 && driver.Drive(); time -= FrameTime)
        {
            Frames(1);
            if (dips && time < 19 && car.isUpperHeadlight != VehicleControl::Beam::Low) Press("L");
            for (const char* what : {"Kept", "Broken"})
            {
                const std::string words =
                    LocalisableText::CreateLocalised(std::string("Situation.DarkTunnel.") + what).GetValue();
                if (said.empty() && (ui::Shows(text::ToUpper(words, "en")) || ui::Shows(words))) said = what;
            }
        }
        EXPECT_EQ(said, dips ? "Kept" : "Broken");
        EXPECT_TRUE(tunnel.Find("Unlit")->IsActive()) << "somebody without light is in there";
    }
}

TEST_F(TutorialsTest, PagesAreLeafedThrough)
{
    scenes::Load("InterfaceGallery");
    Frames(2);
    ui::Press("/Interface/Choice/Driving");
    Frames(2);
    const std::string help = "/Interface/Pages/Driving/Road/Help";
    const auto leaf = [&](const char* button) {
        const bool could = ui::Press(help + "/" + button);
        Frames(2);
        std::string page = could ? "" : "no ";
        for (const char* name : {"Stop", "Go", "Dip"})
            if (FindObject(help + "/Content/" + name)->IsActive()) page += name;
        return page;
    };
    EXPECT_EQ(leaf("Previous"), "no Stop");
    EXPECT_EQ(leaf("Next"), "Go");
    EXPECT_EQ(leaf("Next"), "Dip");
    EXPECT_EQ(leaf("Next"), "no Dip");
    EXPECT_EQ(leaf("Previous"), "Go");
}

TEST_F(TutorialsTest, BeforeADrivingTestThePlayerReadsWhatTheExaminerLooksAt)
{
    const std::string start = "/Intro/Panel/Start", pages = "/Intro/Panel/Exam/Pages/Content";
    scenes::Load("Level_27");
    Seconds(0.1f);
    ASSERT_TRUE(WaitUntil([&] { return FindObject(start) && ui::ObstacleTo(start).empty(); }));
    const auto isRead = [&](const char* situation) {
        return ui::Shows(LocalisableText::CreateLocalised(situation).GetValue());
    };
    EXPECT_TRUE(isRead("Situation.LevelCrossing.Ask"));
    for (const char* then :
         {"Situation.CarDoor.Broken", "Situation.BallAndChild.Broken", "Situation.BallAndChild.Broken"})
    {
        Press("Right");
        EXPECT_TRUE(isRead(then)) << then;
    }
    Press("Left");
    EXPECT_TRUE(isRead("Situation.CarDoor.Broken"));
    Press("Return");
    EXPECT_TRUE(WaitUntil([] { return ui::IsShown(*FindObject("/HUD/Controls/LeftHand/Accelerator")); }));
}

TEST_F(TutorialsTest, ATreatPromisesItsCoinsUntilTheyArePaid)
{
    KRVGameConstants::isCurrentLevelTypeBonus = true; // as it was chosen
    for (const bool isPaid : {false, true})
    {
        scenes::Load("Level_23");
        Seconds(0.1f);
        ASSERT_TRUE(WaitUntil([] { return FindObject("/Intro/Panel/Start") != nullptr; }));
        const std::string coins = GlobalLocalisation::FormatText("Level.Bonus", {100});
        EXPECT_EQ(ui::Shows(coins), !isPaid) << coins;
        LevelManager::Level()->StarWon(1, true);
    }
}

TEST_F(TutorialsTest, WhateverAnExaminerLooksAtHasItsSignAndItsSentence)
{
    for (const int level : {27, 54, 80, 107, 134, 160})
    {
        size_t situations = 0;
        const auto scene = scenes::Read(fmt::format("Level_{}", level));
        for (Object* root : scene->Roots())
            for (const OwnSign* situation : root->GetAllInChildren<OwnSign>(true))
            {
                ++situations;
                EXPECT_TRUE(situation->sign) << level << situation->Owner().name;
                EXPECT_FALSE(situation->asks.GetValue().empty()) << level << situation->Owner().name;
            }
        EXPECT_GE(situations, 3u) << level;
    }
}

// At the second stop of the hill start one rolls back, and is set back to where the first one was: there it is as steep.
TEST_F(TutorialsTest, WhoeverIsSetBackOnAHillHasTimeToRead)
{
    SetOff("Level_13");
    for (const char* key : {"G", "X"}) Press(key);
    VehicleControl& car = *GamePlayManager::Instance()->myCar;
    car.CarHandBrake(true);
    for (const char* stop : {"/Goals/First", "/Goals/Second"})
    {
        const Object& flag = *FindObject(stop);
        car.myRigidbody->SetVelocity({});
        car.Owner().SetPlace(flag.Position() + Up * 0.3f, LookRotation(flag.Forward()));
        Seconds(2);
    }
    car.CarHandBrake(false);
    const auto isTold = [] { return framework::DialogManager::Count() > 0; };
    ASSERT_TRUE(WaitUntil(isTold));
    const auto said = [](const char* key) { return LocalisableText::CreateLocalised(key).GetValue(); };
    const std::string card = said("L13.Rolled") + " " + said("Advice.RollingBack");
    EXPECT_TRUE(WaitUntil([&] { return ui::Shows(card); })) << "what happened, and what to do";
    Press("Return");
    Seconds(0.5f);
    const Vector3 place = car.Owner().Position();
    Seconds(8);
    EXPECT_FALSE(isTold());
    EXPECT_LT(glm::distance(car.Owner().Position(), place), 0.5f);
    input::SendKey("W", true);
    Seconds(3);
    input::SendKey("W", false);
    EXPECT_GT(glm::distance(car.Owner().Position(), place), 5);
}

// Past it first, and then back.
TEST_F(TutorialsTest, AtTheFlagOnAHillOneIsToldAtOnceToDriveOff)
{
    const auto says = [](const char* key) {
        return ui::Shows(text::ToUpper(LocalisableText::CreateLocalised(key).GetValue(), "en"));
    };
    SetOff("Level_13");
    for (const char* key : {"G", "X"}) Press(key);
    Seconds(4); // the praise for that
    VehicleControl& car = *GamePlayManager::Instance()->myCar;
    const Object& flag = *FindObject("/Goals/First");
    const auto put = [&](float ahead) {
        car.Owner().SetPlace(flag.ToWorld({0, 0.3f, ahead}), LookRotation(flag.Forward()));
    };
    put(-8);
    for (int i = 0; i < 300 && !says("Rules.StopAtFlag"); ++i, Frames(1))
        car.myRigidbody->SetVelocity(flag.Forward() * 6.0f);
    EXPECT_TRUE(says("Rules.StopAtFlag"));
    put(0);
    car.CarHandBrake(true);
    car.myRigidbody->SetVelocity({});
    Seconds(0.6f);
    EXPECT_FALSE(says("Rules.StopAtFlag"));
    EXPECT_TRUE(says("L13.Go"));
}

// Too far back, in fact, and then forwards again, near the kerb.
TEST_F(TutorialsTest, WhoeverHasPassedTheFlagOnAHillMayComeBackInReverse)
{
    const auto says = [](const char* key) {
        return ui::Shows(text::ToUpper(LocalisableText::CreateLocalised(key).GetValue(), "en"));
    };
    SetOff("Level_13");
    for (const char* key : {"G", "X"}) Press(key);
    VehicleControl& car = *GamePlayManager::Instance()->myCar;
    const Object& flag = *FindObject("/Goals/First");
    const auto ahead = [&] { return flag.ToLocal(car.Owner().Position()).z; };
    EXPECT_FALSE(FindObject("/Goals/Second/CheckPoint")->IsActive()) << "only one flag to come back to";
    car.Owner().SetPlace(flag.ToWorld({0.7f, 0.3f, 25}), LookRotation(flag.Forward()));
    Seconds(1);
    EXPECT_FALSE(DynamicArrowManager::instance->IsGuiding()) << "round the block";
    bool isScolded = false;
    const auto drive = [&](const char* key, auto isThere) {
        input::SendKey(key, true);
        EXPECT_TRUE(WaitUntil([&] {
            isScolded |= says("Rules.Forward") || says("Rules.WrongSide");
            return isThere();
        })) << key
            << ahead();
        input::SendKey(key, false);
    };
    drive("S", [&] { return ahead() < -8; });
    drive("W", [&] { return ahead() > -3; });
    drive("S", [&] { return glm::length(car.myRigidbody->Velocity()) < 0.2f; });
    car.CarHandBrake(true);
    EXPECT_TRUE(WaitUntil([&] { return says("L13.Go"); })) << ahead();
    EXPECT_FALSE(isScolded);
    EXPECT_TRUE(judge::deeds.empty());
}
