// Experience comes with stars: ten of them are a level.
#pragma once

namespace experience
{

float Now(); // full levels since the beginning, and the part of the next one
// The level that is shown, from 1.
int LevelAt(float experience);
// The last drive has brought so many stars. Where they reach a new level, that brings coins, which grow with what the drive has
// earned. They wait until the player is told, however many drives later.
void Gained(int stars);
int TakeBonus();

}
