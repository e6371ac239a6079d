// Dates as saves keep them: the decimal text of a 64-bit number.
//
// It counts steps of 100 ns since the first day of the year 1; the two highest bits say whose time that is.
#pragma once

#include <chrono>
#include <string>
#include <string_view>

namespace dates
{

using Time = std::chrono::system_clock::time_point;

std::string ToBinaryText(Time date);
// What the player's clock shows, without saying where: it is read as the same day and hour wherever he is then.
std::string ToClockText(Time date);
// The fallback for a text that is no date.
Time FromBinaryText(std::string_view text, Time fallback);

Time Midnight(Time date); // at which the day of that date began, where the player is
// Full days from one moment to the other, of 24 hours each; below 0 backwards.
int WholeDays(Time from, Time to);

}
