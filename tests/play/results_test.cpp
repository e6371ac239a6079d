// The screens after a level: what they show, what they pay, and where they lead.

#include "core/once.h"
#include "core/state/cars.h"
#include "core/state/drive_result.h"
#include "core/state/economy.h"
#include "core/state/neighbours.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "economy/score_manager.h"
#include "engine/app/app.h"
#include "engine/app/screen.h"
#include "engine/net/http.h"
#include "engine/storage/files.h"
#include "engine/ui/box.h"
#include "engine/ui/image.h"
#include "engine/ui/interface.h"
#include "engine/ui/key_binding.h"
#include "engine/ui/text.h"
#include "framework/game/game_manager.h"
#include "framework/items/world.h"
#include "framework/localisation/global_localisation.h"
#include "garage/car_deal.h"
#include "garage/car_turn.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "levels/level_data_manager.h"
#include "play/results/interim_screen.h"
#include "races/challenge_data.h"
#include "races/race_mode.h"
#include "rules/zones/judge.h"
#include "support/new_game_test.h"
#include "support/played_script.h"
#include "support/texts.h"
#include "ui/navigation/back_button.h"

using namespace KRVGameConstants;

namespace
{

class ResultsTest : public NewGameTest
{
protected:
    // The screen after a level of the career.
    void Finish(int level, const char* screen)
    {
        GameManager::Instance()->SelectWorld(1);
        GameManager::Instance()->Levels->SetSelected(level);
        LastPlayedLevelNo = level;
        scenes::Load(screen);
        Seconds(0.5f);
    }
    void Win(int level, int stars = 3, int coins = 10)
    {
        drive::Ended(true);
        drive::Rated(stars);
        drive::EarnedCoins(coins, 0, 1);
        Finish(level, "InterimScreen");
    }
    void Lose(int level)
    {
        drive::Ended(false);
        Finish(level, "GameOver");
    }
    std::string ButtonsShown() const
    {
        std::string names;
        for (const char* name : {"Retry", "Replay", "Skip", "Next"})
            if (FindObject(std::string("/Result/") + name)->IsActive()) names += std::string(name) + " ";
        return names;
    }
};

}

TEST_F(ResultsTest, AVideoPaysTheCoinsOfTheLevelThreeTimesThenTwice)
{
    for (const int times : {3, 2, 3})
    {
        Win(1);
        const int coins = ScoreManager::GetCoinBalance(), earned = CoinsEarned;
        Seconds(4); // the stars come first
        EXPECT_TRUE(ui::Press("Watch"));
        Seconds(0.2f);
        services.ads.CloseVideo();
        Seconds(0.2f);
        EXPECT_EQ(ScoreManager::GetCoinBalance(), coins);
        EXPECT_TRUE(ui::Press("Watch")); // it can still be had
        Seconds(0.2f);
        services.ads.WatchVideo();
        Seconds(3);
        EXPECT_EQ(ScoreManager::GetCoinBalance(), coins + 10 * (times - 1));
        EXPECT_EQ(CoinsEarned, earned + 10 * times);
        EXPECT_EQ(FindObject("/Result/Panel/Earned/Coins/Amount")->Get<Text>()->text, std::to_string(times * 10));
        EXPECT_FALSE(ui::IsShown(*FindObject("/Result/Offer/Coins/Watch")));
    }
}

TEST_F(ResultsTest, AsManyStarsLandAsWereWon)
{
    for (const int stars : {1, 2, 3})
    {
        Win(1, stars);
        EXPECT_FALSE(FindObject("/Result/Panel/Stars/Star2/Full")->IsActive()); // one after the other
        Seconds(2);
        int landed = 0;
        for (const char* star : {"Star1", "Star2", "Star3"})
            landed += FindObject(fmt::format("/Result/Panel/Stars/{}/Full", star))->IsActive();
        EXPECT_EQ(landed, stars);
    }
}

