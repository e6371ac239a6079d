// Tells a driver how to back up, after what is wrong where he stands.
#pragma once

#include "vehicle/drive/notice.h"

// Followed by what he has to press.
Notice WithWayBack(const LocalisableText& text);

// He reads it beside the speedometer until he has found out; not on a hill, where the brake keeps the car from rolling.
bool IsWayBackShown(const Object& car);
