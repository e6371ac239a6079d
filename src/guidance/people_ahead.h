// People who cross a road just now, for what is drawn on it and above it: none of that may hide them. The Crowd tells each frame.
#pragma once

#include "engine/core/object.h"

#include <algorithm>
#include <vector>

namespace people_ahead
{

inline std::vector<engine::Vector3> places;

// So near before the car that it has to wait for them.
inline bool AreBefore(const engine::Object& car)
{
    constexpr float Far = 30, Beside = 8; // metres
    return std::ranges::any_of(places, [&](engine::Vector3 person) {
        const engine::Vector3 there = car.ToLocal(person);
        return there.z > 0 && there.z < Far && std::abs(there.x) < Beside;
    });
}

}
