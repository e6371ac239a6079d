#include "core/services/binary_date.h"

#include "engine/core/field_types.h"
#include "engine/net/untrusted_json.h"

#include <charconv>
#include <ctime>

#include <nlohmann/json.hpp>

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

std::string ToIsoText(Time date)
{
    const std::time_t time = std::chrono::system_clock::to_time_t(date);
    const std::tm clock = *std::localtime(&time);
    const Steps::rep fraction = (StepsTo(date) % std::chrono::seconds(1)).count();
    const long zone = std::abs(clock.tm_gmtoff) / 60; // minutes
    return fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}.{:07}{}{:02}:{:02}", clock.tm_year + 1900, clock.tm_mon + 1,
                       clock.tm_mday, clock.tm_hour, clock.tm_min, clock.tm_sec, fraction,
                       clock.tm_gmtoff < 0 ? '-' : '+', zone / 60, zone % 60);
}

std::optional<Time> FromIsoText(const std::string& text)
{
    std::tm date{};
    int read = 0;
    double seconds = 0;
    if (std::sscanf(text.c_str(), "%4d-%2d-%2dT%2d:%2d%n", &date.tm_year, &date.tm_mon, &date.tm_mday, &date.tm_hour,
                    &date.tm_min, &read) < 5)
        return {};
    date.tm_year -= 1900, date.tm_mon -= 1;
    const char* rest = text.c_str() + read;
    if (int length = 0; *rest == ':' && std::sscanf(rest, ":%10lf%n", &seconds, &length) == 1) rest += length;
    const auto exact = std::chrono::duration_cast<Time::duration>(std::chrono::duration<double>(seconds));
    int hours = 0, minutes = 0;
    if (*rest == 'Z') return std::chrono::system_clock::from_time_t(timegm(&date)) + exact;
    if (std::sscanf(rest, "%3d:%2d", &hours, &minutes) < 2)
    {
        date.tm_isdst = -1;
        return std::chrono::system_clock::from_time_t(std::mktime(&date)) + exact;
    }
    const int zone = (std::abs(hours) * 60 + minutes) * (*rest == '-' ? -60 : 60);
    return std::chrono::system_clock::from_time_t(timegm(&date) - zone) + exact;
}

std::optional<Time> FromWorldClock(const std::string& answer, Time device)
{
    const Json reply = net::ParseUntrustedJson(answer).value_or(nullptr);
    const auto text = reply.is_object() ? reply.find("currentDateTime") : reply.end();
    if (text == reply.end() || !text->is_string()) return {};
    const auto now = FromIsoText(text->get<std::string>());
    return now ? std::optional(*now + device.time_since_epoch() % std::chrono::minutes(1)) : std::nullopt;
}

std::string WaitText(std::chrono::system_clock::duration wait)
{
    const auto seconds = std::max<int64_t>(std::chrono::duration_cast<std::chrono::seconds>(wait).count(), 0);
    return fmt::format("{:02}:{:02}:{:02}", seconds / 3600 % 24, seconds / 60 % 60, seconds % 60);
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
