// The templates of the cars that are here: they came with the game, or were downloaded.
#pragma once

#include "engine/core/object.h"

#include <string>

const Object* PackagedCar(const std::string& id); // none for one that must be downloaded

// The car that is there in place of a wanted one: that one itself, or another of its kind while it is still to be downloaded. Menus,
// lessons and races all ask here.
struct CarAtHand
{
    std::string id;
    std::string notice; // what the player is told of the other one; empty for the car itself
};
CarAtHand AtHand(const std::string& wanted);
const Object& PlayersCar(); // the template of the one that the player drives now
