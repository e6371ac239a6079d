// All races, driven to their end against their opponents: a fast driver that keeps every rule wins, and no other.

#include "core/once.h"
#include "core/state/cars.h"
#include "core/state/drive_result.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "core/state/settings.h"
#include "economy/score_manager.h"
#include "engine/audio/audio.h"
#include "engine/input/input.h"
#include "engine/net/http.h"
#include "engine/render/camera.h"
#include "play/kinds/race.h"
#include "play/level/game_play_manager.h"
#include "races/ai_player.h"
#include "races/ai_stats.h"
#include "races/challenge_data.h"
#include "races/multiplayer_ai_spawner.h"
#include "races/race_mode.h"
#include "races/race_signs.h"
#include "rules/zones/judge.h"
#include "services/ad_helper.h"
#include "services/firebase_initialize.h"
#include "support/after_crash.h"
#include "support/race_driver.h"
#include "support/sample.h"
#include "support/scripted_services.h"
#include "support/texts.h"
#include "vehicle/cameras/cinematic_camera.h"
#include "vehicle/characters/person.h"

#include <numeric>

using namespace KRVGameConstants;

namespace
{

const struct Driver
{
    const char* name;
    bool wins;
    RaceStyle style;
    const char* car = DefaultCar;
} drivers[] = {
    {"Clean", true, {}},
    {"Slow", false, {.habits = {.hurry = 0.65f}}},
    {"Speeding", false, {.habits = {.hurry = 1.3f, .cornering = 3.5f, .braking = 3.5f}}},
    {"WithoutBelt", false, {.wearsBelt = false}},
    {"Late", false, {.standsStill = 25}},
    {"AroundTheBlock", false, {.goesAroundTheBlock = true}},
    {"InTheOthersWay", false, {.habits = {.hurry = 0.5f, .aside = 4}}},
    {"InACoach",
     true,
     {.habits = {.hurry = 0.96f, .cornering = 2.2f, .braking = 3, .swingsOut = false}},
     "kv_trk_016_m"},
    // Its power carries it wide where a bend ends, and past the speed at which one's foot comes off.
    {"InTheFastest",
     true,
     {.habits = {.hurry = 0.93f, .cornering = 2.4f, .braking = 3}, .hurryOnSnow = 0.9f},
     "cg_911_001_A"},
};

struct RaceDrive
{
    int level;
    const Driver& driver;
};
std::vector<RaceDrive> AllRaceDrives()
{
    constexpr int First = 161, Last = 200;
    constexpr int InOtherCars[] = {161, 163, 169, 174, 195, 199}; // kinds of ways and weathers
    constexpr int WithTightBends[] = {190, 197, 200};             // coaches lose there, strong cars run wide
    constexpr int SideBySide[] = {161, 164, 168, 173, 174, 180, 184, 187, 191, 192, 194, 195}; // elsewhere they meet
    std::vector<RaceDrive> all;
    for (int level = First; level <= Last; ++level)
        for (const Driver& driver : drivers)
            if (driver.style.habits.aside > 0
                    ? std::ranges::count(SideBySide, level) > 0
                    : driver.car == std::string_view(DefaultCar) || std::ranges::count(InOtherCars, level) ||
                          (driver.name == std::string_view("InTheFastest") &&
                           std::ranges::count(WithTightBends, level)))
                all.push_back({level, driver});
    return all;
}

class Races : public RaceTest, public testing::WithParamInterface<RaceDrive>
{
};

}

TEST_P(Races, AreWonByWhoeverIsCleanAndFastAndNobodyElse)
{
    const auto& [level, driver] = GetParam();
    chapterMode = ChapterMode::Challenge;
    OpponentCarPrefab = nullptr;
    CurrentCar = driver.car;
    drive::Begin();
    scenes::Load(fmt::format("Level_{}", level));
    Seconds(0.1f);
    DriveRace(driver.style);
    EXPECT_EQ(driveResult.Level_win_lose, driver.wins)
        << ScoreManager::GetPlayerPointsBalance() << " against " << ScoreManager::GetAIPointsBalance() << " " << where;
}

