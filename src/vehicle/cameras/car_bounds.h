// How large a car is, for cameras that frame one.
#pragma once

#include "engine/core/math.h"
#include "engine/core/ref.h"

class Cars;

// Its body in its own space, metres; that of a small car where there is none.
Bounds BodyBounds(const Cars* car);
