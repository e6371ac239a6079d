#include "economy/random_range.h"

#include "engine/core/random.h"

#include <stdexcept>

int RandomRange::Range(const std::vector<IntRange>& ranges)
{
    if (ranges.empty()) throw std::invalid_argument("At least one range must be included.");
    float all = 0;
    for (const IntRange& range : ranges) all += range.Weight;
    float draw = engine::random::Float(0, all);
    auto drawn = ranges.begin();
    while (drawn + 1 != ranges.end() && (drawn->Weight <= 0 || draw > drawn->Weight)) draw -= drawn++->Weight;
    return engine::random::Int(drawn->Min, drawn->Max);
}