INSTANTIATE_TEST_SUITE_P(Level, Races, testing::ValuesIn(SampleOf(AllRaceDrives(), 41)), [](const auto& info) {
    return fmt::format("{}{}", info.param.level, info.param.driver.name);
});

// Nobody waits for a camera while the other drives off; and the second one sees the first stand at the finish.
TEST_F(RaceTest, BothSetOffTogetherAndTheOpponentStopsAtTheFinishInHisTime)
{
    chapterMode = ChapterMode::Challenge;
    OpponentCarPrefab = nullptr;
    drive::Begin();
    Once("seen_getting_in");
    AIPlayer leyla{.Driver = resources::Load<Object>("People/Yara"), .Names = {"Leyla"}};
    currentAIPlayer = &leyla;
    scenes::Load("Level_161");
    Seconds(0.1f);
    ASSERT_TRUE(WaitUntil([] { return ui::ObstacleTo("/Intro/Panel/Start").empty(); }));
    EXPECT_FALSE(AIStats::Instance()->AIText->Owner().IsActive()) << "half of it would lie behind the card";
    ASSERT_TRUE(PassesCard());
    EXPECT_EQ(CarCameraSystem_Cenimatic::Instance()->track->State(), "Film") << "the cars are shown meanwhile";
    const auto his = MultiplayerAISpawner::Instance()->SpawnedAICar;
    EXPECT_EQ(his->Owner().GetInChildren<::Person>()->model->path, "Models/People/Yara") << "drives the car";
    int named = 0, cut = 0; // frames
    ASSERT_TRUE(WaitUntil([&] {
        const Object& sign = *AIStats::Instance()->AIText->Owner().Parent();
        if (sign.IsActive())
        {
            const Box& box = *sign.Get<Box>();
            const Rect area = box.Area(), picture = Camera::Main()->PixelView();
            ++named;
            cut += !picture.Contains(box.ToScreen({area.x, area.y})) ||
                   !picture.Contains(box.ToScreen(Vector2(area.x, area.y) + area.Size()));
        }
        return his->Driver() && his->Driver()->speed > 0.1f;
    }));
    EXPECT_GT(named, 10);
    EXPECT_EQ(cut, 0) << "of " << named << " frames with his name";
    EXPECT_TRUE(ui::IsShown(*FindObject("/HUD/Controls/LeftHand/Accelerator")));
    input::SendKey("Up", true);
    Frames(5);
    EXPECT_EQ(time::Scale(), 1) << "whoever holds the gas at the start is no faster than later";
    input::SendKey("Up", false);
    float seconds = 0;
    for (; seconds < 60 && driveResult.AIFinishTime.count() == 0; seconds += FrameTime) Frames(1);
    EXPECT_NEAR(seconds, his->vehicle.seconds, 4); // it may have to let somebody cross
    Seconds(0.5f);
    EXPECT_TRUE(ui::Shows("LEYLA HAS WON"));
    Seconds(3);
    EXPECT_LT(his->Driver()->speed, 0.1f);
    EXPECT_NEAR(his->Owner().Position().z, FindObject("/Goals/Finish")->Position().z, 2);
}

TEST_F(RaceTest, TheOpponentKnowsHisLeadAlsoWithoutADisplay)
{
    chapterMode = ChapterMode::Challenge;
    OpponentCarPrefab = nullptr;
    drive::Begin();
    scenes::Load("Level_161");
    Seconds(0.1f);
    FindObject("/Race/Standings")->Destroy();
    ASSERT_TRUE(PassesCard());
    const auto his = MultiplayerAISpawner::Instance()->SpawnedAICar;
    const Vector3 start = his->Owner().Position();
    const auto way = [&] { return glm::distance(his->Owner().Position(), start); };
    ASSERT_TRUE(WaitUntil([&] { return way() > 80; }));
    EXPECT_NEAR(his->lead, way(), 15) << "the player stands at the start";
    EXPECT_GT(his->left, 100);
}

