// Some levels are driven in a car that they lend. The player's own comes back when the level is left, and at the next start
// where the game ended in between.
#pragma once

#include <string>

namespace LentCar
{

void Take(const std::string& car);
void GiveBack(); // nothing happens where none is lent

}

// The player tries a car that he does not own, and gets his own back when the drive is over.
namespace TestDrive
{
void End(); // nothing happens where there is none
}
