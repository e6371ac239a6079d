// A range of numbers, both ends included.
#pragma once

#include "engine/core/random.h"

namespace framework
{

template <class T>
struct Range
{
    T Min = 0, Max = 0;

    T Difference() const { return Max - Min; }
    bool IsWithinRange(T value) const { return Min <= value && value <= Max; }
    bool Overlaps(const Range& other) const { return Min <= other.Max && other.Min <= Max; }
    T RandomValue() const
    {
        if constexpr (std::is_same_v<T, int>)
            return random::Int(Min, Max);
        else
            return random::Float(Min, Max);
    }
};

using MinMax = Range<int>;
using MinMaxf = Range<float>;

}