TEST_F(RaceTest, KeysHeldAsTheCountdownEndsAreHeard)
{
    ASSERT_TRUE(BeginRace());
    ASSERT_TRUE(WaitUntil([] { return ui::Shows("Go!!"); }));
    Seconds(0.8f);
    for (const char* key : {"G", "X"}) input::SendKey(key, true);
    Seconds(0.5f);
    for (const char* key : {"G", "X"}) input::SendKey(key, false);
    Seconds(0.2f);
    EXPECT_TRUE(GamePlayManager::Instance()->cockpit.Belt().IsOn());
    EXPECT_TRUE(GamePlayManager::Instance()->engineStarted);
}

TEST_F(RaceTest, ARuleThatIsKeptCountsHoweverManyWereBroken)
{
    ASSERT_TRUE(BeginRace());
    ASSERT_TRUE(WaitUntil([] { return LevelController::Instance()->currentGameState == AllGameStates::INGAME; }));
    const auto score = [] { return FindObject("/Race/Standings/Panel/Player/Points")->Get<Text>()->text; };
    for (int i = 0; i < 7; ++i) judge::Blame(judge::Rule::WrongSide, Notice::Of("Rules.WrongSide")), Seconds(2);
    EXPECT_EQ(score(), "0%");
    Seconds(3); // the instructor praises nothing at once
    Press("G");
    Seconds(0.5f);
    EXPECT_EQ(score(), "10%");
}

TEST_F(RaceTest, IsStillOpenAfterTwoMissedSigns)
{
    ASSERT_TRUE(BeginRace());
    ASSERT_TRUE(WaitUntil([] { return LevelController::Instance()->currentGameState == AllGameStates::INGAME; }));
    Press("G");
    const auto total = [] { return Race::Current()->Drivers().first.Total(1); };
    Seconds(0.5f);
    const int begins = total();
    for (int i = 0; i < 2; ++i) judge::Blame(judge::Rule::Lights, Notice::Of("Rules.RedLight")), Seconds(2);
    EXPECT_EQ(total(), begins - 2);
    judge::Blame(judge::Rule::Speed, Notice::Of("Rules.RedLight"));
    for (int i = 0; i < 4; ++i) Seconds(5), judge::Reward(0, 1, {});
    Seconds(0.5f);
    EXPECT_EQ(total(), begins + 4 - 1) << "all four signs, and too fast once";
}

TEST_F(RaceTest, TheNextSignMakesUpForAForgottenBeltOnceItIsOn)
{
    ASSERT_TRUE(BeginRace());
    ASSERT_TRUE(WaitUntil([] { return LevelController::Instance()->currentGameState == AllGameStates::INGAME; }));
    const auto total = [] { return Race::Current()->Drivers().first.Total(1); };
    Press("X");
    input::SendKey("Up", true);
    EXPECT_TRUE(WaitUntil([] { return !judge::deeds.empty(); }));
    input::SendKey("Up", false);
    const int slipped = total();
    const auto keepSign = [this] { Seconds(5), judge::Reward(0, 1, {}), Seconds(0.5f); };
    keepSign();
    EXPECT_EQ(total(), slipped + 1) << "it is still off";
    Press("G");
    keepSign();
    EXPECT_EQ(total(), slipped + 4) << "two signs, the mistake, and what the belt would have brought";
}

