// The offers of cars after a drive, taken as a player would.

#include "core/once.h"
#include "core/open_screens.h"
#include "core/state/cars.h"
#include "core/state/drive_result.h"
#include "core/state/progress.h"
#include "economy/score_manager.h"
#include "engine/ui/interface.h"
#include "framework/dialogs/dialog_instance.h"
#include "framework/game/game_manager.h"
#include "garage/car_deal.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "garage/offers/car_upsell_manager.h"
#include "garage/offers/car_upsell_system.h"
#include "levels/level_data_manager.h"
#include "play/results/game_over_panel.h"
#include "support/new_game_test.h"
#include "support/texts.h"
#include "ui/garage/customise/car_customisation_ui.h"
#include "vehicle/looks/car_picture.h"

using namespace KRVGameConstants;

namespace
{

class CarOffersTest : public NewGameTest
{
protected:
    CarOffersTest() { IsCarUnlocked(DefaultCar) = true; }

    void FinishLevel(int coins, bool isWon = true, int level = 4)
    {
        ScoreManager::SetCoinBalance(coins);
        GameManager::Instance()->SelectWorld(1);
        GameManager::Instance()->Levels->SetSelected(level);
        LastPlayedLevelNo = level;
        drive::Ended(isWon);
        scenes::Load("GameOver");
        Seconds(1);
    }
    void Press(const char* button)
    {
        EXPECT_TRUE(ui::Press(button)) << ui::ObstacleTo(button);
        Seconds(0.3f);
    }
    void Watch()
    {
        Press("/Result/Car/TestDrive/Try");
        services.ads.WatchVideo();
        Seconds(0.3f);
    }
};

}

TEST_F(CarOffersTest, WhoHasTooLittleKeepsItAndHearsWhereToEarnMore)
{
    CarUpsellSystem::CarUpsellOrderCounter = 1; // ts_spt_008 for 35000 coins
    CarUpsellSystem::CarUpsellState = CarUpsellStatus::TEST_DRIVE;
    CarUpsellSystem::isInterestShownInCarUpsell = true;
    FinishLevel(34999);
    EXPECT_FALSE(WasOnce("PriceHand")) << "the hand comes with a price that can be paid";
    Press("/Result/Car/Locked/TooDear");
    EXPECT_TRUE(ui::Shows("Coins: not enough yet"));
    EXPECT_TRUE(ui::Shows("1\u00a0") && ui::Shows(" to go.")) << "how many are missing";
    Press("NoButton");
    EXPECT_EQ(services.analytics.Count("display_not_enough_popup"), 2); // shown and closed
    EXPECT_EQ(ScoreManager::GetCoinBalance(), 34999);
    ScoreManager::SetCoinBalance(35000);
    Press("/Result/Car/Locked/TooDear");
    Press("NoButton");
    EXPECT_EQ(ScoreManager::GetCoinBalance(), 35000) << "a click alone buys nothing";
    Press("/Result/Car/Locked/TooDear");
    Press("YesButton");
    EXPECT_EQ(ScoreManager::GetCoinBalance(), 0);
    EXPECT_EQ(CurrentCar, "ts_spt_008");
    EXPECT_TRUE(Says("Offer.Yours"));
    Seconds(4);
    EXPECT_TRUE(ui::IsShown(*FindObject("/Result/Car/Unlocked/Drive"))) << "nothing to buy comes in its place";
}

TEST_F(CarOffersTest, VideosForATestDriveAreKeptAndTheCarIsDrivenWhicheverWayThePlayerGoesOn)
{
    do {
        CarUpsellSystem::CarUpsellOrderCounter = 0;
        FinishLevel(0);
    } while (!ui::Shows("Green Light"));
    Watch();
    EXPECT_FALSE(isTestDriving);
    FinishLevel(0); // the first of two videos still counts
    Watch();
    EXPECT_TRUE(isTestDriving);
    EXPECT_EQ(CurrentCar, "ts_spt_008");
    LevelSceneToLoad.clear();
    Press("/Result/Next");
    EXPECT_EQ(LevelSceneToLoad, "Level_5");
    EXPECT_EQ(CurrentCar, "ts_spt_008");

    FinishLevel(0, false);
    EXPECT_EQ(CurrentCar, DefaultCar);
    EXPECT_TRUE(ui::Shows("35000")); // its price is told now
}

TEST_F(CarOffersTest, ALostRaceBeginsAnewInTheCarThatWasEarnedForIt)
{
    chapterMode = ChapterMode::Challenge;
    SelectLevel(ChapterMode::Challenge, 1);
    drive::Ended(false);
    scenes::Load("RaceResults");
    Seconds(1);
    for (int i = 0; i < 2; ++i) Watch();
    EXPECT_EQ(services.analytics.Last("unlock_item").Text("source"), "revive");
    Press("/Result/Car/TestDrive/Drive");
    EXPECT_TRUE(scenes::IsLoaded("MatchMaking"));
    EXPECT_TRUE(isTestDriving);
    EXPECT_EQ(CurrentCar, "ts_spt_008");
    EXPECT_EQ(services.analytics.Last("get_end_level_controls").Text("end_reason"), "revive_popup_testdrive");
}