TEST_F(ResultsTest, NameTheWorstMistakesOnceEachAsTheyWereToldWithTheStarsTheyHaveCost)
{
    using judge::Rule;
    judge::Blame(Rule::Pavement, Notice::Plain("The sidewalk!")); // on which he hits a lamp: one deed, told once
    for (const Rule rule : {Rule::Crash, Rule::Crash, Rule::Blinkers, Rule::Lights, Rule::Crash})
    {
        judge::Blame(rule, Notice::Plain(std::string(EnumName(rule)) + "!"));
        Seconds(2); // else it is the same deed
    }
    Win(1, 1);
    const auto said = [](const char* row) {
        return FindObject(fmt::format("/Result/Panel/Mistakes/{}/Advice", row))->Get<Text>()->text;
    };
    EXPECT_EQ(said("First"), "Crash.");
    EXPECT_EQ(said("Second"), "The sidewalk.");
    EXPECT_EQ(said("Third"), "Lights.");
    const auto costsStar = [](const char* row) {
        return FindObject(fmt::format("/Result/Panel/Mistakes/{}/Cost", row))->IsActive();
    };
    EXPECT_TRUE(costsStar("First"));
    EXPECT_TRUE(costsStar("Second"));
    EXPECT_FALSE(costsStar("Third")); // the stars were gone by then
}

TEST_F(ResultsTest, WhoeverFailsTheDrivingTestReadsAllThatCounted)
{
    using judge::Rule;
    for (const auto& [rule, said] :
         {std::pair(Rule::SeatBelt, "The belt!"), {Rule::Blinkers, "The signal!"}, {Rule::Crash, "The post!"}})
        judge::Blame(rule, Notice::Plain(said)), Seconds(2);
    judge::hasLostLevel = true;
    Lose(20);
    for (const char* told : {"The belt.", "The signal.", "The post."}) EXPECT_TRUE(ui::Shows(told)) << told;
    EXPECT_FALSE(Says("Lost.Damage"));
}

TEST_F(ResultsTest, APerfectDriveTellsWhatWasPraisedLastEachOnce)
{
    const auto praise = [](const char* key) { judge::Reward(0, 0, Notice::Of(key)); };
    for (const char* key :
         {"Rules.StopSign.Followed", "Rules.People.Followed", "Rules.People.Followed", "Engine.Started"})
        praise(key);
    Win(1);
    EXPECT_TRUE(ui::Shows("Stop sign followed.\nYou let people cross."));
    judge::ForgetDeeds();
    for (const char* key : {"L14.Kept", "Rules.Headlights.Followed"}) praise(key); // the lesson's words, and the road's
    Win(14);
    EXPECT_TRUE(ui::Shows("You dazzled nobody."));
}

TEST_F(ResultsTest, ADentedCarHasAllStarsButNoPerfectDrive)
{
    for (const auto& [dents, title, below] : {std::tuple(0, "Result.ThreeStars", "Result.Rules"),
                                              {1, "Result.TwoStars", "Ride.OneHit"},
                                              {2, "Result.TwoStars", "Ride.TwoHits"},
                                              {5, "Result.TwoStars", "Ride.ManyHits"}})
    {
        drive::Begin();
        for (int i = 0; i < dents; ++i) drive::Dented();
        Win(1);
        EXPECT_TRUE(Says(title)) << dents;
        EXPECT_TRUE(Says(below)) << dents;
        EXPECT_EQ(driveResult.currentStarCount, 3);
    }
}

TEST_F(ResultsTest, WhereOnlyTheStarsArePerfectItSaysWhy)
{
    judge::Reward(0, 0, Notice::Of("Rules.StopSign.Followed"));
    drive::HasFlaw("Rules.Park.HalfOut");
    Win(1);
    EXPECT_TRUE(Says("Result.TwoStars"));
    EXPECT_TRUE(Says("Rules.Park.HalfOut"));
}

TEST_F(ResultsTest, AfterAnOldLessonOneMayGoOnWithTheNewest)
{
    for (const int number : {3, 4, 5})
    {
        auto* lesson = GameManager::Instance()->Worlds->GetItem(1)->Levels->GetItem(number);
        lesson->IsUnlocked = true;
        lesson->StarWon(1, number < 5);
    }
    drive::Ended(true);
    LevelSceneToLoad.clear();
    Finish(3, "GameOver");
    Seconds(2);
    EXPECT_TRUE(Says("L4.Desc"));
    EXPECT_TRUE(ui::Press("/Result/Panel/Won/Lesson/DriveOn"));
    Frames(3);
    EXPECT_EQ(LevelSceneToLoad, "Level_5");
}