TEST_F(RaceTest, WhatALostRaceHasCostIsToldAtOnceAndAddsUpInTheEnd)
{
    ASSERT_TRUE(BeginRace());
    ASSERT_TRUE(WaitUntil([] { return LevelController::Instance()->currentGameState == AllGameStates::INGAME; }));
    EXPECT_TRUE(WaitUntil([] { return ui::Shows("Seat belt on before you drive off: +10%"); }));
    Press("X");
    input::SendKey("Up", true);
    EXPECT_TRUE(WaitUntil([] { return ui::Shows("−10%"); }));
    EXPECT_FALSE(ui::Shows("Seat belt on before you drive off: +10%")) << "it is too late";
    Seconds(9); // the street bends, and there are houses
    const auto health = [] { return Race::Current()->Drivers().first.health; };
    input::SendKey("Up", false);
    EXPECT_LT(LevelController::Instance()->currentDamage, LevelController::Instance()->maxDamage);
    while (health() == 4) --LevelController::Instance()->currentDamage; // again, but for the people who may walk there
    EXPECT_EQ(health(), 3);
    GamePlayManager::Instance()->WinTheGame();
    ASSERT_TRUE(WaitUntil([] { return FindObject("/Result/Panel/WinLose/Lost/Mistakes") != nullptr; }));
    Seconds(0.5f);
    int lost = 0;
    for (const char* line : {"First", "Second", "Third", "Fourth"})
    {
        const Object& cost = *FindObject(fmt::format("/Result/Panel/WinLose/Lost/Mistakes/{}/Cost", line));
        if (ui::IsShown(cost)) lost += std::stoi(cost.Get<Text>()->text.substr(std::string_view("−").size()));
    }
    EXPECT_EQ(lost, ScorePercent(ScoreManager::GetAIPointsBalance() - ScoreManager::GetPlayerPointsBalance()));
    EXPECT_GE(lost, 30);
}

TEST_F(RaceTest, TheQuestionWhetherToLeaveGoesWithTheRace)
{
    ASSERT_TRUE(BeginRace());
    ASSERT_TRUE(WaitUntil([] { return LevelController::Instance()->currentGameState == AllGameStates::INGAME; }));
    Seconds(1);
    Press("Escape");
    EXPECT_TRUE(Says("RaceExitPopup.Title"));
    LevelController::Instance()->WinTheGame(); // the car has rolled over the line
    Frames(5);
    EXPECT_FALSE(Says("RaceExitPopup.Title")) << "a yes would cost the prize of a cup";
    EXPECT_TRUE(WaitUntil([] { return scenes::IsLoaded("RaceResults"); }));
}

// Its other driver is the computer's.
TEST_F(RaceTest, ItWaitsForADriverWhoIsAskedOrLooksElsewhere)
{
    ASSERT_TRUE(BeginRace());
    ASSERT_TRUE(WaitUntil([] { return LevelController::Instance()->currentGameState == AllGameStates::INGAME; }));
    Seconds(1);
    const auto goesOn = [&] {
        const double before = time::Now();
        Seconds(1);
        return time::Now() > before + 0.5;
    };
    const float road = mixer::Level("SFXVolume");
    Press("Escape");
    EXPECT_FALSE(goesOn());
    EXPECT_LT(mixer::Level("SFXVolume"), road) << "no horn goes on behind the question";
    for (const bool isThere : {false, true}) runtime->SetFocused(isThere);
    EXPECT_FALSE(goesOn()) << "he is still being asked";
    Press("Escape");
    EXPECT_TRUE(goesOn());
    EXPECT_EQ(mixer::Level("SFXVolume"), road);
    runtime->SetFocused(false);
    EXPECT_FALSE(goesOn());
    runtime->SetFocused(true);
    EXPECT_TRUE(goesOn());
}

// Where the settings have it on for races, and not on the card before them.
TEST_F(RaceTest, ABannerStandsFromTheCountdownOnAlsoAfterAPause)
{
    const ScriptedServices services;
    const auto isBannerThere = [] {
        const Object* banner = FindObject("/Banner(Clone)/Strip");
        return banner && ui::IsShown(*banner);
    };
    KRVGDPRPopupShown = true;
    KRVFirebaseInitialize::FirebaseDependenciesChecked = true;
    scenes::Load("Main_Menu_Day");
    Seconds(0.2f);
    KRVAdHelper::Instance()->GDPRPopupFlow();
    Seconds(0.5f);
    for (const bool isOn : {true, false})
    {
        IsInGameBannerMultiplayer = isOn;
        chapterMode = ChapterMode::Challenge;
        scenes::Load("Level_161");
        ASSERT_TRUE(WaitUntil([] { return ui::ObstacleTo("/Intro/Panel/Start").empty(); }));
        EXPECT_FALSE(isBannerThere());
        ASSERT_TRUE(PassesCard());
        EXPECT_EQ(isBannerThere(), isOn);
        ASSERT_TRUE(WaitUntil([] { return LevelController::Instance()->currentGameState == AllGameStates::INGAME; }));
        for (int i = 0; i < 2; ++i) Press("Escape"); // asks, and goes on
        EXPECT_EQ(isBannerThere(), isOn);
    }
}

