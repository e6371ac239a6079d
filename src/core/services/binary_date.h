// Dates as saves keep them: the decimal text of a 64-bit number.
//
// It counts steps of 100 ns since the first day of the year 1; the two highest bits say whose time that is.
#pragma once

#include <chrono>
#include <optional>
#include <string>
#include <string_view>

namespace dates
{

using Time = std::chrono::system_clock::time_point;

std::string ToBinaryText(Time date);
// What the player's clock shows, without saying where: it is read as the same day and hour anywhere.
std::string ToClockText(Time date);
// The fallback for a text that is no date.
Time FromBinaryText(std::string_view text, Time fallback);

// "2026-12-23T10:05:30.1234567-05:00", where the player is.
std::string ToIsoText(Time date);
// Seconds and zone may be missing; without a zone it is the player's own time. None for any other text.
std::optional<Time> FromIsoText(const std::string& text);
// What a world clock answers: {"currentDateTime": "2026-12-23T10:05-05:00", ...}. It has no seconds, so they are the device's.
std::optional<Time> FromWorldClock(const std::string& answer, Time device);

// A wait as screens show it: "01:07:30". Full days are left out, what is over is 00:00:00.
std::string WaitText(std::chrono::system_clock::duration wait);

Time Midnight(Time date); // at which the day of that date began, where the player is
// Full days from one moment to the other, of 24 hours each; below 0 backwards.
int WholeDays(Time from, Time to);

}
