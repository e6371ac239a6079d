#include "engine/app/screen.h"

namespace engine::screen
{

namespace
{
int width = 1280, height = 720;
float dpi = 0;
Orientation orientation = Orientation::Unknown;
}

int Width() { return width; }
int Height() { return height; }
float Dpi() { return dpi; }
Orientation DeviceOrientation() { return orientation; }

void SetSize(int newWidth, int newHeight)
{
    width = newWidth;
    height = newHeight;
}
void SetDpi(float newDpi) { dpi = newDpi; }
void SetDeviceOrientation(Orientation newOrientation) { orientation = newOrientation; }

}
