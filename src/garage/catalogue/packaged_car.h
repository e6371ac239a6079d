// The templates of the cars that came with the game.
#pragma once

#include "engine/core/object.h"

#include <string>

const Object* PackagedCar(const std::string& id); // none for one that must be downloaded
// What the player drives now. One that can't be had gives way to the first car of all.
const Object& PlayersCar();
