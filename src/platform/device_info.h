// The device that the game runs on. Its language stands in engine/app/locale.h, its screen in
// engine/app/screen.h, its connection in engine/net/http.h, its free storage in engine/storage/files.h.
#pragma once

#include <string>

namespace platform
{

// Stays as it is while the game runs.
struct DeviceInfo
{
    std::string model;
    int systemVersion = 0;     // the major one
    int memory = 0;            // megabytes
    int graphicsMemory = 0;    // megabytes
    std::string advertisingId; // empty where advertisers can't tell one player from the other
    bool limitsTracking = false;
};

const DeviceInfo& Device();

}
