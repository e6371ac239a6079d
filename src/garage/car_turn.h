// Which car is the current one. Another one may take the place of the player's own for a while:
//
//     car_turn::Begin(CarTurn::Lent, "ts_bus_001");
//     car_turn::End(CarTurn::Lent);
//
// The own car comes back after every way out, also at the next start of a game that ended in between.
#pragma once

#include <string>

// From the weakest claim to the strongest: a level lends its bus even while a sports car is being tried.
enum class CarTurn {
    Linked,  // shown in the garage, by a link
    Offered, // at the end of a level
    Tried,   // a test drive, which may last for several levels
    Lent     // by the level
};

namespace car_turn
{

void Begin(CarTurn turn, const std::string& car); // ends an older one of the same kind
void End(CarTurn turn);                           // nothing happens where there is none
void EndAll();
bool IsOn(CarTurn turn);
// The drive is over, and the turn ends with its result. Whoever leaves the game before that has driven, too.
void Finish(CarTurn turn);
bool IsFinished(CarTurn turn);

// The player's own, whatever stands in its place.
std::string OwnCar();
// This one from now on: all turns are over.
void Choose(const std::string& car);

}