TEST_F(ResultsTest, WhoeverWasLedPastALessonIsLedBackToItForThePrize)
{
    const auto& lessons = GameManager::Instance()->Worlds->GetItem(1)->Levels->Items;
    const int last = LevelDataManager::Instance()->GetLastLevelNumberForDifficulty(CAMPUSDIFFICULTY::NOVICE);
    for (int number = 1; number <= last + 1; ++number)
    {
        lessons[number - 1]->IsUnlocked = true;
        lessons[number - 1]->StarWon(1, number != 12 && number <= last);
    }
    IsDifficultyUnlocked(CAMPUSDIFFICULTY::SKILLED) = true; // he has been there
    drive::Ended(true);
    Finish(last, "GameOver");
    EXPECT_TRUE(ui::Shows("Still to pass: 12"));
    EXPECT_TRUE(ui::Shows("Lessons to go: 1"));
    const auto leadsFrom = [](int lesson, bool isWon) {
        GameManager::Instance()->Levels->SetSelected(lesson);
        drive::Begin();
        drive::Ended(isWon);
        if (isWon) drive::WonFirst();
        const Level* next = levels::Next();
        return next ? next->Number : 0;
    };
    EXPECT_EQ(leadsFrom(last, true), 12);
    EXPECT_EQ(leadsFrom(12, false), last + 1) << "not into those that he has passed";
    for (const auto& lesson : lessons)
        lesson->IsUnlocked = true, lesson->StarWon(1, lesson->Number != 12 && lesson->Number != 71);
    EXPECT_EQ(leadsFrom(160, true), 12) << "the licence wants all of them";
    lessons[12 - 1]->StarWon(1, true);
    EXPECT_EQ(leadsFrom(12, true), 71);
    lessons[71 - 1]->StarWon(1, true);
    EXPECT_EQ(leadsFrom(71, true), 0) << "that was the last one";
    for (const int star : {2, 3}) lessons[72 - 1]->StarWon(star, true);
    drive::Begin();
    drive::Ended(true);
    EXPECT_EQ(levels::Next()->Number, 73) << "he has driven it once more, for stars";
}

TEST_F(ResultsTest, LeadOnAlsoWhereTheFirstLessonIsTheLastOneToBePassed)
{
    for (const char* told : {"driving_licence", "driving_test"}) Once(told);
    for (const auto& lesson : GameManager::Instance()->Levels->Items)
        lesson->IsUnlocked = true, lesson->StarWon(1, true);
    drive::Begin();
    drive::WonFirst();
    Win(1);
    constexpr const char* Reward = "/Experience/New/Chapter/Buttons/Continue"; // for each group of lessons
    for (int i = 0; i < 100 && !scenes::IsLoaded("GameOver"); ++i, Seconds(0.5f))
        for (const char* way : {Reward, "/Result/Continue"})
            if (ui::ObstacleTo(way).empty()) ui::Press(way);
    EXPECT_TRUE(scenes::IsLoaded("GameOver"));
}

TEST_F(ResultsTest, TheNextPrizeIsTheNearestAlsoWhereTheLastLessonByNightBringsIt)
{
    const int last = levels::LastOf(GameMode::Night)->Number;
    for (int number = 1; number <= last; ++number)
    {
        LevelOf(ChapterMode::Career, number)->IsUnlocked = true;
        LevelOf(ChapterMode::Career, number)->StarWon(1, number < last);
    }
    drive::Ended(true);
    Finish(last - 1, "GameOver");
    EXPECT_TRUE(ui::Shows("Lessons to go: 1"));
}

TEST_F(ResultsTest, EscapeFirstFinishesTheStars)
{
    Win(1, 2);
    KRVBackButtonHelper::BackButtonPressed();
    Frames(2);
    EXPECT_TRUE(FindObject("/Result/Panel/Stars/Star2/Full")->IsActive());
    EXPECT_FALSE(FindObject("/Result/Panel/Stars/Star3/Full")->IsActive());
    EXPECT_TRUE(FindObject("/Result/Panel/Earned")->IsActive()); // what follows them has come too
    KRVBackButtonHelper::BackButtonPressed();
    Frames(4);
    EXPECT_TRUE(scenes::IsLoaded("Main_Menu_Day"));
}

