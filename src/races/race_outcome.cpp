#include "races/race_outcome.h"

int RaceDriver::Total(int pointsOfHealth) const
{
    return static_cast<int>(std::ceil(multiplier * static_cast<float>(points + health * pointsOfHealth)));
}

bool DecideRace(RaceDriver& player, RaceDriver& opponent, int pointsOfHealth)
{
    for (RaceDriver* driver : {&player, &opponent}) driver->points = driver->Total(pointsOfHealth);
    if (player.points != opponent.points) return player.points > opponent.points;
    const bool isArrived = player.finish.count() > 0, isOpponentArrived = opponent.finish.count() > 0;
    const bool isFirst = isArrived && (!isOpponentArrived || player.finish < opponent.finish);
    ++(isFirst ? player : opponent).points;
    return isFirst;
}
