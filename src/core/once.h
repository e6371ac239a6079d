// What is told, shown or given once for each installation:
//
//     if (Once("FTUE_end_level_1")) AnalyticsEvent("ftue").With("end_level_1", "won").Send();
#pragma once

#include <string_view>

bool Once(std::string_view key);    // true the first time that it is asked
bool WasOnce(std::string_view key); // asks without using it up
