#include "races/race_outcome.h"

#include <gtest/gtest.h>

TEST(RaceOutcome, MorePointsWinAndAmongEqualsTheFirstAtTheGoal)
{
    using std::chrono::seconds;
    const struct
    {
        RaceDriver player, opponent;
        int pointsOfHealth;
        bool won;
        int playerPoints, opponentPoints;
    } races[] = {
        {{5, 4, 1, seconds(60)}, {5, 3, 1, seconds(50)}, 1, true, 9, 8},    // health counts
        {{5, 4, 1, seconds(60)}, {5, 3, 1, seconds(50)}, 0, false, 5, 6},   // or not
        {{3, 0, 1.5f, seconds(60)}, {4, 0, 1, seconds(50)}, 1, true, 5, 4}, // rounded up
        {{4, 0, 1, seconds(50)}, {4, 0, 1, seconds(60)}, 1, true, 5, 4},
        {{4, 0, 1, seconds(50)}, {4, 0, 1, seconds(50)}, 1, false, 4, 5},
        {{4, 0, 1, seconds(50)}, {4, 0, 1, {}}, 1, true, 5, 4}, // who is still on the way is later
        {{4, 0, 1, {}}, {4, 0, 1, {}}, 1, false, 4, 5},
    };
    for (auto race : races)
    {
        EXPECT_EQ(DecideRace(race.player, race.opponent, race.pointsOfHealth), race.won);
        EXPECT_EQ(race.player.points, race.playerPoints);
        EXPECT_EQ(race.opponent.points, race.opponentPoints);
    }
}
