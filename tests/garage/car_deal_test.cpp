// What a player may do with a car, and that nobody pays for nothing.

#include "garage/car_deal.h"

#include "core/state/cars.h"
#include "core/state/economy.h"
#include "core/state/remote_values.h"
#include "garage/car_turn.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "support/engine_test.h"

using namespace KRVGameConstants;

namespace
{

// Starts each test in the loaded garage, after three frames for its objects to begin. The tests
// then look at a car's deal as a line of words, so one comparison shows both what is offered and
// what is not.
class CarDealTest : public EngineTest
{
protected:
    CarDealTest()
    {
        scenes::Load("Garage");
        Frames(3);
    }
    // Makes a new CarDeal on each call, so changes to the record or to the saved state between two
    // calls are seen. The words come in the order of the table, each with a space behind it, and
    // the expected texts depend on that.
    static std::string Ways(const DynamicCarProperties& car)
    {
        const CarDeal deal(car);
        std::string text;
        for (auto [open, name] : {std::pair(deal.isOwn, "own "),
                                  {deal.isTestDriveReady, "try "},
                                  {deal.offersTestDriveVideo, "video-to-try "},
                                  {deal.offersVideo, "video-to-own "},
                                  {deal.Sells(PriceOptions::COINS), "coins "},
                                  {deal.Sells(PriceOptions::KEYS), "keys "},
                                  {deal.needsExperience, "experience "},
                                  {deal.needsOwnBluePrints, "parts "}})
            if (open) text += name;
        return text;
    }
};

}

// Changes one record step by step, so each expectation builds on all the flags set before it. The
// record is made here, but what is unlocked is saved under its name.
TEST_F(CarDealTest, EachCarOffersItsWays)
{
    DynamicCarProperties car;
    car.CarName = "ts_sed_005"; // it has a balance of test drives
    EXPECT_EQ(Ways(car), "own ") << "nothing else leads to it: it is free";
    car.UnlockByXP = true;
    EXPECT_EQ(Ways(car), "experience ");
    car.UnlockByCoin = car.UnlockByAds = true;
    car.CoinValue = 500;
    EXPECT_EQ(Ways(car), "video-to-own coins experience ");
    // With a test drive on offer, the video leads to the trial and no longer to the car itself.
    // The two video offers never stand together in these steps.
    car.IsTestDrive = true;
    EXPECT_EQ(Ways(car), "video-to-try coins experience ");
    IsCarTestDriveUnlocked(car.CarName) = true;
    EXPECT_EQ(Ways(car), "try coins experience ");
    // Switching test drives off takes away even one that was already unlocked, and the video leads
    // to owning the car again.
    isTestDriveVisibleInGarage = 0;
    EXPECT_EQ(Ways(car), "video-to-own coins experience ");
    // Owning the car hides every other way, although all the flags are still set.
    IsCarUnlocked(car.CarName) = true;
    EXPECT_EQ(Ways(car), "own ");
}

TEST_F(CarDealTest, ACarIsPaidForOnceAndOnlyWithEnough)
{
    const DynamicCarProperties& car = *CarDynamicData::Find("hm_hbk_011");
    // One coin too few is the closest case that must fail, and it must not unlock the car either.
    preferences::SetInt(KEY_COINBALANCE, car.CoinValue - 1);
    EXPECT_FALSE(BuyCar(car, PriceOptions::COINS, "test"));
    EXPECT_FALSE(IsCarUnlocked(car.CarName));
    // Twice the price, so that a second purchase could be paid. It must be refused because the car
    // is owned, and exactly one price has to be left at the end.
    preferences::SetInt(KEY_COINBALANCE, 2 * car.CoinValue);
    EXPECT_FALSE(BuyCar(car, PriceOptions::KEYS, "test")) << "not for sale that way";
    EXPECT_TRUE(BuyCar(car, PriceOptions::COINS, "test"));
    EXPECT_FALSE(BuyCar(car, PriceOptions::COINS, "test"));
    EXPECT_TRUE(IsCarUnlocked(car.CarName));
    EXPECT_EQ(preferences::GetInt(KEY_COINBALANCE), car.CoinValue);
}

TEST_F(CarDealTest, ABorrowedCarIsDrivenNextOrStillWaitsInTheGarage)
{
    const DynamicCarProperties& car = *CarDynamicData::Find("ts_spt_004");
    // Enough for two loans, so the second is refused for the loan already running and not for lack
    // of coins.
    preferences::SetInt(KEY_COINBALANCE, 2 * car.LoanCoinValue);
    EXPECT_TRUE(BorrowCar(car));
    EXPECT_EQ(CurrentCar, car.CarName);
    EXPECT_FALSE(BorrowCar(car)) << "one at a time";
    EXPECT_EQ(preferences::GetInt(KEY_COINBALANCE), car.LoanCoinValue);
    car_turn::EndAll(); // the game has ended before the lesson
    EXPECT_EQ(CurrentCar, DefaultCar);
    // Ending the turn gives the player's own car back but does not use up the loan: the paid drive
    // is still ready, and the car is not owned.
    EXPECT_TRUE(CarDeal(car).isTestDriveReady);
    EXPECT_FALSE(IsCarUnlocked(car.CarName));
}

TEST_F(CarDealTest, AVideoBringsADriveAlsoInACarThatWasTriedBefore)
{
    const DynamicCarProperties& car = *CarDynamicData::Find("ts_spt_004");
    CarDynamicData::Instance()->UpdateTestDriveBalance(car.CarName); // offered after a lesson, and driven in the next
    // Without this check the loop below might not run at all and the test would show nothing. The
    // loop counts videos until the offer is gone, however many the car asks for.
    ASSERT_TRUE(CarDeal(car).offersTestDriveVideo);
    while (CarDeal(car).offersTestDriveVideo) CountVideoToTry(car, "test", "test");
    EXPECT_TRUE(CarDeal(car).isTestDriveReady);
}
