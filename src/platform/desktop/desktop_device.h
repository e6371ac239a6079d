#pragma once

#include "platform/device.h"

namespace platform
{

struct DesktopDevice : DeviceInfo
{
    DesktopDevice();
};

}
