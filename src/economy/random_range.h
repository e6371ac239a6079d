// Draws whole numbers from ranges that weigh differently:
//
//     RandomRange::Range({{100, 100, 70}, {200, 200, 30}})     // 100; in three of ten draws 200
#pragma once

#include <vector>

struct IntRange
{
    int Min = 0, Max = 0; // both included
    float Weight = 1;     // without any, the last range is taken
};

namespace RandomRange
{
int Range(const std::vector<IntRange>& ranges);
}
