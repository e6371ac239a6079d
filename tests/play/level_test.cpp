// The first level, as a player drives it, and what its end is worth.

#include "core/state/cars.h"
#include "core/state/city_level.h"
#include "core/state/drive_result.h"
#include "core/state/economy.h"
#include "core/state/level_tables.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "core/state/settings.h"
#include "economy/score_manager.h"
#include "engine/app/screen.h"
#include "engine/core/text.h"
#include "engine/input/input.h"
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/ui/interface.h"
#include "framework/game/game_manager.h"
#include "framework/items/level_manager.h"
#include "garage/car_deal.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "levels/level_data_manager.h"
#include "play/hud/notifications.h"
#include "play/hud/ui_manager.h"
#include "play/level/game_play_manager.h"
#include "rules/zones/judge.h"
#include "support/started_level.h"
#include "vehicle/driving/vehicle_control.h"

using namespace KRVGameConstants;

namespace
{

class LevelTest : public EngineTest
{
protected:
    void Start()
    {
        scenes::Load("Suburb");
        scenes::Add("Level_1");
        Seconds(0.1f);
        level = *GamePlayManager::Instance();
    }
    // Past the introduction.
    void DriveOff()
    {
        WaitUntil([] { return ui::ObstacleTo("/Intro/Panel/Start").empty(); });
        EXPECT_TRUE(ui::Press("/Intro/Panel/Start"));
        EXPECT_TRUE(WaitUntil([] { return ui::IsShown(*FindObject("/HUD/Controls/LeftHand/Accelerator")); }));
    }
    bool WaitUntil(const std::function<bool()>& isSo, float most = 20)
    {
        for (; most > 0 && !isSo(); most -= FrameTime) Frames(1);
        return isSo();
    }
    bool IsIn(const char* scene) { return scenes::Active()->name == scene; }
    float Place() const { return level->myCar->Owner().Position().z; }
    static bool ShowsText(const char* key)
    {
        return ui::Shows(text::ToUpper(GlobalLocalisation::GetTextOrKey(key), "en"));
    }
    void DriveIntoWall()
    {
        Object& wall = CreateObject("Wall");
        wall.SetPosition(level->myCar->Owner().ToWorld({0, 1, 4}));
        wall.Add<BoxCollider>().size = {4, 2, 1};
        level->myCar->myRigidbody->SetVelocity(level->myCar->Owner().Forward() * 6.0f);
    }

    // On along the street at the pace of a learner, and to a halt there.
    void DriveTo(float place)
    {
        int foot = -1;
        const char* pressed = nullptr;
        for (float time = 40; time > 0 && level->currentGameState == AllGameStates::INGAME;
             time -= FrameTime, Frames(1))
        {
            const float way = place - Place(), speed = level->myCar->speed, wanted = Clamp(way * 2.5f, 0.0f, 22.0f);
            const char* pedal = speed < wanted - 1 ? "Accelerator" : speed > wanted + 1 ? "Brake" : nullptr;
            if (way < 0.3f && speed < 0.3f) break;
            if (pedal == pressed) continue;
            if (foot >= 0) ui::Release(foot);
            foot = pedal ? ui::Hold(pedal) : -1;
            pressed = pedal;
        }
        if (foot >= 0) ui::Release(foot);
        Frames(1);
    }

    Ref<GamePlayManager> level;
};

}