TEST_F(ResultsTest, WhoeverCantWaitToTryAgainPressesOnce)
{
    LevelSceneToLoad.clear();
    Win(3);
    EXPECT_TRUE(ui::Press("/Result/Retry"));
    Frames(2);
    EXPECT_TRUE(FindObject("/Result/Panel/Stars/Star3/Full")->IsActive());
    EXPECT_EQ(LevelSceneToLoad, "") << "he sees them first";
    Seconds(1);
    EXPECT_EQ(LevelSceneToLoad, "Level_3");
}

TEST_F(ResultsTest, ACrateOpenedJustBeforeTheNextTryIsSeen)
{
    LevelSceneToLoad.clear();
    Win(3);
    EXPECT_TRUE(ui::Press("/Result/Retry"));
    Seconds(0.5f);
    EXPECT_TRUE(ui::Press("/Crates/Shown/Free/Open"));
    Seconds(1);
    EXPECT_EQ(LevelSceneToLoad, "");
    EXPECT_TRUE(ui::IsShown(*FindObject("/Crates/Opened/Free")));
}

TEST_F(ResultsTest, TheFirstLevelsLeadStraightToTheNextAndLaterOnesToTheLevelEnd)
{
    for (const auto& [level, next] : {std::pair(1, "Level_2"), std::pair(2, "Level_3"), std::pair(3, "GameOver")})
    {
        Begin();
        LevelSceneToLoad.clear();
        Win(level);
        Seconds(3);
        EXPECT_TRUE(FindObject("/Result/Offer")->IsActive());
        EXPECT_EQ(FindObject("/Crates")->IsActive(), level == 3) << "a newcomer has enough to look at";
        EXPECT_TRUE(ui::Press("Continue"));
        Frames(3);
        EXPECT_EQ(LevelSceneToLoad.empty() ? scenes::Active()->name : LevelSceneToLoad, next);
    }
    EXPECT_EQ(ButtonsShown(), "Replay Next ");
}

TEST_F(ResultsTest, SayWhyALessonCannotBeginAgain)
{
    Win(5);
    Seconds(4);
    net::SetOnline(false);
    EXPECT_TRUE(ui::Press("/Result/Retry"));
    Seconds(0.5f);
    EXPECT_TRUE(Says("NoInternetPopup.Message"));
}

TEST_F(ResultsTest, AskWhetherThePlayerLikesTheGameOnceADayInTheFirstWeek)
{
    const struct
    {
        int day, wins;
        bool online, askedToday, rated, asks;
        const char* page = "https://example.org/game";
    } cases[] = {
        {1, 2, true, false, false, false},     {1, 3, true, false, false, true}, {2, 0, true, false, false, false},
        {2, 1, true, false, false, true},      {7, 1, true, false, false, true}, {8, 9, true, false, false, false},
        {2, 1, false, false, false, false},    {2, 1, true, true, false, false}, {2, 1, true, false, true, false},
        {2, 1, true, false, false, false, ""},
    };
    for (const auto& c : cases)
    {
        SCOPED_TRACE(fmt::format("day {}, {} wins", c.day, c.wins));
        const auto installed = std::chrono::system_clock::now();
        time::SetDate(installed);
        Begin();
        time::SetDate(installed + std::chrono::hours(24 * (c.day - 1) + 1));
        Seconds(0.2f);
        SetRateUs_StarCountForDay(c.day, c.wins);
        if (c.askedToday) SetRateUs_PopUpShownStatusForDay(c.day, true);
        RateUsDone = c.rated;
        services.settings.storePage = c.page;
        net::SetOnline(c.online);
        Win(1);
        EXPECT_EQ(FindObject("/Result/RateUs")->IsActive(), c.asks);
        EXPECT_EQ(AndroidRateUsShownCount, c.asks ? 1 : 0);
    }
}

