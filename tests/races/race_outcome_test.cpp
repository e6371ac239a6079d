#include "races/race_outcome.h"

#include <gtest/gtest.h>

TEST(RaceOutcome, MorePointsWinAndAmongEqualsTheFirstAtTheGoal)
{
    using std::chrono::seconds;
    const auto driver = [](int points, int health, int finish, int mistakes = 0, float multiplier = 1) {
        return RaceDriver{points, mistakes, health, multiplier, seconds(finish)};
    };
    const struct
    {
        RaceDriver player, opponent;
        int pointsOfHealth;
        bool isWon, isDecidedByTime;
        int playerPoints, opponentPoints;
    } races[] = {
        {driver(5, 4, 60), driver(5, 3, 50), 1, true, false, 9, 8},          // health counts
        {driver(5, 4, 60), driver(5, 3, 50), 0, false, true, 5, 6},          // or not
        {driver(5, 4, 50, 1), driver(5, 4, 60), 1, false, false, 8, 9},      // a mistake costs more than time
        {driver(1, 0, 50, 3), driver(0, 0, 60), 1, true, true, 1, 0},        // nobody has less than nothing
        {driver(3, 0, 60, 0, 1.5f), driver(4, 0, 50), 1, true, false, 5, 4}, // rounded up
        {driver(4, 0, 50), driver(4, 0, 60), 1, true, true, 5, 4},
        {driver(4, 0, 50), driver(4, 0, 50), 1, false, true, 4, 5},
        {driver(4, 0, 50), driver(4, 0, 0), 1, true, true, 5, 4}, // a driver that is still on the way is later
        {driver(4, 0, 0), driver(4, 0, 0), 1, false, true, 4, 5},
    };
    for (const auto& race : races)
    {
        const RaceOutcome outcome = DecideRace(race.player, race.opponent, race.pointsOfHealth);
        EXPECT_EQ(outcome.isWon, race.isWon);
        EXPECT_EQ(outcome.isDecidedByTime, race.isDecidedByTime);
        EXPECT_EQ(outcome.playerPoints, race.playerPoints);
        EXPECT_EQ(outcome.opponentPoints, race.opponentPoints);
    }
}