TEST_F(LevelTest, IsWonByWhoeverLetsPeopleCrossAndParks)
{
    log::Capture log;
    Start();
    EXPECT_EQ(level->currentGameState, AllGameStates::WAITING);
    DriveOff();
    const int coins = ScoreManager::GetCoinBalance();
    EXPECT_TRUE(ui::Press("SeatBelt"));
    Frames(2);
    EXPECT_TRUE(ui::Press("StartEngine"));
    Frames(2);
    EXPECT_EQ(ScoreManager::GetCoinBalance(), coins + 40);

    DriveTo(48);
    EXPECT_TRUE(WaitUntil([] { return !FindObject("/Crossing/Line")->IsActive(); }, 12)); // a family crosses
    DriveTo(90);
    EXPECT_TRUE(IsIn("Suburb")); // short of the bay nothing is won
    DriveTo(106.4f);
    EXPECT_TRUE(WaitUntil([] { return ui::Shows("NICELY PARKED."); }, 2));
    EXPECT_TRUE(WaitUntil([&] { return IsIn("InterimScreen"); }, 2));
    EXPECT_TRUE(driveResult.Level_win_lose);
    EXPECT_EQ(driveResult.currentStarCount, 3);
    EXPECT_EQ(GameManager::Instance()->TimesLevelsPlayed, 1);
    for (const log::Capture::Line& line : log.Lines()) EXPECT_LT(line.level, log::Level::Warning) << line.text;
}

TEST_F(LevelTest, BeltAndEnginePayForADriveAndNotForTwoButtons)
{
    enum { Left, LeftAfterAFewStreets, LeftAfterALongWay, Lost };
    for (const auto& [pay, end] :
         {std::pair(40, Left), {0, LeftAfterAFewStreets}, {0, Lost}, {40, LeftAfterALongWay}, {40, Left}})
    {
        Start();
        DriveOff();
        const int coins = ScoreManager::GetCoinBalance();
        for (const char* control : {"SeatBelt", "StartEngine"})
        {
            EXPECT_TRUE(ui::Press(control));
            Seconds(0.4f);
        }
        EXPECT_EQ(ScoreManager::GetCoinBalance(), coins + pay);
        if (end != Left) level->cockpit.CountWay(end == LeftAfterALongWay ? 1500 : 100);
        if (end == Lost) level->GiveUp();
    }
}

TEST_F(LevelTest, IsLostByWhoeverCrashesTooOften)
{
    Start();
    GameManager::Instance()->Levels->SetSelected(5); // the first lessons forgive everything
    FindObject("/Goals")->SetActive(false);
    DriveOff();
    level->currentDamage = 1;
    ui::Hold("Accelerator"); // into the school
    WaitUntil([&] { return IsIn("GameOver"); });
    EXPECT_TRUE(IsIn("GameOver"));
    EXPECT_FALSE(driveResult.Level_win_lose);
    EXPECT_TRUE(LevelController::gameOver);
}

TEST_F(LevelTest, WhoeverTriesAgainStillSitsInTheCar)
{
    for (const auto& [source, most] : {std::pair("level_select", 5.0f), std::pair("replay_lose", 2.5f)})
    {
        levelFromSource = source;
        Start();
        WaitUntil([] { return ui::ObstacleTo("/Intro/Panel/Start").empty(); });
        EXPECT_TRUE(ui::Press("/Intro/Panel/Start"));
        const auto isReady = [] { return ui::IsShown(*FindObject("/HUD/Controls/LeftHand/Accelerator")); };
        EXPECT_TRUE(WaitUntil(isReady, most)) << source;
        EXPECT_FALSE(level->engineStarted) << "the first lesson begins with that";
        EXPECT_TRUE(level->myCar->activeControl);
    }
    levelFromSource = "level_select";
}

TEST_F(LevelTest, ACarIsStillToBeTriedWhereTheLessonLendsAnother)
{
    Start();
    dynamic_cast<CampusLevel&>(*SelectedOf<Level>()).VehicleName = "ts_bus_010";
    TryCar(*CarDynamicData::Find("ts_sed_005")); // as the result of the last one offers it
    Start();
    EXPECT_EQ(CurrentCar, "ts_bus_010");
    scenes::Load("InterimScreen");
    Seconds(0.1f);
    EXPECT_EQ(CurrentCar, DefaultCar);
    EXPECT_TRUE(CarDeal(*CarDynamicData::Find("ts_sed_005")).isTestDriveReady);
}

