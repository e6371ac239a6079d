// The picture that the player sees, in pixels, and the device it is on.
#pragma once

#include "engine/core/math.h"

namespace engine::screen
{

enum class Orientation { Unknown, Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight, FaceUp, FaceDown };

int Width();
int Height();
inline bool IsUpright() { return Height() > Width(); }
float Dpi(); // 0 where the device does not say
Orientation DeviceOrientation();

// For the window, and for tests.
void SetSize(int width, int height);
void SetDpi(float dpi);
void SetDeviceOrientation(Orientation orientation);

}
