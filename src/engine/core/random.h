// One source of chance for the whole game: with a seed, the same game again.
#pragma once

#include <cstdint>
#include <utility>

namespace engine::random
{

// A source of its own, for what must come out the same whatever else happens: traffic, the trees of a city, sparks.
class Stream
{
public:
    explicit Stream(uint64_t seed) : state(seed) {}

    // Not the library's distributions: their results differ between compilers, and a seed must give the same game anywhere.
    uint64_t Below(uint64_t count);
    int Int(int lowest, int highest);         // both included
    float Float(float lowest, float highest); // both included
    template <class T>
    auto& Pick(T& list)
    {
        return list[Below(list.size())];
    }
    template <class T>
    void Shuffle(T& list)
    {
        for (size_t i = list.size(); i > 1; --i) std::swap(list[i - 1], list[Below(i)]);
    }

private:
    uint64_t state;
};

Stream& Shared();
void Seed(uint64_t seed);
inline int Int(int lowest, int highest) { return Shared().Int(lowest, highest); }
inline float Float(float lowest, float highest) { return Shared().Float(lowest, highest); }
inline float Unit() { return Float(0, 1); }
inline bool Chance(float share) { return Unit() < share; }
template <class T>
auto& Pick(T& list)
{
    return Shared().Pick(list);
}
template <class T>
void Shuffle(T& list)
{
    Shared().Shuffle(list);
}

}
