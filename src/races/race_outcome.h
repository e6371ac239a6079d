// Whether a race is won: the numbers alone.
#pragma once

#include <algorithm>
#include <chrono>

struct RaceDriver
{
    int points = 0;                               // for the rules that were kept
    int mistakes = 0;                             // broken rules, each of which takes a point
    int health = 0;                               // 0..4
    float multiplier = 1;                         // of all points
    std::chrono::system_clock::duration finish{}; // since the start; 0: not there yet

    int Total(int pointsOfHealth) const;
};

// Exactly, as every display has it: of the ten points that fill a bar, or of more.
constexpr int ScoreTarget = 10;
constexpr int ScorePercent(int points, int target = ScoreTarget)
{
    return target > 0 ? std::max(points, 0) * 100 / target : 0;
}

struct RaceOutcome
{
    int playerPoints = 0, opponentPoints = 0;
    bool isWon = false;
    bool isDecidedByTime = false;
};

// The more points win, and among equals the first at the goal, which is worth a point.
RaceOutcome DecideRace(const RaceDriver& player, const RaceDriver& opponent, int pointsOfHealth);