// From the menu through a race to the next one, which is lost and begun anew.
class RaceDay : public RaceTest
{
protected:
    bool Tap(const char* button)
    {
        return WaitUntil([&] { return FindObject(button) && ui::ObstacleTo(button).empty(); }) && ui::Press(button);
    }
    bool Sees(const char* text)
    {
        return WaitUntil([&] { return Says(text); });
    }
};

TEST_F(RaceDay, LeadsFromTheMenuToTheNextRaceAndBackIntoALostOne)
{
    scenes::Load("Main_Menu_Day");
    Seconds(0.5f);
    const auto ladder = ChallengeData::Instance();
    ladder->challengeLevelsList = {1, 13};
    ladder->SetChallengeList();
    Grace_plays = 40; // also without a connection
    const int coins = ScoreManager::GetCoinBalance();
    ASSERT_TRUE(Tap("Menu/Tabs/Challenge"));
    ASSERT_TRUE(Sees("Three green lights"));
    const int prize = ChallengeData::PrizeOf(1);
    EXPECT_TRUE(ui::Shows(std::to_string(prize)));
    ASSERT_TRUE(Tap("/Challenge/Ladder/Race/Play"));
    ASSERT_TRUE(WaitUntil([] { return scenes::IsLoaded("MatchMaking"); }));
    ASSERT_TRUE(WaitUntil([] { return scenes::IsLoaded("Level_161"); }));
    DriveRace();
    EXPECT_TRUE(Sees("Challenge.youwon.Text")) << where;
    EXPECT_TRUE(Sees("90%"));
    EXPECT_EQ(ladder->challengeLevelsList, std::vector{13});
    EXPECT_GE(ScoreManager::GetCoinBalance(), coins + prize);
    ASSERT_TRUE(Tap("/Result/Continue"));
    ASSERT_TRUE(WaitUntil([] { return scenes::IsLoaded("GameOver"); }));
    EXPECT_TRUE(Sees("Against the evening rush")) << "what comes next";
    ASSERT_TRUE(Tap("/Result/Next"));

    ASSERT_TRUE(WaitUntil([] { return scenes::IsLoaded("Challenge_Menu"); }));
    ASSERT_TRUE(Sees("Against the evening rush"));
    ASSERT_TRUE(Tap("/Challenge/Ladder/Race/Play"));
    ASSERT_TRUE(WaitUntil([] { return scenes::IsLoaded("Level_173"); }));
    DriveRace({.wearsBelt = false});
    EXPECT_TRUE(Sees("Challenge.youlost.Text")) << where;
    EXPECT_TRUE(Sees("Advice.SeatBelt"));
    EXPECT_TRUE(Sees("−20%")) << "it takes 10, and 10 weren't earned";
    EXPECT_EQ(ladder->challengeLevelsList, std::vector{13});
    ASSERT_TRUE(Tap("/Result/Retry"));
    EXPECT_TRUE(WaitUntil([] { return scenes::IsLoaded("Level_173"); }));
}

