#pragma once

#include "platform/device_info.h"

namespace platform
{

struct DesktopDevice : DeviceInfo
{
    DesktopDevice();
};

}
