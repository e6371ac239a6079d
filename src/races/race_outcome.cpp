#include "races/race_outcome.h"

int RaceDriver::Total(int pointsOfHealth) const
{
    const int all = std::max(points + health * pointsOfHealth - mistakes, 0);
    return static_cast<int>(std::ceil(multiplier * static_cast<float>(all)));
}

RaceOutcome DecideRace(const RaceDriver& player, const RaceDriver& opponent, int pointsOfHealth)
{
    RaceOutcome race{player.Total(pointsOfHealth), opponent.Total(pointsOfHealth)};
    race.isDecidedByTime = race.playerPoints == race.opponentPoints;
    race.isWon = race.playerPoints > race.opponentPoints;
    if (!race.isDecidedByTime) return race;
    const bool isArrived = player.finish.count() > 0, isOpponentArrived = opponent.finish.count() > 0;
    race.isWon = isArrived && (!isOpponentArrived || player.finish < opponent.finish);
    ++(race.isWon ? race.playerPoints : race.opponentPoints);
    return race;
}
