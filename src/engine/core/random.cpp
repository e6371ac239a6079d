#include "engine/core/random.h"

#include <random>

namespace engine::random
{

namespace
{
std::mt19937_64& Source()
{
    static std::mt19937_64 source(std::random_device{}());
    return source;
}
}

void Seed(uint64_t seed) { Source().seed(seed); }

// Not the library's distributions: their results differ between compilers, and a seed must give the same game anywhere.
int Int(int lowest, int highest)
{
    if (highest <= lowest) return lowest;
    uint64_t count = static_cast<uint64_t>(static_cast<int64_t>(highest) - lowest) + 1;
    return static_cast<int>(lowest + static_cast<int64_t>(Source()() % count));
}

float Float(float lowest, float highest)
{
    return lowest + (highest - lowest) * (static_cast<float>(Source()() >> 40) / 16777215.0f);
}

}
