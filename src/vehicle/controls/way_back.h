// Tells a driver how to back up: beside the speedometer, or after what the instructor says is wrong where he stands.
#pragma once

#include "vehicle/drive/notice.h"

class VehicleControl;

// Followed by what he has to press, unless he reads that beside the speedometer.
Notice WithWayBack(const LocalisableText& text);

// There, while his foot holds the car or the place to park lies behind it, until he has found out; not on a hill, where the brake
// keeps the car from rolling.
bool IsWayBackShown(const VehicleControl& car);
