#include "engine/storage/stored.h"

#include <charconv>

namespace engine
{

std::string detail::WriteNumbers(const float* numbers, int count)
{
    return fmt::format("{}", fmt::join(numbers, numbers + count, " ")); // the shortest that reads back the same
}

bool detail::ReadNumbers(std::string_view text, float* numbers, int count)
{
    std::array<float, 4> read{};
    const char* at = text.data();
    const char* end = at + text.size();
    for (int i = 0; i < count; ++i)
    {
        if (i > 0 && (at == end || *at++ != ' ')) return false;
        auto [next, error] = std::from_chars(at, end, read[i]);
        if (error != std::errc()) return false;
        at = next;
    }
    if (at != end) return false;
    std::copy_n(read.begin(), count, numbers);
    return true;
}

}