TEST_F(LevelTest, ATestDriveWaitsForWhoeverLeavesItsLessonOrTurnsBackAtOnce)
{
    Start();
    const DynamicCarProperties& car = *CarDynamicData::Find("ts_sed_005");
    CountVideoToTry(car, "test", "test");
    ASSERT_TRUE(CarDeal(car).isTestDriveReady);
    const struct
    {
        bool drivesOff;
        float metres;
        bool isFree = false;
    } cases[] = {{false, 0}, {false, 0}, {true, 5}, {true, 40}, {true, 5, true}, {true, 40, true}};
    for (const auto& [drivesOff, metres, isFree] : cases)
    {
        TryCar(car);
        Start();
        EXPECT_EQ(CurrentCar, car.CarName);
        if (drivesOff)
        {
            DriveOff();
            DriveTo(Place() + metres);
            if (isFree) gameModePlayed = ChapterMode::FreeDrive;
            scenes::Load("Main_Menu_Day");
        }
        else
            EXPECT_TRUE(ui::Press("/Intro/Back"));
        Seconds(0.2f);
        EXPECT_EQ(CurrentCar, DefaultCar);
        EXPECT_EQ(CarDeal(car).isTestDriveReady, !isFree || metres < 30) << metres;
        EXPECT_TRUE(CarDeal(car).Sells(PriceOptions::COINS)) << "all the while";
    }
}

TEST_F(LevelTest, ATruckIsStillToBeTriedWhereTheSpotIsInACarPark)
{
    Start();
    const DynamicCarProperties& truck = *CarDynamicData::Find("ts_trk_012");
    for (const bool isInCarPark : {true, false}) // else beside the street, where there is room
    {
        CarDynamicData::KeepTestDrive(truck.CarName);
        TryCar(truck);
        scenes::Load(isInCarPark ? "Level_10" : "Level_14");
        Seconds(0.1f);
        EXPECT_EQ(CurrentCar, isInCarPark ? DefaultCar : truck.CarName);
        EXPECT_EQ(CarDeal(truck).isTestDriveReady, isInCarPark);
        scenes::Load("InterimScreen");
        Seconds(0.1f);
    }
}

TEST_F(LevelTest, EachTestDriveIsOneAlsoInALessonThatTheCarHasSeen)
{
    Start();
    const DynamicCarProperties& car = *CarDynamicData::Find("ts_sed_005");
    for (int drive = 0; drive < 2; ++drive)
    {
        CarDynamicData::KeepTestDrive(car.CarName);
        TryCar(car);
        for (int attempt = 0; attempt < 2; ++attempt)
        {
            Start();
            EXPECT_EQ(CurrentCar, car.CarName);
            EXPECT_FALSE(CarDeal(car).isTestDriveReady);
        }
        scenes::Load("InterimScreen");
        Seconds(0.1f);
    }
}

TEST_F(LevelTest, NothingChangesAnOutcomeAnyMore)
{
    Start();
    DriveOff();
    level->WinTheGame();
    level->currentDamage = 0; // the car rolls on, into a wall and over a line
    judge::LoseIfHealthIsGone();
    judge::Blame(judge::Rule::Stop, Notice::Plain("Stop!"));
    level->LoseTheGame();
    WaitUntil([&] { return IsIn("InterimScreen"); });
    EXPECT_TRUE(IsIn("InterimScreen"));
    EXPECT_TRUE(driveResult.Level_win_lose);
    EXPECT_EQ(judge::deeds.size(), 0);
}

