// What is left of the way that the arrows show the driver: a point every two metres, and none while they show nothing. guidance/
// writes it.
#pragma once

#include "engine/core/math.h"

#include <vector>

inline std::vector<engine::Vector3> ledWay;
