// Experience comes with stars: ten of them are a level.
#pragma once

namespace experience
{

float Now(); // full levels since the beginning, and the part of the next one
// The level that is shown, from 1.
int LevelAt(float experience);
// A new level brings so many coins, which grow with what the last drive has brought.
int Bonus();

}
