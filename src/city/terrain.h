// The ground before anything is built on it: hills, hollows and the beds of rivers.
#pragma once

#include "city/curve.h"
#include "city/plan.h"

namespace city
{

class Terrain
{
public:
    explicit Terrain(const Plan& plan);

    // Without rivers: streets go over them.
    float HeightAt(Vector2 point) const;
    // How far a river has cut into it there; 0 beside it.
    float RiverDepthAt(Vector2 point) const;

    struct Water
    {
        Curve middle;
        float width, depth;
        Vector2 low, high; // beyond them its banks have ended
    };
    static constexpr float WaterBelow = 2.2f; // metres from the banks down to the water
    const std::vector<Water>& Rivers() const { return rivers; }

private:
    std::vector<Hill> hills;
    std::vector<Water> rivers;
};

// From 0 to 1 without an edge at either end.
inline float Smooth(float t)
{
    t = engine::Clamp01(t);
    return t * t * (3 - 2 * t);
}

// A line through the corners, rounded with this radius where there is room for it. All of it lies at height 0.
Curve Rounded(const std::vector<Vector3>& corners, float radius, bool isClosed);

}
