// People who cross a road just now, for what is drawn on it and above it: none of that may hide them. The Crowd tells each frame.
#pragma once

#include "engine/core/object.h"

#include <algorithm>
#include <vector>

namespace people_ahead
{

inline std::vector<engine::Vector3> places;

// So near before the car that it has to wait for them, if it drives on so many metres.
inline bool AreBefore(const engine::Object& car, float way)
{
    constexpr float Most = 45, Beside = 8; // metres: at 50 km/h, a second of surprise and the brakes take 38
    const float far = std::min(way, Most);
    return std::ranges::any_of(places, [&](engine::Vector3 person) {
        const engine::Vector3 there = car.ToLocal(person);
        return there.z > 0 && there.z < far && std::abs(there.x) < Beside;
    });
}

}
