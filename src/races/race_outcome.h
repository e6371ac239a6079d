// Who has won a race: the numbers alone.
#pragma once

#include <chrono>

struct RaceDriver
{
    int points = 0;                               // for the rules that were kept
    int health = 0;                               // 0..4
    float multiplier = 1;                         // of all points
    std::chrono::system_clock::duration finish{}; // since the start; 0: not there yet

    int Total(int pointsOfHealth) const;
};

// The more points win, and among equals the first at the goal, who gets a point for it. Writes the points that count.
bool DecideRace(RaceDriver& player, RaceDriver& opponent, int pointsOfHealth);