TEST_F(ResultsTest, WhoeverLosesTwiceMayGoOnAllTheSame)
{
    Lose(2);
    EXPECT_FALSE(FindObject("/Result/ScratchCard")->IsActive());
    LostLevelCount = -1;
    Lose(4);
    EXPECT_TRUE(FindObject("/Result/ScratchCard")->IsActive());
    EXPECT_EQ(ButtonsShown(), "Retry ");
    EXPECT_TRUE(ui::Shows("Keep your distance"));
    drive::LostBy(Loss::Pedestrian);
    Lose(4);
    EXPECT_EQ(ButtonsShown(), "Retry Skip ");
    EXPECT_TRUE(ui::Shows("You hit somebody"));
    const auto &card = *FindObject("/Result/ScratchCard")->Get<Box>(),
               &why = *FindObject("/Result/Skip/Why")->Get<Box>();
    const Rect button = card.Area();
    EXPECT_GT(why.ToScreen({why.Area().x, 0}).x, card.ToScreen({button.x + button.width, 0}).x) << "it says why";
    EXPECT_TRUE(GameManager::Instance()->Levels->GetItem(5)->IsUnlocked);
    EXPECT_EQ(services.analytics.Last("end_level").Text("end_reason"), "lose_by_pedestrian");

    EXPECT_TRUE(why.Owner().IsActive());
    GameManager::Instance()->Levels->GetItem(4)->StarWon(1, true);
    Lose(4);
    EXPECT_EQ(ButtonsShown(), "Retry Skip ");
    EXPECT_FALSE(FindObject("/Result/Skip/Why")->IsActive()) << "it was passed before";

    DynamicRetryCount = -1; // switched off
    for (int i = 0; i < 3; ++i) Lose(5);
    EXPECT_EQ(ButtonsShown(), "Retry ");

    DynamicRetryCount = 2;
    for (const auto& lesson : GameManager::Instance()->Levels->Items)
        lesson->IsUnlocked = true, lesson->StarWon(1, lesson->Number < 160);
    for (int i = 0; i < 3; ++i) Lose(160);
    EXPECT_EQ(ButtonsShown(), "Retry ") << "nothing comes after it";
}

TEST_F(ResultsTest, WhoeverHasWonEveryLessonGetsHisLicenceOnceAndNoAdverts)
{
    const auto win = [](int first, int last) {
        for (const auto& level : GameManager::Instance()->Worlds->GetItem(1)->Levels->Items)
            for (int star = 1; star <= 3 && level->Number >= first && level->Number <= last; ++star)
                level->IsUnlocked = true, level->StarWon(star, true);
    };
    const auto bringsLicence = [this] {
        Win(160);
        Seconds(4);
        return Says("Licence.Title");
    };
    win(2, 160);
    Once("driving_test");
    EXPECT_FALSE(bringsLicence()) << "the first lesson is left";
    win(1, 1);
    EXPECT_TRUE(bringsLicence());
    EXPECT_TRUE(ui::Shows("160/160"));
    EXPECT_FALSE(services.ads.onScreen);
    EXPECT_TRUE(ui::Press("/Licence/Page/Continue"));
    Finish(160, "GameOver");
    EXPECT_TRUE(ui::Shows("Career: 100%"));
    GlobalLocalisation::SetLanguage("German"); // the settings open above it
    Seconds(0.2f);
    EXPECT_TRUE(ui::Shows("geschafft"));
    GlobalLocalisation::SetLanguage("English");
    EXPECT_FALSE(bringsLicence()) << "he has it";
}

TEST_F(ResultsTest, TheFirstDrivingTestBringsTheLicenceOnceAndNobodyGetsPastIt)
{
    LevelOf(ChapterMode::Career, 20)->StarWon(1, true); // in an older version
    for (const int lesson : {21, 20, 27})
    {
        const bool isFirst = lesson == 21;
        Win(lesson, 2);
        if (isFirst) EXPECT_TRUE(ui::Press("/Result/Retry")) << "before his stars have landed";
        Seconds(0.5f);
        EXPECT_NE(ui::ObstacleTo("/Licence/Page/Continue"), "") << "another click is meant for the result, too";
        Seconds(1.5f);
        EXPECT_EQ(Says("Licence.Title") && Says("Exam.Passed"), isFirst) << lesson;
        EXPECT_FALSE(Says("Licence.Master")) << lesson;
        for (const char* way : {"Menu", "Retry", "Continue"})
            EXPECT_EQ(ui::ObstacleTo(fmt::format("/Result/{}", way)).empty(), !isFirst) << way << lesson;
        EXPECT_EQ(ui::Press("/Licence/Page/Continue"), isFirst) << lesson;
    }
    Win(20, 2);
    EXPECT_TRUE(Says("Exam.Passed"));
}

