// What must never happen to cars that drive by themselves.
#pragma once

#include "traffic/driving/drivers.h"

// The rectangles of two cars, seen from above.
inline bool Touch(const traffic::Drivers::Place& one, const traffic::CarForm& first,
                  const traffic::Drivers::Place& other, const traffic::CarForm& second)
{
    using engine::Vector3;
    const Vector3 apart = other.position - one.position;
    if (std::abs(apart.y) > 3) return false;
    const Vector3 axes[] = {one.rotation * engine::Forward, one.rotation * engine::Right,
                            other.rotation * engine::Forward, other.rotation * engine::Right};
    const float halves[] = {first.length / 2, first.width / 2, second.length / 2, second.width / 2};
    for (const Vector3& axis : axes)
    {
        float reach = -0.1f;
        for (int i = 0; i < 4; ++i) reach += halves[i] * std::abs(glm::dot(axes[i], axis));
        if (std::abs(glm::dot(apart, axis)) > reach) return false;
    }
    return true;
}
inline bool Touch(const traffic::Drivers& drivers, int a, int b)
{
    return Touch(drivers.PlaceOf(a), drivers.cars[a].form, drivers.PlaceOf(b), drivers.cars[b].form);
}

// Names the first car that stands for longer than two cycles of the lights, or touches another one. Empty: all is well.
inline std::string FindAccident(const traffic::Drivers& drivers)
{
    constexpr float TwoCycles = 80; // seconds
    const auto& lanes = drivers.facts.roads.lanes;
    for (int i = 0; i < std::ssize(drivers.cars); ++i)
    {
        const traffic::Driver& one = drivers.cars[i];
        if (one.lane == city::None) continue;
        const engine::Vector3 here = lanes[one.lane].line.At(one.at);
        const std::string place = "at " + std::to_string(here.x) + "," + std::to_string(here.z);
        if (one.stood > TwoCycles) return "a car stands for good " + place;
        for (int other = 0; other < i; ++other)
        {
            const traffic::Driver& its = drivers.cars[other];
            if (its.lane == city::None) continue;
            const engine::Vector3 apart = lanes[its.lane].line.At(its.at) - here;
            if (std::abs(apart.x) + std::abs(apart.z) < 16 && Touch(drivers, i, other))
                return "two cars touch " + place;
        }
    }
    return "";
}

// Spreads cars over a city, some buses among them.
inline void Fill(traffic::Drivers& drivers, int count)
{
    const city::RoadGraph& roads = drivers.facts.roads;
    for (int added = 0; added < count;)
    {
        const int lane = static_cast<int>(drivers.Chance(roads.lanes.size()));
        const float length = roads.lanes[lane].line.Length();
        if (roads.lanes[lane].isTram || static_cast<float>(drivers.Chance(300)) > length) continue;
        const bool isBus = drivers.Chance(20) == 0;
        const traffic::CarForm form{.length = isBus ? 10.3f : 4.4f, .width = isBus ? 2.5f : 1.8f};
        if (drivers.Add(form, {lane, length * static_cast<float>(drivers.Chance(100)) / 100}) != city::None) ++added;
    }
}
