#include "engine/core/random.h"

#include <random>

namespace engine::random
{

uint64_t Stream::Below(uint64_t count)
{
    uint64_t mixed = state += 0x9e3779b97f4a7c15;
    mixed = (mixed ^ mixed >> 30) * 0xbf58476d1ce4e5b9;
    mixed = (mixed ^ mixed >> 27) * 0x94d049bb133111eb;
    mixed ^= mixed >> 31;
    return count == 0 ? mixed : mixed % count;
}

int Stream::Int(int lowest, int highest)
{
    if (highest <= lowest) return lowest;
    return static_cast<int>(lowest + static_cast<int64_t>(Below(static_cast<int64_t>(highest) - lowest + 1)));
}

float Stream::Float(float lowest, float highest)
{
    return lowest + (highest - lowest) * (static_cast<float>(Below(0) >> 40) / 16777215.0f);
}

Stream& Shared()
{
    static Stream stream(std::random_device{}());
    return stream;
}

void Seed(uint64_t seed) { Shared() = Stream(seed); }

}
