// How large the screen is in the player's hand.
#pragma once

#include "engine/app/screen.h"

namespace framework::DisplayMetrics
{

inline constexpr float DefaultDpi = 160; // dots per inch, where the device does not say

inline bool IsSystemDpiAvailable() { return !engine::Approximately(engine::screen::Dpi(), 0); }
inline float GetDpi() { return IsSystemDpiAvailable() ? engine::screen::Dpi() : DefaultDpi; }
inline float GetScale() { return GetDpi() / DefaultDpi; }
// In inches.
inline float GetPhysicalWidth() { return engine::screen::Width() / GetDpi(); }
inline float GetPhysicalHeight() { return engine::screen::Height() / GetDpi(); }

}