TEST_F(ResultsTest, TellWhatTheWayHasBroughtAndCostInTheLanguageOfTheMoment)
{
    PayOut({PriceOptions::COINS, 35000});
    drive::Begin(ScoreManager::GetCoinBalance());
    ScoreManager::UpdateCoinBalance(60);
    ScoreManager::UpdateCoinBalance(-20);
    drive::Paid(20);
    ASSERT_TRUE(BuyCar(*CarDynamicData::Find("ts_spt_008"), PriceOptions::COINS, "revive")); // beside his wreck
    Lose(30);
    EXPECT_TRUE(ui::Shows("+60 while driving"));
    EXPECT_TRUE(ui::Shows("−20 paid"));
    GlobalLocalisation::SetLanguage("German");
    Seconds(0.2f);
    EXPECT_TRUE(ui::Shows("+60 unterwegs"));

    drive::FoundCarPart();
    chapterMode = ChapterMode::FreeDrive; // whose last page names all that was found
    scenes::Load("GameOver");
    Seconds(0.5f);
    EXPECT_TRUE(ui::IsShown(*FindObject("/Result/Panel/TripOver/Brought/CarParts")));
}

TEST_F(ResultsTest, OfARaceTellWhatTheWayHasBroughtBesideThePrize)
{
    for (const int prize : {0, 200})
    {
        drive::Begin(ScoreManager::GetCoinBalance());
        ScoreManager::UpdateCoinBalance(60 + prize);
        drive::EarnedPrize(prize);
        drive::Ended(prize > 0);
        Finish(161, "RaceResults");
        EXPECT_TRUE(ui::Shows("+60 while driving")) << prize;
        EXPECT_EQ(ui::Shows("200"), prize > 0);
        EXPECT_EQ(services.analytics.Last("display_interim_right_panel").Text("panel_right"),
                  prize > 0 ? "rewards_video_multiplier" : "test_drive_car");
    }
}

TEST_F(ResultsTest, OfARaceTellWhatEachScoreIsMadeOf)
{
    drive::Begin();
    drive::Ended(true, true);
    drive::RacedCars(4, 3);
    ScoreManager::SetPlayerPointsBalance(10);
    ScoreManager::SetAIPointsBalance(9);
    Finish(161, "RaceResults");
    EXPECT_TRUE(ui::Shows("Rules 50% + car health 40% + tie-break 10%"));
    EXPECT_TRUE(ui::Shows("Rules 60% + car health 30%"));
}

// Its page comes later, but the menu has promised the sum of both.
TEST_F(ResultsTest, OfACupTellAtOnceWhatItAddsForTheWinner)
{
    RaceMode& cup = *resources::Load<RaceMode>("RaceMode/RaceMode_1");
    const std::string prize = fmt::format("{}: +{}", cup.ModeName(), cup.PrizeValue());
    for (const bool isWon : {true, false})
        for (const bool isCup : {true, false})
        {
            drive::Begin();
            drive::Ended(isWon);
            currentRaceModeData = isCup ? Ref<RaceMode>(cup) : Ref<RaceMode>();
            Finish(161, "RaceResults");
            EXPECT_EQ(ui::Shows(prize), isWon && isCup);
        }
    currentRaceModeData = {};
}

