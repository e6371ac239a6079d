#include "core/services/binary_date.h"

#include <charconv>
#include <ctime>

namespace dates
{

namespace
{
using Steps = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;
constexpr Steps UnixEpoch{621'355'968'000'000'000}; // 1 January 1970
constexpr uint64_t LocalMark = uint64_t(1) << 63, UniversalMark = uint64_t(1) << 62, Marks = LocalMark | UniversalMark;

Steps StepsTo(Time date) { return std::chrono::duration_cast<Steps>(date.time_since_epoch()) + UnixEpoch; }
}

std::string ToBinaryText(Time date)
{
    return std::to_string(static_cast<int64_t>(static_cast<uint64_t>(StepsTo(date).count()) | LocalMark));
}

std::string ToClockText(Time date)
{
    const std::time_t time = std::chrono::system_clock::to_time_t(date);
    std::tm clock = *std::localtime(&time);
    return std::to_string(StepsTo(std::chrono::system_clock::from_time_t(timegm(&clock))).count());
}

Time FromBinaryText(std::string_view text, Time fallback)
{
    int64_t number = 0;
    const auto end = text.data() + text.size();
    const auto [rest, error] = std::from_chars(text.data(), end, number);
    const auto bits = static_cast<uint64_t>(number);
    const Steps steps = Steps(static_cast<int64_t>(bits & ~Marks)) - UnixEpoch;
    if (error != std::errc() || rest != end || std::chrono::abs(steps) > std::chrono::years(200)) return fallback;
    const Time date(std::chrono::duration_cast<Time::duration>(steps));
    if (bits & Marks) return date;
    // Without a mark it is what the player's clock showed.
    const std::time_t shown = std::chrono::system_clock::to_time_t(date);
    std::tm clock = *std::gmtime(&shown);
    clock.tm_isdst = -1;
    return std::chrono::system_clock::from_time_t(std::mktime(&clock));
}

Time Midnight(Time date)
{
    const std::time_t time = std::chrono::system_clock::to_time_t(date);
    std::tm day = *std::localtime(&time);
    day.tm_hour = day.tm_min = day.tm_sec = 0;
    day.tm_isdst = -1; // the night in which clocks change has its own
    return std::chrono::system_clock::from_time_t(std::mktime(&day));
}

int WholeDays(Time from, Time to)
{
    return static_cast<int>((to - from) / std::chrono::hours(24)); // drops the fraction towards 0
}

}
