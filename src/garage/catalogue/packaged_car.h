// The templates of the cars that are here: they came with the game, or were downloaded.
#pragma once

#include "engine/core/object.h"

#include <string>

const Object* PackagedCar(const std::string& id); // none for one that must be downloaded

// The car that is there for somebody who should have a certain one: that one, or while it is still to be downloaded, another of its
// kind. Menus, lessons and the garage all ask here.
struct CarAtHand
{
    std::string id;
    std::string notice; // what the player is told of the other one; empty for the car itself
};
CarAtHand AtHand(const std::string& wanted);
const Object& PlayersCar(); // the template of the one that the player drives now
