// One source of chance for the whole game: with a seed, the same game again.
#pragma once

#include <cstdint>

namespace engine::random
{

void Seed(uint64_t seed);
int Int(int lowest, int highest);         // both included
float Float(float lowest, float highest); // both included
inline float Unit() { return Float(0, 1); }
inline bool Chance(float share) { return Unit() < share; }

template <class T>
auto& Pick(T& list)
{
    return list[Int(0, static_cast<int>(list.size()) - 1)];
}

}
