// How large the screen is in the player's hand.
#pragma once

#include "engine/app/screen.h"

namespace framework::DisplayMetrics
{

inline constexpr float DefaultDpi = 160; // dots per inch, where the device does not say

inline bool IsSystemDpiAvailable() { return !Approximately(screen::Dpi(), 0); }
inline float GetDpi() { return IsSystemDpiAvailable() ? screen::Dpi() : DefaultDpi; }
inline float GetScale() { return GetDpi() / DefaultDpi; }
// In inches.
inline float GetPhysicalWidth() { return screen::Width() / GetDpi(); }
inline float GetPhysicalHeight() { return screen::Height() / GetDpi(); }

}
