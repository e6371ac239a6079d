// Finds what lies near a point: a list for each square cell of the plane.
#pragma once

#include "city/curve.h"

#include <algorithm>

namespace city
{

template <class T>
class Grid
{
public:
    // From -half to half in both directions, in metres. What lies beyond counts to the cells at the edge.
    Grid(float half, float cell)
        : half(half), cell(cell), across(static_cast<int>(2 * half / cell) + 1), cells(across * across)
    {
    }

    const std::vector<T>& At(Vector2 point) const { return cells[Index(point.y) * across + Index(point.x)]; }
    // To all cells that the rectangle touches.
    void Add(Vector2 low, Vector2 high, const T& one)
    {
        for (int z = Index(low.y); z <= Index(high.y); ++z)
            for (int x = Index(low.x); x <= Index(high.x); ++x) cells[z * across + x].push_back(one);
    }

private:
    int Index(float coordinate) const
    {
        return std::clamp(static_cast<int>((coordinate + half) / cell), 0, across - 1);
    }

    float half, cell;
    int across;
    std::vector<std::vector<T>> cells;
};

}