TEST_F(ResultsTest, TellWhatTheLessonHasOpened)
{
    for (const auto& [level, opened] : std::map<int, std::string>{{1, "W3.Name"}, {10, "W2.Name"}, {11, ""}})
    {
        GameManager::Instance()->Worlds->GetItem(1)->Levels->GetItem(level + 1)->IsUnlocked = true;
        drive::Begin();
        Win(level);
        Finish(level, "GameOver");
        EXPECT_EQ(ui::Shows("Now open: " + Said(opened)), !opened.empty());
        if (opened.empty()) continue;
        EXPECT_TRUE(ui::Press("/Result/Panel/Won/OpenedWay"));
        Seconds(0.5f);
        EXPECT_TRUE(scenes::IsLoaded(level == 1 ? "Challenge_Menu" : "FreeDrive_Menu"));
    }
}

TEST_F(ResultsTest, LeadFromARaceToTheNextOneOrToTheLessonThatOpensIt)
{
    for (const bool isOpen : {true, false})
    {
        gameMode = GameMode::Challenge;
        chapterMode = ChapterMode::Challenge;
        drive::Begin();
        drive::Ended(true);
        ChallengeData::Instance()->challengeLevelsList = std::vector<int>(isOpen ? 1 : 0, 2);
        scenes::Load("GameOver");
        Seconds(2);
        LevelSceneToLoad.clear();
        EXPECT_EQ(FindObject("/Result/Panel/Won/Race/DriveOn")->IsActive(), isOpen);
        EXPECT_TRUE(ui::Press("/Result/Next"));
        Seconds(0.5f);
        EXPECT_EQ(scenes::IsLoaded("Challenge_Menu"), isOpen);
        EXPECT_EQ(LevelSceneToLoad, isOpen ? "" : "Level_1");
    }
}

TEST_F(ResultsTest, CountTheEndsAtWhichOffersCanBeExplained)
{
    for (const auto& [car, count] : {std::pair(DefaultCar, 1), {"kv_czy_001", 1}, {DefaultCar, 2}})
    {
        CurrentCar = car;
        drive::Ended(true);
        Finish(3, "GameOver");
        EXPECT_EQ(preferences::GetInt("OnboardingLevelEndCount"), count) << car;
    }
}

TEST_F(ResultsTest, ATestDriveIsToldOfAndOver)
{
    for (const bool isWon : {true, false})
    {
        CurrentCar = DefaultCar;
        car_turn::Begin(CarTurn::Tried, "ts_sed_001");
        isWon ? Win(1) : Lose(4);
        EXPECT_FALSE(isTestDriving);
        EXPECT_EQ(CurrentCar, DefaultCar);
        EXPECT_EQ(services.analytics.Last("end_level").Text("item_name"), "ts_sed_001");
    }
}

TEST_F(ResultsTest, EveryOtherWinShowsAnotherGameWhosePictureIsThere)
{
    const std::string picture = *files::Read(resources::AssetFolder() / "resources/Effects/Arrow.png");
    const auto keep = [&](int index, const std::string& file, const char* link) {
        if (!file.empty()) files::Write(files::DataFolder() / fmt::format("pogoImg_{}.pogo", index), file);
        preferences::SetText("pogo_click_url" + std::to_string(index), link);
    };
    keep(0, "", "https://example.org/missing");
    keep(1, picture, "market://details?id=game");
    keep(2, "no picture", "https://example.org/broken");
    keep(3, picture, "file:///etc/passwd");
    preferences::SetInt("pogoCount", 4);

    const size_t pages = app::OpenedWebPages().size();
    std::string shown;
    for (int i = 0; i < 4; ++i)
    {
        drive::Ended(true);
        Finish(3, "GameOver");
        const bool isShown = FindObject("/Result/Panel/OtherGame")->IsActive();
        shown += isShown ? "yes " : "no ";
        EXPECT_EQ(ui::Press("Picture"), isShown);
        Frames(2);
    }
    EXPECT_EQ(shown, "yes no yes no ");
    ASSERT_EQ(app::OpenedWebPages().size(), pages + 1); // only web pages and the store are opened
    EXPECT_EQ(app::OpenedWebPages().back(), "market://details?id=game");
}

