// People who cross a road just now, for what is drawn on it and above it: none of that may hide them. The Crowd tells each frame.
#pragma once

#include "engine/core/math.h"

#include <vector>

namespace people_ahead
{

inline std::vector<engine::Vector3> places;

}
