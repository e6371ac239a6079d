// What a drive has won is paid, and once: to whoever goes on at once, to whoever reads everything first, and to whoever closes the game
// in the moment in which it is won.

#include "core/state/progress.h"
#include "economy/score_manager.h"
#include "engine/input/input.h"
#include "engine/net/http.h"
#include "freedrive/rides/free_drive_game_manager.h"
#include "levels/level_data_manager.h"
#include "play/hud/ui_manager.h"
#include "play/level/game_play_manager.h"
#include "races/challenge_data.h"
#include "support/purse_test.h"
#include "vehicle/driving/vehicle_control.h"

using namespace KRVGameConstants;

namespace
{

using Buttons = std::vector<const char*>;

// What lies over a page, and is read first.
constexpr const char* Windows[] = {"/AfterSomeLessons/Welcome/Dialog/Content/Buttons/CancelButton",
                                   "/Promotion/Passengers/Window/Buttons/Later",
                                   "/Experience/New/Level/Continue",
                                   "/Experience/New/Car/Buttons/Continue",
                                   "/Experience/New/Chapter/Buttons/Continue",
                                   "/RaceProgress/Opened/Reward/Buttons/Continue"};

class Winner : public PurseTest
{
public:
    void Tap(const std::string& button)
    {
        const auto isThere = [](const std::string& one) { return FindObject(one) && ui::ObstacleTo(one).empty(); };
        for (float most = 30; most > 0 && !isThere(button); most -= 0.5f)
        {
            for (const char* window : Windows)
                if (isThere(window)) ui::Press(window);
            Seconds(0.5f);
        }
        ASSERT_TRUE(ui::Press(button)) << button;
    }
    void SetOff()
    {
        Tap("/Intro/Panel/Start");
        for (float most = 30; most > 0 && !ui::IsShown(*FindObject("/HUD/Controls/LeftHand/Accelerator"));
             most -= FrameTime)
            Frames(1);
        for (const char* key : {"G", "X"}) // belt, engine
            for (const bool isDown : {true, false}) input::SendKey(key, isDown), Frames(2);
    }
    void WinLevel()
    {
        SetOff();
        GamePlayManager::Instance()->cockpit.CountWay(200); // metres: else belt and engine weren't worth it
        UIManager::Instance()->WinLevel();
        Frames(2);
    }
    // Somebody is taken along, and brought where he wants to go.
    void Ride()
    {
        SetOff();
        const auto stopAt = [](const ParkingSpot& spot) {
            Object& car = GamePlayManager::Instance()->myCar->Owner();
            car.SetPlace(spot.carSpawnPoint->Position(), spot.carSpawnPoint->Rotation());
        };
        const auto places = FreeDrivePointManager::Instance();
        stopAt(*places->GetClosestPickupPoint(GamePlayManager::Instance()->myCar->Owner().Position()));
        Tap("/Screens/Ride/Intro/Panel/Accept");
        const auto waitUntilDriven = [this](bool isDriven) {
            for (float most = 30; most > 0 && GamePlayManager::Instance()->myCar->activeControl != isDriven;
                 most -= FrameTime)
                Frames(1);
        };
        waitUntilDriven(false);
        waitUntilDriven(true);
        stopAt(*places->DropPoint);
        waitUntilDriven(false);
    }

    static void Pass(int lessons)
    {
        for (int number = 1; number <= lessons + 1; ++number)
        {
            Level& lesson = *LevelOf(ChapterMode::Career, number);
            lesson.IsUnlocked = true;
            for (int star = 1; star <= 3; ++star) lesson.StarWon(star, number <= lessons);
            lesson.UpdatePreferences();
        }
        levels::CheckForChapterUnlock();
        ChallengeData::Instance()->IsChallengeAvailable();
    }
};

struct Prize
{
    const char* name;
    void (*isNear)(); // he has come so far that the next drive brings it
    Buttons way;      // from the menu into the drive
    Buttons on;       // from its result
    Buttons back;     // from the menu, once the game was started again
    void (Winner::*drives)() = &Winner::WinLevel;
    bool drivesAgain = false; // it is told after the next drive, too
};
const Buttons ToFifthLesson{"/Career/Difficulties/Novice", "/Menu/Levels/Content/Level_5"},
    ToSixthLesson{"/Career/Difficulties/Novice", "/Menu/Levels/Content/Level_6"}, ToRaces{"/Menu/Tabs/Challenge"},
    ToRace{"/Menu/Tabs/Challenge", "/Challenge/Ladder/Race/Play"},
    ToCup{"/Menu/Tabs/Challenge", "/Challenge/SundayCup/Enter"},
    ToCity{"/Menu/Tabs/FreeDrive", "/FreeDrive/Open/Pass/Ready/Drive", "/FreeDrive/Open/Levels/Day"},
    ToMenu{"/Result/Continue", "/Result/Next"}, OnceMore{"/Result/Retry"};

const Prize prizes[] = {
    {"Rank", [] { Winner::Pass(4), totalStarCount = 8; }, ToFifthLesson, OnceMore, ToFifthLesson, &Winner::WinLevel,
     true},
    {"Group", [] { Winner::Pass(5); }, ToSixthLesson, OnceMore, ToSixthLesson, &Winner::WinLevel, true},
    {"Race", [] { Winner::Pass(4); }, ToRace, ToMenu, ToRaces},
    {"FifthRace", [] { Winner::Pass(4), ChallengeData::ChallengeLevelWinCount = 4; }, ToRace, ToMenu, ToRaces},
    {"Cup", [] { Winner::Pass(4), ScoreManager::SetCoinBalance(40); }, ToCup, ToMenu, ToRaces},
    {"Ride", [] { Winner::Pass(10); }, ToCity, {"/Screens/Ride/Rewards/Panel/DriveOn"}, {}, &Winner::Ride},
};

class Winners : public Winner, public testing::WithParamInterface<Prize>
{
};

}

TEST_P(Winners, ArePaidTheSameHoweverTheyGoOn)
{
    const Prize& prize = GetParam();
    enum { Reads, GoesOnAtOnce, StartsAgain };
    std::map<int, Balances> purse;
    for (const int way : {Reads, GoesOnAtOnce, StartsAgain})
    {
        Begin();
        random::Seed(1);
        net::SetOnline(true);
        prize.isNear();
        for (const char* button : prize.way) Tap(button);
        (this->*prize.drives)();
        if (way == StartsAgain)
        {
            StartAfterCrash(runtime);
            scenes::Load("Main_Menu_Day");
        }
        for (const char* button : way == StartsAgain ? prize.back : prize.on)
        {
            if (way == Reads) Seconds(10);
            Tap(button);
        }
        if (prize.drivesAgain) (this->*prize.drives)();
        Seconds(12);
        purse[way] = Owned();
    }
    EXPECT_EQ(purse[GoesOnAtOnce], purse[Reads]);
    EXPECT_EQ(purse[StartsAgain], purse[Reads]);
}

INSTANTIATE_TEST_SUITE_P(Of, Winners, testing::ValuesIn(prizes), [](const auto& info) { return info.param.name; });
