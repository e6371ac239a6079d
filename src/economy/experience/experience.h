// Experience comes with stars: ten of them are a level.
#pragma once

namespace experience
{

float Now(); // full levels since the beginning, and the part of the next one
// The level that is shown, from 1.
int LevelAt(float experience);
// Whoever has reached a new level gets so many coins, which grow with what his last drive has brought.
int Bonus();

}