TEST_F(LevelTest, BlameShowsWhetherItCostsAStar)
{
    Start();
    DriveOff();
    Seconds(3);
    const Object& star = *FindObject("/HUD/Notice/LostStar");
    const auto left = [] {
        return std::ranges::count_if(std::array{1, 2, 3}, [](int number) {
            return ui::IsShown(*FindObject(fmt::format("/HUD/Controls/Stars/Row/Star{}/Full", number)));
        });
    };
    const auto costsStar = [&] {
        judge::Blame(judge::Rule::Stop, Notice::Plain("Stop!"));
        Seconds(0.5f);
        EXPECT_TRUE(ui::Shows("STOP!"));
        const bool isShown = ui::IsShown(star);
        Seconds(2);
        return isShown;
    };
    EXPECT_EQ(left(), 3);
    EXPECT_TRUE(costsStar());
    EXPECT_EQ(left(), 2);
    judge::Warn(Notice::Plain("Careful!"));
    Seconds(0.5f);
    EXPECT_FALSE(ui::IsShown(star)) << "a warning is free";
    Seconds(2);
    EXPECT_TRUE(costsStar());
    EXPECT_FALSE(costsStar()) << "whoever passes keeps one";
    EXPECT_EQ(left(), 1);
}

TEST_F(LevelTest, PaysAndRecordsStarsByTheRulesThatWereKept)
{
    const struct
    {
        int level, rules, broken, stars, coins, bonus = 0;
    } drives[] = {
        {1, 3, 0, 3, 375}, {1, 3, 1, 2, 150}, {4, 3, 2, 1, 75}, {4, 3, 2, 1, 75 + 150, 150},
        {4, 3, 7, 1, 75},  {4, 0, 1, 2, 150}, {7, 3, 0, 3, 0}, // beyond the table
    };
    for (const auto& drive : drives)
    {
        preferences::DeleteAll();
        Restart();
        scenes::Load("Main_Menu_Day");
        Frames(2);
        LevelTable<int>(ChapterMode::Career, "_star_1").stored = std::vector<int>(6, 1);
        LevelTable<float>(ChapterMode::Career, "_multiplier").stored = std::vector<float>(6, 1.5f);
        Start();
        GameManager::Instance()->Levels->SetSelected(drive.level);
        LevelManager::Level()->isBonusLevel = drive.bonus > 0;
        LevelManager::Level()->CoinTarget = drive.bonus;
        level->totalNoOfRules = drive.rules;
        for (int i = 0; i < drive.broken; ++i)
        {
            judge::Blame(judge::Rule::Speed, {});
            Seconds(2); // else it is the same deed
        }
        const int coins = ScoreManager::GetCoinBalance();
        totalStarCount = 8; // two short of a new rank
        level->WinTheGame();
        Frames(1);
        EXPECT_EQ(preferences::GetInt("XPLevelBonusOwed"), drive.stars > 1 ? drive.coins / 8 * 10 : 0);
        EXPECT_EQ(driveResult.currentStarCount, drive.stars) << drive.rules << " rules, " << drive.broken << " broken";
        EXPECT_EQ(ScoreManager::GetCoinBalance() - coins, drive.coins) << drive.rules << " rules, " << drive.broken;
        EXPECT_EQ(LevelManager::Level()->StarsWonCount(), drive.coins ? drive.stars : 0);
        EXPECT_EQ(CollectedStars, drive.coins ? drive.stars : 0);
    }
}

TEST_F(LevelTest, ABonusIsPaidOnceAndWithAllStarsEachGoodDriveStillCounts)
{
    const auto win = [&] {
        Start();
        LevelManager::Level()->isBonusLevel = true;
        LevelManager::Level()->CoinTarget = 150;
        const int coins = ScoreManager::GetCoinBalance(), won = LevelsWon;
        level->WinTheGame();
        Frames(1);
        return std::pair(ScoreManager::GetCoinBalance() - coins, LevelsWon - won);
    };
    const auto [first, counted] = win();
    EXPECT_EQ(counted, 1);
    EXPECT_EQ(win(), std::pair(first - 150, 0));
    for (const auto& lesson : GameManager::Instance()->Levels->Items)
        for (int star : {1, 2, 3}) lesson->StarWon(star, true);
    LevelsWon = 9;
    EXPECT_EQ(win(), std::pair(first - 150, 1));
    EXPECT_TRUE(IS_VIP_REWARD_AVAILABLE()) << "the menu tells of the crate";
}