TEST_F(RaceDay, PaysWhatTheCardOfTheCupHasPromised)
{
    scenes::Load("Main_Menu_Day");
    Seconds(0.5f);
    net::SetOnline(true);
    Challenge_Win_Amount = 200; // as it is set from afar
    ScoreManager::SetCoinBalance(100);
    ASSERT_TRUE(Tap("Menu/Tabs/Challenge"));
    ASSERT_TRUE(WaitUntil([] { return FindObject("/Challenge/SundayCup/Prize/Amount") != nullptr; }));
    const auto number = [](const char* path) { // behind its name
        const std::string& text = FindObject(path)->Get<Text>()->text;
        return std::stoi(text.substr(text.find_first_of("0123456789")));
    };
    const int prize = number("/Challenge/SundayCup/Prize/Amount");
    const int entry = number("/Challenge/SundayCup/Enter/Label");
    ASSERT_TRUE(Tap("/Challenge/SundayCup/Enter"));
    ASSERT_TRUE(Tap("/Intro/Panel/Start"));
    ASSERT_TRUE(WaitUntil([] { return ui::IsShown(*FindObject("/HUD/Controls/LeftHand/Accelerator")); }));
    UIManager::Instance()->WinLevel();
    ASSERT_TRUE(WaitUntil([] { return scenes::IsLoaded("RaceResults"); }));
    EXPECT_EQ(AfterCrash(&ScoreManager::GetCoinBalance), 100 - entry + prize) << "whoever closes the game here has won";
    EXPECT_FALSE(ui::Shows("while driving")) << "it is no coin from the road";
    ASSERT_TRUE(Tap("/Result/Continue"));
    ASSERT_TRUE(WaitUntil([] { return scenes::IsLoaded("RaceEnd"); }));
    EXPECT_TRUE(Sees("Sunday Cup"));
    EXPECT_TRUE(ui::Shows("80"));
    EXPECT_EQ(ScoreManager::GetCoinBalance(), 100 - entry + prize) << "paid once";
    Press("Escape");
    EXPECT_TRUE(WaitUntil([] { return scenes::IsLoaded("Challenge_Menu"); }));
}

TEST_F(RaceDay, ALostCupMayBeEnteredAgainForNothingAlsoAfterARestart)
{
    scenes::Load("Main_Menu_Day");
    Seconds(0.5f);
    net::SetOnline(true);
    ScoreManager::SetCoinBalance(40);
    const auto enter = [this] {
        ASSERT_TRUE(Tap("Menu/Tabs/Challenge"));
        ASSERT_TRUE(Tap("/Challenge/SundayCup/Enter"));
        ASSERT_TRUE(Tap("/Intro/Panel/Start"));
        EXPECT_EQ(currentRaceModeData->PaidEntries(), 1) << "it can still be left";
    };
    ASSERT_TRUE(Tap("Menu/Tabs/Challenge"));
    ASSERT_TRUE(Tap("/Challenge/SundayCup/Enter"));
    ASSERT_TRUE(WaitUntil([] { return FindObject("/Intro/Panel/Start"); })); // the game is closed before it begins
    StartAfterCrash(runtime);
    scenes::Load("Main_Menu_Day");
    Seconds(0.5f);
    enter();
    ASSERT_TRUE(WaitUntil([] { return ui::IsShown(*FindObject("/HUD/Controls/LeftHand/Accelerator")); }));
    Frames(2);
    EXPECT_EQ(currentRaceModeData->PaidEntries(), 0) << "whoever leaves now has had his race";
    UIManager::Instance()->LoseLevel();
    Frames(2);
    StartAfterCrash(runtime);
    scenes::Load("Main_Menu_Day");
    Seconds(0.5f);
    EXPECT_EQ(ScoreManager::GetCoinBalance(), 0);
    enter();
}

TEST_F(RaceTest, TheOpponentEarnsNothingOnceItIsDecided)
{
    chapterMode = ChapterMode::Challenge;
    OpponentCarPrefab = nullptr;
    drive::Begin();
    scenes::Load("Level_161");
    Seconds(0.1f);
    ASSERT_TRUE(WaitUntil([] { return FindObject("/Intro/Panel/Start") && MultiplayerAISpawner::Instance(); }));
    GamePlayManager::Instance()->WinTheGame();
    ASSERT_TRUE(WaitUntil([] { return GamePlayManager::Instance()->currentGameState == AllGameStates::OTHER; }));
    const int points = ScoreManager::GetAIPointsBalance();
    for (MultiplayerAICarFollowSigns* sign : FindComponents<MultiplayerAICarFollowSigns>()) sign->Pass();
    EXPECT_EQ(ScoreManager::GetAIPointsBalance(), points);
}