TEST_F(CarOffersTest, ACarThatWasTriedFromTheGarageNamesItsPriceAfterTheDrive)
{
    const auto car = CarDynamicData::Find("sq_hbk_001");
    while (!IsCarTestDriveUnlocked(car->CarName)) CountVideoToTry(*car, "catalogue", "test_drive_video_catalogue");
    TryCar(*car);
    FinishLevel(0);
    EXPECT_EQ(CurrentCar, DefaultCar);
    EXPECT_TRUE(ui::Shows(GlobalLocalisation::GetTextOrKey(car->CarName)));
    EXPECT_TRUE(ui::Shows(std::to_string(car->CoinValue)));
}

TEST_F(CarOffersTest, OneOfThreeCarsIsPaidOnceAndShown)
{
    for (int i = 0; i < CarUpsellManager::CountToShowPopup; ++i) CarUpsellManager::CountWin();
    FinishLevel(9000);
    EXPECT_TRUE(Says("Offer.Choose"));
    Press("Buy");
    Press("YesButton");
    const int left = ScoreManager::GetCoinBalance();
    EXPECT_LT(left, 9000);
    EXPECT_EQ(TotalCarsUnlocked, 2);
    Press("Later");
    EXPECT_EQ(DialogInstance::ShownCount(), 0);
    FinishLevel(left);
    EXPECT_EQ(DialogInstance::ShownCount(), 0); // until five more are won
}

TEST_F(CarOffersTest, TheNewCarIsDrivenAtOnceAlsoAfterTheLastLesson)
{
    for (const auto& lesson : GameManager::Instance()->Levels->Items) lesson->StarWon(1, true);
    for (const char* told : {"driving_licence", "driving_test"}) Once(told);
    for (const auto& [level, next] : {std::pair(4, "Level_5"), std::pair(160, "Level_1")}) // for more stars
    {
        for (int i = 0; i < CarUpsellManager::CountToShowPopup; ++i) CarUpsellManager::CountWin();
        FinishLevel(9000, true, level);
        Press("Buy");
        Press("YesButton");
        LevelSceneToLoad.clear();
        Press("/Dialogs/CarUpsellCanvas(Clone)/Dialog/Content/Reveal/Drive");
        EXPECT_EQ(LevelSceneToLoad, next);
        EXPECT_NE(CurrentCar, DefaultCar);
    }
}

TEST_F(CarOffersTest, AfterWinsCarsOnOfferTakeTurnsWithNewLooksForHisOwn)
{
    const struct
    {
        bool isWon, hasNewLook, isInterested;
        int turn;
        bool showsOwn;
    } cases[]{{true, true, false, 0, false},
              {true, true, false, 1, true},
              {false, true, false, 1, false},
              {true, false, false, 1, false},
              {true, true, true, 1, false}};
    for (const auto& c : cases)
        EXPECT_EQ(GameOverPanel::ShowsOwnCar(c.isWon, c.hasNewLook, c.isInterested, c.turn), c.showsOwn);

    std::string shown;
    for (int i = 0; i < 2; ++i)
    {
        FinishLevel(0);
        shown += ui::Shows("First Love") ? "his own " : "another ";
    }
    EXPECT_TRUE(shown == "his own another " || shown == "another his own ") << shown;
}

TEST_F(CarOffersTest, TheFirstNewLookIsAloneAndExplained)
{
    const char* options = "/Result/Car/Unlocked/Looks/Options/";
    const auto shows = [&](const std::string& name) { return ui::IsShown(*FindObject(options + name)); };
    for (const bool isFirst : {true, false})
    {
        do FinishLevel(0);
        while (!ui::Shows("First Love"));
        FindObject("/Experience/New/Car/Prize/Car/Picture")
            ->Get<CarPicture>()
            ->Show("ts_spt_014"); // as if that car were won meanwhile
        Seconds(3);
        EXPECT_EQ(CarCustomisationUI::Car()->Options()->Car().CarName, DefaultCar);
        EXPECT_TRUE(shows("First"));
        EXPECT_EQ(shows("Second"), !isFirst);
        EXPECT_EQ(Says("Looks.Tutorial"), isFirst);
        Press("/Result/Car/Unlocked/Looks/Options/First");
        EXPECT_TRUE(ui::IsShown(*FindObject("/Result/Car/Unlocked/Looks/Pricing"))) << "it isn't bought";
        EXPECT_FALSE(ui::IsShown(*FindObject("/Result/Car/Unlocked/Drive"))) << "its price stands there";
    }
}

TEST_F(CarOffersTest, NothingIsExplainedBehindTheCarsOnOffer)
{
    FinishLevel(0); // another car; next comes his own
    for (int i = 0; i < CarUpsellManager::CountToShowPopup; ++i) CarUpsellManager::CountWin();
    FinishLevel(9000);
    Seconds(3);
    EXPECT_TRUE(Says("Offer.Choose"));
    EXPECT_FALSE(Says("Looks.Tutorial"));
    Press("/Dialogs/CarUpsellCanvas(Clone)/Dialog/Content/Cards/Close");
    Seconds(2);
    EXPECT_TRUE(Says("Looks.Tutorial"));
}

TEST_F(CarOffersTest, NoPriceTakesThePlaceOfAButtonThatDrives)
{
    do FinishLevel(0);
    while (!ui::Shows("First Love"));
    FinishLevel(0); // another car
    scenes::Load("GameOver");
    for (int frame = 0; frame < 200; ++frame)
    {
        Frames(1);
        const Object* drive = FindObject("/Result/Car/Unlocked/Drive");
        ASSERT_FALSE(drive && ui::IsShown(*drive)) << frame;
    }
    EXPECT_TRUE(ui::IsShown(*FindObject("/Result/Car/Unlocked/Looks/Pricing")));
}
