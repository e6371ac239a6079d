// Whose turn it is to be the current car, and that the player's own always comes back.

#include "garage/car_turn.h"

#include "core/state/cars.h"
#include "support/engine_test.h"

using namespace KRVGameConstants;

// Adds nothing to EngineTest and only gives these tests a name of their own.
class CarTurnTest : public EngineTest
{
};

// Several claims can be open at once, and the strongest gives the current car: here Lent goes
// before Tried, and Tried before Linked. The player's own car is kept apart from them all, and the
// mark of a test drive stays while Tried is open, even under a stronger claim.
TEST_F(CarTurnTest, TheStrongestClaimCountsAndTheOwnCarComesBack)
{
    const auto state = [] {
        return fmt::format("{} of {}{}", CurrentCar.Get(), car_turn::OwnCar(), isTestDriving ? ", tried" : "");
    };
    CurrentCar = "mine";
    car_turn::Begin(CarTurn::Tried, "sport");
    EXPECT_EQ(state(), "sport of mine, tried");
    car_turn::Begin(CarTurn::Lent, "bus");
    EXPECT_EQ(state(), "bus of mine, tried");
    car_turn::Begin(CarTurn::Linked, "suv"); // a weaker claim waits
    EXPECT_EQ(state(), "bus of mine, tried");
    car_turn::End(CarTurn::Lent);
    EXPECT_EQ(state(), "sport of mine, tried");
    // Beginning a claim that is already open replaces its car, so one End is enough for it later.
    car_turn::Begin(CarTurn::Tried, "hyper");
    EXPECT_EQ(state(), "hyper of mine, tried");
    car_turn::End(CarTurn::Linked);
    // Ending a claim twice does no harm, and the stronger one is not touched.
    car_turn::End(CarTurn::Linked);
    car_turn::End(CarTurn::Tried);
    EXPECT_EQ(state(), "mine of mine");

    car_turn::Begin(CarTurn::Lent, "bus");
    car_turn::Begin(CarTurn::Offered, "truck");
    car_turn::EndAll(); // as the next start does after a crash
    EXPECT_EQ(state(), "mine of mine");

    car_turn::Begin(CarTurn::Tried, "sport");
    // Choosing a car ends the trial and makes the choice the player's own car, so no later End can
    // bring "mine" back.
    car_turn::Choose("bought");
    EXPECT_EQ(state(), "bought of bought");
    EXPECT_EQ(PreviousSelectedCar, "bought");
}

TEST_F(CarTurnTest, ATestDriveOfAnOlderVersionEndsAtTheStart)
{
    // Sets only the three saved values, without any Begin. EndAll must therefore find the way back
    // from PreviousSelectedCar alone.
    CurrentCar = "sport";
    PreviousSelectedCar = "mine";
    isTestDriving = true;
    car_turn::EndAll();
    EXPECT_EQ(CurrentCar, "mine");
    EXPECT_FALSE(isTestDriving);
}