TEST_F(LevelTest, ADifficultyToWhichLossesHaveLedIsToldOfAfterTheNextWin)
{
    Start();
    const auto levels = LevelDataManager::Instance();
    const int known = levels->GetFirstLevelNumberForDifficulty(CAMPUSDIFFICULTY::SKILLED); // in an older version
    for (int lesson : {known, known + 1}) LevelOf(ChapterMode::Career, lesson)->StarWon(1, true);
    const int first = levels->GetFirstLevelNumberForDifficulty(CAMPUSDIFFICULTY::SEASONED);
    LevelOf(ChapterMode::Career, first)->IsUnlocked = true;
    level->WinTheGame();
    Frames(1);
    EXPECT_EQ(driveResult.opened, std::vector<std::string>{"Difficulty2"});
}

TEST_F(LevelTest, OneImportantNoticeWaitsForTheOther)
{
    Start();
    DriveOff();
    UIManager& hud = *UIManager::Instance();
    hud.ShowNotificationPanel(Mood::Happy, Notice::Plain("one").Important());
    hud.ShowNotificationPanel(Mood::Happy, Notice::Plain("two").Important());
    hud.ShowNotificationPanel(Mood::Happy, Notice::Plain("three"));
    Seconds(2);
    EXPECT_TRUE(ui::Shows("ONE"));
    EXPECT_TRUE(WaitUntil([] { return ui::Shows("THREE"); }, 5)); // of those that wait only the last is said
    EXPECT_FALSE(ui::Shows("ONE"));
    EXPECT_TRUE(WaitUntil([] { return !ui::Shows("THREE"); }, 5));
    for (int i = 0; i < 50; ++i, Seconds(0.1f)) EXPECT_FALSE(ui::Shows("TWO") || ui::Shows("THREE"));
}

TEST_F(LevelTest, WhoeverBucklesUpBeforeTheControlsAreThereDrivesWithTheBelt)
{
    Start();
    WaitUntil([] { return ui::ObstacleTo("/Intro/Panel/Start").empty(); });
    EXPECT_TRUE(ui::Press("/Intro/Panel/Start"));
    Seconds(0.7f);
    ASSERT_FALSE(ui::IsShown(*FindObject("/HUD/Controls/LeftHand/Accelerator")));
    input::SendKey("G", true);
    input::SendKey("G", false);
    input::SendKey("Up", true);
    EXPECT_TRUE(WaitUntil([this] { return level->myCar->speed > 3; }));
    EXPECT_TRUE(UIManager::seatBeltOn());
    EXPECT_FALSE(ui::Shows(text::ToUpper(UIManager::Instance()->SeatBeltNotificationText.FormatValue(), "en")));
}

TEST_F(LevelTest, WhoeverHoldsTheGasSinceGettingInCanStillBuckleUpInTime)
{
    Start();
    WaitUntil([] { return ui::ObstacleTo("/Intro/Panel/Start").empty(); });
    EXPECT_TRUE(ui::Press("/Intro/Panel/Start"));
    Seconds(0.7f);
    input::SendKey("Up", true);
    EXPECT_TRUE(WaitUntil([] { return ui::IsShown(*FindObject("/HUD/Controls/LeftHand/Accelerator")); }));
    Seconds(1); // to see that it is open
    EXPECT_FALSE(UIManager::seatBeltRewarded());
    for (const bool isDown : {true, false}) input::SendKey("G", isDown), Frames(2);
    EXPECT_TRUE(ui::Shows(text::ToUpper(GlobalLocalisation::GetTextOrKey("SeatBelt.IsOn"), "en")));
    EXPECT_TRUE(WaitUntil([this] { return level->myCar->speed > 3; }));
}

TEST_F(LevelTest, TheCarStandsFreeBesideTheCardThatIntroducesTheLesson)
{
    for (const char* language : {"English", "Arabic"})
    {
        GlobalLocalisation::SetLanguage(language);
        Start();
        WaitUntil([] { return ui::ObstacleTo("/Intro/Panel/Start").empty(); });
        for (const float side : {-0.8f, 0.8f})
        {
            const Vector2 corner(Camera::Main()->WorldToScreen(level->myCar->Owner().ToWorld({side, 0.6f, -2})));
            EXPECT_TRUE(ui::ObjectsAt(corner).empty()) << language;
            EXPECT_TRUE(corner.x > 0 && corner.x < static_cast<float>(screen::Width())) << language;
        }
    }
}