// Only a game with a page asks to be rated.
static void GiveTheGameAPage()
{
    files::Write(files::DataFolder() / "services.json", R"({"storePage": "https://example.org/game"})");
}

// They are a short cut: whoever aims at the yellow button passes none.
TEST_F(ResultsTest, NoAdvertStandsAboveTheWayOn)
{
    const auto areaOf = [](const Object& element) {
        const auto* box = element.Get<engine::Box>();
        const Rect area = box->Area();
        return std::pair(box->ToScreen({area.x, area.y}), box->ToScreen(Vector2(area.x, area.y) + area.Size()));
    };
    const Ref<Sprite> video = resources::Load<Sprite>("UI/Icons/Video");
    for (const auto& [width, height] : {std::pair(1280, 720), std::pair(600, 1000)})
        for (const char* screen : {"InterimScreen", "GameOver", "RaceResults"})
        {
            SCOPED_TRACE(fmt::format("{} in {}x{}", screen, width, height));
            screen::SetSize(width, height);
            drive::Ended(true);
            drive::Rated(3);
            drive::EarnedCoins(10, 0, 1);
            Finish(3, screen);
            Seconds(5); // the stars land first
            int adverts = 0;
            for (const KeyBinding* wayOn : FindComponents<KeyBinding>())
            {
                if (std::ranges::find(wayOn->keys, "Return") == wayOn->keys.end() || !ui::IsShown(wayOn->Owner()))
                    continue;
                const auto [from, to] = areaOf(wayOn->Owner());
                for (const engine::Image* icon : FindComponents<engine::Image>())
                {
                    if (icon->sprite != video || !ui::IsShown(icon->Owner())) continue;
                    ++adverts;
                    const auto [left, right] = areaOf(*icon->Owner().Parent());
                    EXPECT_FALSE(left.y > to.y && left.x < to.x && right.x > from.x) << icon->Owner().Path();
                }
            }
            EXPECT_GT(adverts, 0);
        }
}

// At their top stand instructors, crates, the purse or a cup.
TEST_F(ResultsTest, NoBannerLiesOverThem)
{
    const auto isThere = [] {
        const Object* banner = FindObject("/Banner(Clone)/Strip");
        return banner && ui::IsShown(*banner);
    };
    for (const char* page : {"InterimScreen", "GameOver", "RaceResults", "RaceEnd"})
    {
        scenes::Load("Street");
        Seconds(1);
        KRVAdHelper::ToggleBanner(true);
        Frames(2);
        EXPECT_TRUE(isThere()) << "on the way";
        drive::Ended(true);
        drive::Rated(3);
        Finish(3, page);
        Seconds(3);
        EXPECT_FALSE(isThere()) << page;
    }
}

TEST(PlayedLessons, AreWonOneAfterTheOther)
{
    GiveTheGameAPage();
    EXPECT_EQ(Play("play/win_and_go_on", "Boot", "--developer"), "");
}
TEST(PlayedLessons, AreLostAndBegunAnewUntilTheNextOneOpens)
{
    EXPECT_EQ(Play("play/lose_and_replay", "Boot", "--developer"), "");
}
TEST(PlayedLessons, FollowWhateverWasLookedAtInTheMenu)
{
    EXPECT_EQ(Play("play/no_dead_end", "Boot", "--developer"), "");
}
TEST(PlayedLessons, BringACarThatIsTriedBoughtAndStillThereNextTime)
{
    GiveTheGameAPage();
    preferences::SetInt("coinbalance", 40000);
    preferences::Close();
    EXPECT_EQ(Play("play/buy_a_car", "Boot", "--developer"), "");
    EXPECT_EQ(Play("play/own_car", "Boot"), "");
    EXPECT_TRUE(IsCarUnlocked("ts_spt_008"));
    EXPECT_EQ(CurrentCar, "ts_spt_008");
    EXPECT_FALSE(isTestDriving);
    EXPECT_LT(ScoreManager::GetCoinBalance(), 40000 - 30000);
}
TEST(PlayedLessons, AreDrivenInACarThatThePlayerHasPainted)
{
    EXPECT_EQ(Play("play/paint_a_car", "Boot", "--developer"), "");
    EXPECT_EQ(Play("play/painted_car", "Boot"), "");
    EXPECT_EQ(preferences::GetInt("ts_suv_002Color Number"), 2);
    EXPECT_EQ(preferences::GetInt("ts_suv_002Rim Number"), -1);
    EXPECT_TRUE(preferences::GetInt("ts_suv_002_RIMS_2"));
}
