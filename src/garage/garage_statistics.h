// What rooms above the garage tell of its cars in their own statistics.
#pragma once

#include "garage/catalogue/car_record.h"
#include "services/firebase_helper.h"

// The player has seen or chosen it there. The caller may add to it, and sends it.
AnalyticsEvent CarEvent(const char* event, const DynamicCarProperties& car, const std::string& source);