TEST_F(LevelTest, TheBeltStaysOffWhereItsKeyWasPressedUnderTheIntroduction)
{
    Start();
    WaitUntil([] { return ui::ObstacleTo("/Intro/Panel/Start").empty(); });
    for (const bool isDown : {true, false}) input::SendKey("G", isDown), Frames(2);
    EXPECT_TRUE(ui::Press("/Intro/Panel/Start"));
    EXPECT_TRUE(WaitUntil([] { return ui::IsShown(*FindObject("/HUD/Controls/LeftHand/Accelerator")); }));
    Seconds(0.5f);
    EXPECT_FALSE(UIManager::seatBeltOn());
}

TEST_F(LevelTest, ADamagedCarIsNamedAtOnceAlsoWhileSomethingIsExplained)
{
    Start();
    DriveOff();
    gameMode = GameMode::Night; // the first lessons spare the car
    const int health = level->currentDamage;
    UIManager::Instance()->ShowNotificationPanel(Mood::Calm, Notice::Plain("one").Important());
    DriveIntoWall();
    EXPECT_TRUE(WaitUntil([&] { return level->currentDamage < health; }, 2));
    Frames(2);
    EXPECT_TRUE(ShowsText("Damage.Text1"));
}

TEST_F(LevelTest, WhatHasCostAStarCanBeReadBeforeTheNextIsSaid)
{
    for (const bool isSameDeed : {true, false})
    {
        Start();
        DriveOff();
        gameMode = GameMode::Night; // the first lessons spare the car
        const Object& star = *FindObject("/HUD/Notice/LostStar");
        UIManager::Instance()->ShowNotificationPanel(Mood::Stern, Notice::Plain("one").Important());
        judge::Blame(judge::Rule::Pavement, Notice::Plain("Stop!"));
        Seconds(isSameDeed ? 0.2f : 1.3f);
        const int health = level->currentDamage;
        DriveIntoWall();
        EXPECT_TRUE(WaitUntil([&] { return level->currentDamage < health; }, 2));
        Seconds(isSameDeed ? 1.3f : 0.3f);
        EXPECT_TRUE(ui::Shows("STOP!") && ui::IsShown(star)) << isSameDeed;
        EXPECT_TRUE(WaitUntil([] { return ShowsText("Damage.Text1"); }, 1.5f)) << isSameDeed;
        EXPECT_EQ(judge::deeds.size(), isSameDeed ? 1 : 2);
        EXPECT_EQ(ui::IsShown(star), !isSameDeed) << "each star is shown once";
    }
}

TEST_F(LevelTest, WhoeverStepsOnTheGasInFrontOfAWallIsToldHowToBackUpUntilHeDoes)
{
    Start();
    DriveOff();
    EXPECT_TRUE(ui::Press("SeatBelt"));
    DriveIntoWall();
    Seconds(12); // he looks around
    EXPECT_FALSE(ShowsText("Rules.NoWay"));
    for (int press = 0; press < 3; ++press)
        for (const bool isDown : {true, false}) input::SendKey("W", isDown), Seconds(isDown ? 0.7f : 0.3f);
    EXPECT_TRUE(ShowsText("Rules.NoWay"));
    input::SendKey("W", true);
    for (const float time : {3, 6, 9})
    {
        Seconds(3);
        EXPECT_TRUE(ShowsText("Rules.NoWay")) << time;
    }
    input::SendKey("W", false);
    Seconds(6);
    EXPECT_FALSE(ShowsText("Rules.NoWay")) << "he has given up";
}

