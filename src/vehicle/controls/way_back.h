// Tells a driver how to back up, after what is wrong where he stands.
#pragma once

#include "vehicle/drive/notice.h"

// Followed by what he has to press.
Notice WithWayBack(const LocalisableText& text);