TEST_F(LevelTest, BlameWaitsForNoPraise)
{
    Start();
    DriveOff();
    UIManager& hud = *UIManager::Instance();
    for (const Mood mood : {Mood::Happy, Mood::Stern})
    {
        hud.ShowNotificationPanel(mood, Notice::Plain("one").Important());
        hud.ShowRewardPenaltyNotification(0, Notice::Plain("two"));
        Seconds(0.5f);
        EXPECT_EQ(ui::Shows("TWO"), mood == Mood::Happy);
        hud.HideNotices();
    }
}

TEST_F(LevelTest, AWarningWaitsForNoPraise)
{
    Start();
    DriveOff();
    UIManager& hud = *UIManager::Instance();
    hud.ShowNotificationPanel(Mood::Happy, Notice::Plain("one").Important());
    hud.ShowNotificationPanel(Mood::Calm, Notice::Plain("two"));
    Seconds(0.5f);
    EXPECT_TRUE(ui::Shows("TWO"));
}

TEST_F(LevelTest, WhatWaitsForAPraiseIsNotSaidOnceNoticesAreHidden)
{
    Start();
    DriveOff();
    UIManager& hud = *UIManager::Instance();
    hud.ShowRewardPenaltyNotification(20, Notice::Plain("one"));
    hud.ShowNotificationPanel(Mood::Happy, Notice::Plain("two"));
    Seconds(0.5f);
    EXPECT_TRUE(ui::Shows("ONE"));
    hud.HideNotices(); // the drive is over
    for (int i = 0; i < 20; ++i, Seconds(0.1f)) EXPECT_FALSE(ui::Shows("TWO"));
}

TEST_F(LevelTest, ANoticeFollowsTheLanguage)
{
    Start();
    DriveOff();
    GlobalLocalisation::SetLanguage("English");
    UIManager& hud = *UIManager::Instance();
    const auto belt = Notice::Of("SeatBelt.IsOn");
    for (const bool pays : {true, false})
    {
        pays ? hud.ShowRewardPenaltyNotification(20, belt) : hud.ShowNotificationPanel(Mood::Happy, belt);
        GlobalLocalisation::SetLanguage("French");
        Frames(2);
        EXPECT_TRUE(ui::Shows(text::ToUpper(GlobalLocalisation::GetTextOrKey("SeatBelt.IsOn"), "fr")));
        GlobalLocalisation::SetLanguage("English");
        Frames(2);
    }
}

TEST_F(LevelTest, TwoPraisesAtOncePayAsOne)
{
    Start();
    DriveOff();
    GlobalLocalisation::SetLanguage("English");
    const auto praise = [this](const char* reason, float seconds) {
        UIManager::Instance()->ShowRewardPenaltyNotification(20, Notice::Plain(reason));
        Seconds(seconds);
    };
    Seconds(2);
    praise("one", 0.3f);
    EXPECT_TRUE(ui::Shows("+20 COINS"));
    praise("two", 1.5f);
    EXPECT_TRUE(ui::Shows("ONE\nTWO")) << "who reads only the second must see what the coins are for";
    EXPECT_TRUE(ui::Shows("+40 COINS"));
    praise("three", 0.3f);
    EXPECT_TRUE(ui::Shows("+20 COINS"));
}

TEST_F(StartedLevel, WhoeverTriesAgainIsBuckledUpAndTheEngineRuns)
{
    for (const bool isAgain : {true, false})
    {
        levelFromSource = isAgain ? "replay_pause" : "level_select";
        ASSERT_NO_FATAL_FAILURE(StartLevel("Level_2", false));
        const auto level = GamePlayManager::Instance();
        EXPECT_EQ(level->cockpit.Belt().IsOn(), isAgain);
        EXPECT_EQ(level->engineStarted, isAgain);
        EXPECT_EQ(ui::IsShown(*FindObject("/HUD/Controls/LeftHand/SeatBelt/Ask")), !isAgain);
        EXPECT_EQ(UIManager::Instance()->rewardPenaltyNotification->IsActive(), isAgain) << "what they pay is said";
    }
}
